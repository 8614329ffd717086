// One exchange of a game-center page with a server. The asking screen owns the node as a child; an answer for
// a node that has left the running scene is dropped.
//
// The callbacks of a request hide the loading circle again, unless it was sent quietly.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/scene/Node.h"
#include "engine/services/Http.h"

class RequestHandlerNode : public Node {
 public:
  explicit RequestHandlerNode(const std::string& url) : url_(url) {}
  const std::string& GetUrl() const { return url_; }
  Json::Value& GetData() { return data_; }
  void SetData(const Json::Value& data) { data_ = data; }

  void OnRecieve(const HttpResponse& response);
  virtual void OnSuccess(const Json::Value& answer) = 0;  // any readable answer
  virtual void OnError() { ShowNetworkErrorPopup(); }     // no readable answer
  virtual void OnFail() { ShowNetworkErrorPopup(); }      // a refusal
  // On the login page its button ends the application. Leaves the busy state that the request entered.
  void ShowNetworkErrorPopup();

 private:
  friend class GameCenterServer;
  void endBusy();
  std::string url_;
  Json::Value data_;
  bool quiet_ = false;
};

class GameCenterServer {
 public:
  static GameCenterServer& Instance();
  // The usual way: the loading circle shows, and the node becomes a child of the screen. Returns the node.
  RequestHandlerNode* Ask(Node* screen, const Ptr<RequestHandlerNode>& node, const Json::Value& data);
  // The node lives at least until its answer has been handled; it may be sent again afterwards.
  void Request(RequestHandlerNode* node) { send(node, false); }
  void RequestQuietly(RequestHandlerNode* node) { send(node, true); }  // without the loading circle

 private:
  void send(RequestHandlerNode* node, bool quiet);
};
