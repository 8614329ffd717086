// One exchange of a game-center page with a server. The asking screen owns the node as a child; an answer for
// a node that has left the running scene is dropped.
//
// To send: GCLoadingCircle::Show, make the request, SetData, add it to the screen, GameCenterServer::Request.
// The callbacks hide the loading circle again. RequestQuietly is for those that show none.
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
  // The node lives at least until its answer has been handled; it may be sent again afterwards.
  void Request(RequestHandlerNode* node) { send(node, false); }
  void RequestQuietly(RequestHandlerNode* node) { send(node, true); }  // without the loading circle

 private:
  void send(RequestHandlerNode* node, bool quiet);
};
