// Lists the game servers with the player's level on each, and moves the player to another server. On the
// login page, closing the list ends the program.
#pragma once

#include <json/json.h>

#include "engine/services/Http.h"
#include "gamecenter/widgets/GCListPage.h"

class GCServerList : public GCListPage {
 public:
  enum Place { OnLoginPage = 0, InGame = 1 };
  static GCServerList* Layer(int tag);
  bool init() override;
  void menuCallback(Node* sender) override;
  void requestServerList();
  void requestMoveServer(const std::string& server);
  void onExit() override;

 protected:
  void ask(MenuItem* row) override;

 private:
  void responseServerList(const HttpResponse& response);
  void setData(const Json::Value& servers);
  void responseMoveServer(const HttpResponse& response);
  std::string server_;  // the number of the server to which the player wants to move
};
