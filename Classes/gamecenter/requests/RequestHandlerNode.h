// A request to a server, as a child of its page. Once the page has closed, the answer is ignored.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/scene/Node.h"
#include "engine/services/Http.h"

class RequestHandlerNode : public Node {
 public:
  explicit RequestHandlerNode(const std::string& url) : url_(url) {}
  ~RequestHandlerNode() override { endBusy(); }
  const std::string& GetUrl() const { return url_; }
  Json::Value& GetData() { return data_; }
  void SetData(const Json::Value& data) { data_ = data; }

  void OnRecieve(const HttpResponse& response);
  virtual void OnSuccess(const Json::Value& answer) = 0;  // called with any readable answer
  virtual void OnError() { ShowNetworkErrorPopup(); }     // called without a readable answer
  virtual void OnFail() { ShowNetworkErrorPopup(); }      // OnSuccess calls it after a refusal
  void ShowNetworkErrorPopup();

 private:
  friend class GameCenterServer;
  void endBusy();
  std::string url_;
  Json::Value data_;
  bool busy_ = false;
};

class GameCenterServer {
 public:
  static GameCenterServer& Instance();
  // Adds the request to the page, sends it, and shows the loading circle until the answer.
  RequestHandlerNode* Send(Node* page, const Ptr<RequestHandlerNode>& node, const Json::Value& data);
  // Like `Send`, but also sends the request when the page has closed already. Then the answer is ignored.
  void SendAlways(Node* page, const Ptr<RequestHandlerNode>& node, const Json::Value& data);
  // For a request that is on its page already. Call GCLoadingCircle::Show first; the answer hides the circle.
  void Request(RequestHandlerNode* node) { send(node, true); }
  void RequestQuietly(RequestHandlerNode* node) { send(node, false); }  // without the loading circle

 private:
  void send(RequestHandlerNode* node, bool busy);
};
