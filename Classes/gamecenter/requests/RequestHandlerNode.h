// A request of a game-center page to a server. The node is a child of its page; its answer is ignored when
// the node has left the running scene.
//
// The node hides its loading circle before it calls OnSuccess or OnError, so these methods must not hide it.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/scene/Node.h"
#include "engine/services/Http.h"

class RequestHandlerNode : public Node {
 public:
  explicit RequestHandlerNode(const std::string& url) : url_(url) {}
  ~RequestHandlerNode() override { endBusy(); }  // hides the loading circle if no answer has come
  const std::string& GetUrl() const { return url_; }
  Json::Value& GetData() { return data_; }
  void SetData(const Json::Value& data) { data_ = data; }

  void OnRecieve(const HttpResponse& response);
  virtual void OnSuccess(const Json::Value& answer) = 0;  // called with any readable answer
  virtual void OnError() { ShowNetworkErrorPopup(); }     // called without a readable answer
  virtual void OnFail() { ShowNetworkErrorPopup(); }      // called when the server has refused
  void ShowNetworkErrorPopup();                           // on the login page, offers to try again

 private:
  friend class GameCenterServer;
  void endBusy();
  std::string url_;
  Json::Value data_;
  bool busy_ = false;  // the loading circle shows for this request
};

class GameCenterServer {
 public:
  static GameCenterServer& Instance();
  // Shows the loading circle, adds the node to the page, and sends and returns the node.
  RequestHandlerNode* Send(Node* page, const Ptr<RequestHandlerNode>& node, const Json::Value& data);
  // Sends the request even when its page has closed, but then shows no loading circle.
  void SendAlways(Node* page, const Ptr<RequestHandlerNode>& node, const Json::Value& data);
  // Sends a node, and keeps it alive until its answer has been handled. The caller must have shown the
  // loading circle; the answer hides it. After its answer, a node may be sent again.
  void Request(RequestHandlerNode* node) { send(node, true); }
  void RequestQuietly(RequestHandlerNode* node) { send(node, false); }  // without the loading circle

 private:
  void send(RequestHandlerNode* node, bool busy);
};
