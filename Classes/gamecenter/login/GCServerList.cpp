#include "gamecenter/login/GCServerList.h"

#include "app/GameAdaptor.h"
#include "app/SceneManager.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/requests/GCLoginRequests.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {

constexpr int kTitle = 16, kQuestion = 15;
constexpr int kTitleInGame = 388, kQuestionInGame = 389, kAskMove = 405;
constexpr int kServerName = 128, kNoNewcomers = 129, kClosed = 130, kNoGame = 131, kGameThere = 133;

constexpr float kRowHeight = 91, kEdge = 14;
constexpr float kStateWidth = 156;  // at the end of a row

std::string nameOf(const std::string& server) { return fillText(gcText(kServerName), {server}); }

std::string stateText(int state) {
  constexpr int kAlsoNoNewPlayers = 3;  // a second number for NoNewPlayers
  if (ServerState(state) == ServerState::Closed) return gcText(kClosed);
  const bool isFull = ServerState(state) == ServerState::NoNewPlayers || state == kAlsoNoNewPlayers;
  return isFull ? gcText(kNoNewcomers) : "";
}

void addLine(Node* row, const std::string& text, float y) {
  Label* label = Label::create(text, kCaptionFont, 15);
  label->enableOutline(kInk, 2);
  label->setAnchorPoint(0, 0);
  label->setPosition(kEdge, y);
  fitLabel(label, {row->getContentSize().width - 2 * kEdge - kStateWidth, row->getContentSize().height});
  row->addChild(label);
}

void addState(Node* row, const std::string& text) {
  const Size& size = row->getContentSize();
  Label* label =
      Label::create(text, kCaptionFont, 13, {kStateWidth, size.height}, HAlign::Right, VAlign::Center);
  label->enableOutline(kInk, 2);
  label->setAnchorPoint(1, 0.5f);
  label->setPosition(size.width - kEdge, size.height / 2);
  row->addChild(label);
}

}  // namespace

GCServerList* GCServerList::Layer(int tag) {
  Ptr<GCServerList> page(new GCServerList);
  page->setTag(tag);
  if (!page->init()) return nullptr;
  keepForFrame(page);
  return page;
}

bool GCServerList::init() {
  const bool inGame = getTag() == InGame;
  const std::string title = inGame ? DataManager::gameCenterText(kTitleInGame) : gcText(kTitle);
  const std::string question = inGame ? DataManager::gameCenterText(kQuestionInGame) : gcText(kQuestion);
  if (!build("image/gc_server_list.plist", title, question, kRowHeight)) return false;
  setVisible(false);
  requestServerList();
  return true;
}

// --- The list

void GCServerList::requestServerList() {
  const GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  Json::Value request;
  request["account_id"] = info.GetClientAccountID();
  HttpClientHelper::SendUntilAnswered(info.GetTarvaneAdress() + "get_server_list.php", request,
                                      {this, &GCServerList::responseServerList});
  setBusy(true);
}

void GCServerList::responseServerList(const HttpResponse& response) {
  setVisible(true);
  setBusy(false);
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer) ||
      Value::integer(answer, "result") != Result::Ok) {
    return OnError();
  }
  setData(Value::member(answer, "server_list"));
}

void GCServerList::setData(const Json::Value& servers) {
  for (size_t i = 0; servers.isArray() && i < servers.size(); ++i) {
    const Json::Value& server = Value::element(servers, i);
    const int state = gcNumber(server, "server_state");
    const bool isClosed = ServerState(state) == ServerState::Closed;
    MenuItem* row =
        SpriteMenuItem(isClosed ? "btn_login_serverlist_closed" : "btn_login_serverlist", nullptr);
    if (!row) return;
    const std::string number = Value::text(server, "server_num");
    row->setName(number);
    addLine(row, nameOf(number), 48);
    addState(row, stateText(state));
    const int level = gcNumber(server, "level");
    addLine(
        row,
        level < 1 ? gcText(kNoGame) : fillText(gcText(kGameThere), {level, Value::text(server, "nickname")}),
        19);
    readButtonFromRight(row);
    addRetainItem(row);
  }
  reloadRows();
}

// --- The move to another server

void GCServerList::ask(MenuItem* row) {
  const std::string server = row->getName();
  askFirst(fillText(DataManager::gameCenterText(kAskMove), {nameOf(server)}),
           [this, server] { requestMoveServer(server); });
}

void GCServerList::requestMoveServer(const std::string& server) {
  server_ = server;
  Json::Value request = GCMyAccount();
  request["server_num"] = server;
  HttpClientHelper::SendUntilAnswered(
      GCGameCenterInfo::Instance().GetTarvaneAdress() + "user_server_move.php", request,
      {this, &GCServerList::responseMoveServer});
  setBusy(true);
}

void GCServerList::responseMoveServer(const HttpResponse& response) {
  deselect();
  setBusy(false);
  enum { Moved = 1, SignUpThere = 2, Closed = 3, NoNewPlayers = 4 };
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer)) return OnError();
  const int result = Value::integer(answer, "result");
  if (result == Closed || result == NoNewPlayers) return showNotice(Value::text(answer, "msg"));
  if (result != Moved && result != SignUpThere) return OnError();

  ServerMove::begin(result == Moved ? ServerMove::Arrived : ServerMove::SignUpThere, server_, answer);
  SceneManager::changeScene(SceneState::Login);
}

void GCServerList::menuCallback(Node* sender) {
  if (getTag() != InGame) return QuitGame();
  Ptr<Node> alive = this;
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

void GCServerList::onExit() {
  logLine("serverlistexit");
  GCListPage::onExit();
}
