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
constexpr const char* kNotes = "server_move_notes";  // where he comes from, until he has signed up there

SettingsStore& settings() { return SettingsStore::instance(); }

// The account server's answer to the move. It is lost when the program ends.
Json::Value& newServer() {
  static Json::Value answer;
  return answer;
}

Json::Value readNotes() {
  Json::Value notes;
  return Value::parse(settings().getText(kNotes), notes) ? notes : Json::Value();
}

void play(const std::string& server, const std::string& user) {
  settings().setText(kServer, server);
  settings().setText(kUser, user);
  GCGameCenterInfo::Instance().SetServerNum(server);
  GCGameCenterInfo::Instance().SetClientUserID(user);
}

void close() {
  settings().setInt(kStep, ServerMove::None);
  settings().setText(kNotes, "");
  settings().flush();
}

}  // namespace

void ServerMove::begin(Step step, const std::string& server, const Json::Value& answer) {
  // A second choice before the first sign-up: he still comes from where he plays.
  Json::Value notes = getStep() == SignUpThere ? readNotes() : Json::Value();
  if (notes.isNull()) {
    notes[kServer] = settings().getText(kServer);
    notes[kUser] = settings().getText(kUser);
  }
  settings().setText(kNotes, Value::write(notes));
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
  const Json::Value notes = readNotes();
  if (getStep() == SignUpThere && !notes.isNull()) {
    play(Value::text(notes, kServer), Value::text(notes, kUser));
  }
  close();
}

bool ServerMove::needsData() { return settings().getBool(kData); }

void ServerMove::endData() {
  settings().setBool(kData, false);
  settings().flush();
}
