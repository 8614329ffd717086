#include "gamecenter/login/ServerMove.h"

#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/requests/GCLoginRequests.h"

namespace {

constexpr const char* kStep = "server_move";
constexpr const char* kData = "server_move_down";
constexpr const char* kServer = "play_server";
constexpr const char* kUser = "client_user_id";
constexpr const char* kOldServer = "server_move_notes";

SettingsStore& settings() { return SettingsStore::instance(); }

Json::Value& newServer() {
  static Json::Value answer;
  return answer;
}

Json::Value readOldServer() {
  Json::Value old;
  return Value::parse(settings().getText(kOldServer), old) ? old : Json::Value();
}

void play(const std::string& server, const std::string& user) {
  settings().setText(kServer, server);
  settings().setText(kUser, user);
  GCGameCenterInfo::Instance().SetServerNum(server);
  GCGameCenterInfo::Instance().SetClientUserID(user);
}

void close() {
  settings().setInt(kStep, ServerMove::None);
  settings().setText(kOldServer, "");
  settings().flush();
}

}  // namespace

void ServerMove::begin(Step step, const std::string& server, const Json::Value& answer) {
  const bool isSignedUpHere = getStep() != SignUpThere;
  if (isSignedUpHere) {
    Json::Value old;
    old[kServer] = settings().getText(kServer);
    old[kUser] = settings().getText(kUser);
    settings().setText(kOldServer, Value::write(old));
  }
  settings().setInt(kStep, step);
  settings().setBool(kData, true);
  play(server, Value::text(answer, "user_id"));
  settings().flush();
  newServer() = answer;
  goOn();
}

ServerMove::Step ServerMove::getStep() {
  const int step = settings().getInt(kStep);
  return step == Arrived || step == SignUpThere ? static_cast<Step>(step) : None;
}

bool ServerMove::goOn() {
  storeServers(newServer());
  return !newServer().isNull();
}

void ServerMove::end() {
  if (settings().getInt(kStep) != None) close();
}

void ServerMove::giveUp() {
  const Json::Value old = readOldServer();
  if (getStep() == SignUpThere && !old.isNull()) {
    play(Value::text(old, kServer), Value::text(old, kUser));
  }
  close();
}

bool ServerMove::needsData() { return settings().getBool(kData); }

void ServerMove::endData() {
  settings().setBool(kData, false);
  settings().flush();
}
