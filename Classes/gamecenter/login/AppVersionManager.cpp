#include "gamecenter/login/AppVersionManager.h"

#include "app/GameAdaptor.h"
#include "core/GCTextDb.h"
#include "core/LanguageUtil.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/core/ServerSettings.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/PlatformCalls.h"

namespace {
enum { kMayPlay = 1, kUpdate = 2, kMaintenance = 3 };
constexpr int kGood = 200;

void useBuiltInServers() {
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  if (info.GetGameAddress().empty()) info.SetGameAddress(ServerSettings::gameUrl());
  if (info.GetLoginAddress().empty()) info.SetLoginAddress(ServerSettings::loginUrl());
}

}  // namespace

AppVersionManager& AppVersionManager::Instance() {
  static AppVersionManager manager;
  return manager;
}

void AppVersionManager::Init(const std::string& version) {
  version_ = version;
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.SetTarvaneAddress(ServerSettings::accountUrl());
  url_ = info.GetTarvaneAdress() + "update_appversion.php";
}

void AppVersionManager::Check(const Callback<void(const GCAppUpdateInfo&)>& update,
                              const Callback<void(const std::string&)>& maintenance,
                              const Callback<void()>& ok, const Callback<void()>& error) {
  update_ = update;
  maintenance_ = maintenance;
  ok_ = ok;
  error_ = error;
  version_ = getAppVersionNamePLT();
  GCLoadingCircle::Show();
  Json::Value request;
  request["market_id"] = GameAdaptor::GetMarketId();
  request["app_version"] = version_;
  request["language_type"] = LanguageUtil::Instance().checkDeviceType();
  HttpClientHelper::SendUntilAnswered(url_, request, {this, &AppVersionManager::CheckCallback});
}

void AppVersionManager::CheckCallback(const HttpResponse& response) {
  GCLoadingCircle::Hide();
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer)) return requestNotice();
  switch (gcNumber(answer, "result")) {
    case kMayPlay:
      useBuiltInServers();
      LanguageUtil::Instance().setLanguageData(Value::member(answer, "use_language"));
      GCTextDb::reloadData();
      return ok_();
    case kUpdate:
      return update_({Value::text(answer, "market_gamelink"), Value::text(answer, "app_version")});
    case kMaintenance:
      return maintenance_(Value::text(answer, "server_check_text"));
    default:
      return error_();
  }
}

// The operator can leave a notice on the file server for times when the account server is down.
void AppVersionManager::requestNotice() {
  GCLoadingCircle::Show();
  HttpRequest request;
  request.method = HttpMethod::Get;
  request.url =
      ServerSettings::fileUrl() + "noti_" + LanguageUtil::Instance().getCurrentLanguageChar() + ".txt";
  HttpClient::instance().send(request,
                              HttpClientHelper::CancelOnBack({this, &AppVersionManager::GetMaintenanceInfo}));
}

void AppVersionManager::GetMaintenanceInfo(const HttpResponse& response) {
  GCLoadingCircle::Hide();
  if (response.status == kGood) return maintenance_(response.body);
  error_();
}
