#include "gamecenter/requests/GCLoginRequests.h"

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/SocialService.h"

namespace {

using Server = GCBaseRequest::Server;

// A field of the server's answer, and where to store its text: in GCGameCenterInfo, and for some fields also
// in a setting of this device.
struct Kept {
  const char* field;
  void (GCGameCenterInfo::*set)(const std::string&);
  const char* setting = nullptr;
};
constexpr Kept kAccount{"account_id", &GCGameCenterInfo::SetClientAccountID, "client_account_id"};
constexpr Kept kUser{"user_id", &GCGameCenterInfo::SetClientUserID, "client_user_id"};
constexpr Kept kLastServer{"last_playserver", &GCGameCenterInfo::SetServerNum, "play_server"};
constexpr Kept kNewServer{"server_num", &GCGameCenterInfo::SetServerNum, "play_server"};
constexpr Kept kGameUrl{"game_server", &GCGameCenterInfo::SetGameAddress};
constexpr Kept kLoginUrl{"login_server", &GCGameCenterInfo::SetLoginAddress};
constexpr Kept kImageUrl{"img_server", &GCGameCenterInfo::SetImgAddress};

void keep(const Json::Value& answer, std::initializer_list<Kept> texts) {
  SettingsStore& settings = SettingsStore::instance();
  for (const Kept& kept : texts) {
    const std::string text = Value::text(answer, kept.field);
    if (text.empty()) continue;
    (GCGameCenterInfo::Instance().*kept.set)(text);
    if (kept.setting) settings.setText(kept.setting, text);
  }
  settings.flush();
}

bool hasGameService(const Json::Value& answer) {
  return Value::truth(answer, SocialService::Instance().isGoogleGameCenter() ? "google_id" : "ioscenter_id");
}
bool hasFacebook(const Json::Value& answer) { return Value::truth(answer, "facebook_id"); }

void storeLinks(const Json::Value& answer) {
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.SetGameCenterStatus(hasGameService(answer));
  info.SetFaceBookStatus(hasFacebook(answer));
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

void storeServers(const Json::Value& answer) { keep(answer, {kGameUrl, kLoginUrl, kImageUrl}); }

Json::Value GCMyAccount() {
  Json::Value data;
  data["account_id"] = GCGameCenterInfo::Instance().GetClientAccountID();
  return data;
}

GCBaseAutoLoginCheckHandler::GCBaseAutoLoginCheckHandler()
    : GCBaseRequest("GCBaseAutoLoginCheckHandler", Server::Account, "user_connect_check") {}

void GCBaseAutoLoginCheckHandler::onResult(int code, const Json::Value& answer) {
  enum { MayPlay = 1, Barred, Withdrawn, NoPlayer, ServerClosed, Unknown = 8 };
  switch (code) {
    case MayPlay:
      keep(answer, {kUser, kLastServer, kGameUrl, kLoginUrl, kImageUrl});
      storeLinks(answer);
      return OnOk();
    case Barred:
      return OnAccountState(gcNumber(answer, "account_state"));
    case Withdrawn:
      return OnWithdrawal(gcNumber(answer, "with_reason"));
    case NoPlayer:
      return OnServerList("");
    case ServerClosed:
      return OnServerList(Value::text(answer, "noti_msg"));
    case Unknown:
      return OnUnknownAccount();
    default:
      return OnError();
  }
}

GCBaseContinueLoginCheckHandler::GCBaseContinueLoginCheckHandler()
    : GCBaseRequest("GCBaseContinueLoginCheckHandler", Server::Account, "user_login") {}

void GCBaseContinueLoginCheckHandler::onResult(int code, const Json::Value& answer) {
  switch (code) {
    case MayPlay:
      storeLinks(answer);
      keep(answer, {kAccount, kUser, kLastServer, kGameUrl, kLoginUrl, kImageUrl});
      return OnOk();
    case NoAccount:
    case NoGame:
    case NotSignedIn:
      return onNotConfirm(code);
    case Barred:
      return OnAccountState(gcNumber(answer, "account_state"));
    case Withdrawn:
      return OnWithdrawal(gcNumber(answer, "with_reason"));
    case NoPlayer:
    case ServerClosed:
      keep(answer, {kAccount});
      OnServerList(code == ServerClosed ? Value::text(answer, "noti_msg") : "");
      return storeLinks(answer);
    default:
      return OnError();
  }
}

GCBaseCertifyUser::GCBaseCertifyUser()
    : GCBaseRequest("GCBaseCertifyUser", Server::Account, "user_cover_confirm") {}

void GCBaseCertifyUser::onResult(int code, const Json::Value& answer) {
  if (code == 2) return OnOverlap(Value::text(answer, "nickname", "0"));
  if (code != Result::Ok) return OnError();
  keep(answer, {kAccount});
  OnOk();
}

GCBaseUserOverlap::GCBaseUserOverlap()
    : GCBaseRequest("GCBaseUserOverlap", Server::Account, "user_overlap_confirm") {}

void GCBaseUserOverlap::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnError();
  keep(answer, {kAccount});
  OnOk();
}

GCBaseLoginHandler::GCBaseLoginHandler()
    : GCBaseRequest("GCBaseLoginHandler", Server::Login, "newlogin_confirm") {}

void GCBaseLoginHandler::onResult(int code, const Json::Value& answer) {
  if (code == 0) return OnError();
  storeLimits(answer);
  enum { Ok = 1, UnknownUser, Withdrawn, NoGameUser };
  switch (code) {
    case Ok: {
      GCLoginInfo info;
      info.read(answer);
      return OnLogin(info);
    }
    case UnknownUser:
      return OnNotUser();
    case Withdrawn: {
      int reason = gcNumber(answer, "with_reason");
      logLine("withreason : %d", reason);
      return OnWithdrawal(reason);
    }
    case NoGameUser:
      return OnNotGameUser(Value::text(answer, "user_id", "0"));
    default:
      return OnError();
  }
}

GCBaseSignupHandler::GCBaseSignupHandler()
    : GCBaseRequest("GCBaseSignupHandler", Server::Account, "user_sign_up") {}

void GCBaseSignupHandler::onResult(int code, const Json::Value& answer) {
  if (code == 0) return OnError();
  if (code != Result::Ok) return OnFail(code);
  keep(answer, {kAccount, kUser, kNewServer, kGameUrl, kLoginUrl, kImageUrl});
  storeLinks(answer);
  OnOk();
}

GCBaseNewSignupHandler::GCBaseNewSignupHandler()
    : GCBaseRequest("GCBaseNewSignupHandler", Server::Account, "user_new_signup") {}

void GCBaseNewSignupHandler::onResult(int code, const Json::Value& answer) {
  if (code == 0) return OnError();
  if (code != Result::Ok) return OnFail(code);
  keep(answer, {kUser, kGameUrl, kLoginUrl, kImageUrl});
  OnOk();
}

GCBaseTermInfoHandler::GCBaseTermInfoHandler()
    : GCBaseRequest("GCBaseTermInfoHandler", Server::Account, "get_clause_term") {}

void GCBaseTermInfoHandler::onResult(int code, const Json::Value& answer) {
  if (code != Result::Ok) return OnError();
  OnData(texts(answer, "info_array"), texts(answer, "use_array"));
}
