#include "gamecenter/requests/GCLoginRequests.h"

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/SocialService.h"

namespace {

using Server = GCBaseRequest::Server;

struct Stored {
  const char* setting;
  const char* field;
};

// Copies fields of the answer into the settings.
void store(const Json::Value& answer, std::initializer_list<Stored> entries) {
  SettingsStore& settings = SettingsStore::instance();
  for (const Stored& entry : entries) settings.setText(entry.setting, Value::text(answer, entry.field));
  settings.flush();
}

void storeAccount(const Json::Value& answer) {
  store(answer, {{"client_account_id", "account_id"}});
  GCGameCenterInfo::Instance().SetClientAccountID(Value::text(answer, "account_id"));
}

void storeLinks(const Json::Value& answer) {
  bool google = SocialService::Instance().isGoogleGameCenter();
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.SetGameCenterStatus(Value::truth(answer, google ? "google_id" : "ioscenter_id"));
  info.SetFaceBookStatus(Value::truth(answer, "facebook_id"));
}

// The account, its user and the server it plays on, whose number stands in `serverField`.
void storePlayer(const Json::Value& answer, const char* serverField) {
  store(answer,
        {{"client_account_id", "account_id"}, {"client_user_id", "user_id"}, {"play_server", serverField}});
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.SetClientAccountID(Value::text(answer, "account_id"));
  info.SetClientUserID(Value::text(answer, "user_id"));
  info.SetServerNum(Value::text(answer, serverField));
  storeServers(answer);
}

void storeLimits(const Json::Value& answer) {
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.MaxNumFriends(Value::integer(answer, "friend_limit", 130));
  info.KakaoLimitPerDay(Value::integer(answer, "invite_limit", 0));
  info.KakaoLimitPerUser(Value::integer(answer, "day_limit", 0));
  info.FacebookLimitPerDay(Value::integer(answer, "fb_day_limit", 1));
}

std::vector<std::string> texts(const Json::Value& answer, const char* key) {
  std::vector<std::string> result;
  const Json::Value& array = Value::member(answer, key);
  for (size_t i = 0; array.isArray() && i < array.size(); ++i) {
    result.push_back(Value::text(Value::element(array, i)));
  }
  return result;
}

}  // namespace

void storeServers(const Json::Value& answer) {
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.SetGameAddress(Value::text(answer, "game_server", info.GetGameAddress()));
  info.SetLoginAddress(Value::text(answer, "login_server", info.GetLoginAddress()));
  info.SetImgAddress(Value::text(answer, "img_server", info.GetImgAddress()));
}

GCBaseAutoLoginCheckHandler::GCBaseAutoLoginCheckHandler()
    : GCBaseRequest("GCBaseAutoLoginCheckHandler", Server::Account, "user_connect_check") {}

void GCBaseAutoLoginCheckHandler::onResult(int code, const Json::Value& answer) {
  switch (code) {
    case 1:
      store(answer, {{"play_server", "last_playserver"}});
      storeServers(answer);
      GCGameCenterInfo::Instance().SetServerNum(Value::text(answer, "last_playserver"));
      storeLinks(answer);
      return OnOk();
    case 2:
      return OnAccountState(gcNumber(answer, "account_state"));
    case 3:
      return OnWithdrawal(gcNumber(answer, "with_reason"));
    case 4:
      return OnServerList("");
    case 5:
      return OnServerList(Value::text(answer, "noti_msg"));
    default:
      return OnError();
  }
}

GCBaseContinueLoginCheckHandler::GCBaseContinueLoginCheckHandler()
    : GCBaseRequest("GCBaseContinueLoginCheckHandler", Server::Account, "user_login") {}

void GCBaseContinueLoginCheckHandler::onResult(int code, const Json::Value& answer) {
  switch (code) {
    case 1:
      storeLinks(answer);
      storePlayer(answer, "last_playserver");
      return OnOk();
    case 2:
    case 3:
      return onNotConfirm(code);
    case 4:
      return OnAccountState(gcNumber(answer, "account_state"));
    case 5:
      return OnWithdrawal(gcNumber(answer, "with_reason"));
    case 6:
    case 7:
      storeAccount(answer);
      OnServerList(code == 7 ? Value::text(answer, "noti_msg") : "");
      return storeLinks(answer);
    default:
      return OnError();
  }
}

GCBaseCertifyUser::GCBaseCertifyUser()
    : GCBaseRequest("GCBaseCertifyUser", Server::Account, "user_cover_confirm") {}

void GCBaseCertifyUser::onResult(int code, const Json::Value& answer) {
  if (code == 1) return OnOk();
  if (code == 2) return OnOverlap(Value::text(answer, "nickname", "0"));
  OnError();
}

GCBaseUserOverlap::GCBaseUserOverlap()
    : GCBaseRequest("GCBaseUserOverlap", Server::Account, "user_overlap_confirm") {}

void GCBaseUserOverlap::onResult(int code, const Json::Value& answer) { code == 1 ? OnOk() : OnError(); }

GCBaseLoginHandler::GCBaseLoginHandler()
    : GCBaseRequest("GCBaseLoginHandler", Server::Login, "newlogin_confirm") {}

void GCBaseLoginHandler::onResult(int code, const Json::Value& answer) {
  if (code == 0) return OnError();
  storeLimits(answer);
  switch (code) {
    case 1: {
      GCLoginInfo info;
      info.read(answer);
      return OnLogin(info);
    }
    case 2:
      return OnNotUser();
    case 3: {
      int reason = gcNumber(answer, "with_reason");
      logLine("withreason : %d", reason);
      return OnWithdrawal(reason);
    }
    case 4:
      return OnNotGameUser(Value::text(answer, "user_id", "0"));
    default:
      return OnError();
  }
}

GCBaseSignupHandler::GCBaseSignupHandler()
    : GCBaseRequest("GCBaseSignupHandler", Server::Account, "user_sign_up") {}

void GCBaseSignupHandler::onResult(int code, const Json::Value& answer) {
  if (code == 0) return OnError();
  if (code != 1) return OnFail(code);
  storePlayer(answer, "server_num");
  storeLinks(answer);
  OnOk();
}

GCBaseNewSignupHandler::GCBaseNewSignupHandler()
    : GCBaseRequest("GCBaseNewSignupHandler", Server::Account, "user_new_signup") {}

void GCBaseNewSignupHandler::onResult(int code, const Json::Value& answer) {
  if (code == 0) return OnError();
  if (code != 1) return OnFail(code);
  store(answer, {{"client_user_id", "user_id"}});
  GCGameCenterInfo::Instance().SetClientUserID(Value::text(answer, "user_id"));
  storeServers(answer);
  OnOk();
}

GCBaseTermInfoHandler::GCBaseTermInfoHandler()
    : GCBaseRequest("GCBaseTermInfoHandler", Server::Account, "get_clause_term") {}

void GCBaseTermInfoHandler::onResult(int code, const Json::Value& answer) {
  code == 1 ? OnData(texts(answer, "info_array"), texts(answer, "use_array")) : OnError();
}

GCBaseWithDrawHandler::GCBaseWithDrawHandler()
    : GCBaseRequest("GCBaseWithDrawHandler", Server::Account, "user_sign_out") {}

void GCBaseWithDrawHandler::onResult(int code, const Json::Value& answer) { code == 1 ? OnOk() : OnFail(); }

GCBaseGameSignupHandler::GCBaseGameSignupHandler()
    : GCBaseRequest("GCBaseGameSignupHandler", Server::Game, "signup") {}

void GCBaseGameSignupHandler::onResult(int code, const Json::Value& answer) { code == 1 ? OnOk() : OnFail(); }
