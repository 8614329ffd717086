#include "protocol/GameHttpClientHelper.h"

#include <fstream>
#include <utility>

#include "app/GameCenterAdaptor.h"
#include "core/GCTextUtil.h"
#include "core/MyUtil.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/services/Files.h"
#include "gamecenter/core/HttpClientHelper.h"

namespace {

bool succeeded(const HttpResponse& response) {
  if (response.status == 200) return true;
  // The part after a "?" may name the player, so the log must not contain it.
  const std::string& address = response.request.url;
  logLine("HTTP - NO SUCCEED : %d, %s %s", response.status, response.error.c_str(),
          address.substr(0, address.find('?')).c_str());
  return false;
}

}  // namespace

void GameHttpClientHelper::Send(const std::string& endpoint, const Json::Value& request,
                                const HttpCallback& callback, const std::string& tag) {
  HttpClientHelper::Send(GameCenterAdaptor::GetGameServerURL() + endpoint, request, callback, tag);
}

bool GameHttpClientHelper::ParseData(const HttpResponse& response, int& code, Json::Value& answer) {
  if (!succeeded(response)) return false;
  if (response.body.empty()) {
    logLine("HTTP - ERROR EMPTY RESULT");
    return false;
  }
  if (response.body.find("ret") == std::string::npos) {
    logLine("HTTP - ERROR WRONG RESULT : %d", -1);
    return false;
  }
  const bool parsed = HttpClientHelper::ParseData(response, code, answer);
  logLine(parsed ? "HTTP - JSON Parse Complete" : "HTTP - JSON Parse Error");
  return parsed;
}

void GameHttpClientHelper::SendGetPhoto(const std::string& url, const std::string& tag,
                                        const HttpCallback& callback) {
  logLine("HTTP - PHOTO URL %s", url.c_str());
  HttpClientHelper::GetPhoto(url, callback, tag);
}

bool GameHttpClientHelper::ParseGetPhotoData(const HttpResponse& response, std::string& bytes,
                                             std::string& tag) {
  if (!succeeded(response)) return false;
  logLine("HTTP - GET RESPONSE size %d", static_cast<int>(response.body.size()));
  bytes = response.body;
  tag = response.request.tag;
  return true;
}

void GameHttpClientHelper::DebugLog(const std::string& text) {
  static bool begun = false;
  std::ofstream file(Files::instance().getWritablePath() + "MG3.UrlOpen.log", std::ios::app);
  if (!std::exchange(begun, true)) file << "//" << std::string(66, '-') << " Emul start\n";
  const std::tm now = LocalTime(Clock::epochSeconds());
  file << fmtStr("%d-%d-%d %02d:%02d:%02d\t%s\n", now.tm_year + 1900, now.tm_mon + 1, now.tm_mday,
                 now.tm_hour, now.tm_min, now.tm_sec, text.c_str());
}
