// Sends the game center's requests to its servers and decodes their answers.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/services/Http.h"

class HttpClientHelper {
 public:
  // `tag` comes back in the response.
  static void Send(const std::string& url, const Json::Value& request, const HttpCallback& callback,
                   const std::string& tag = {});
  // Wraps the callback of a request that the back key can cancel. A cancelled request gets an empty response.
  static HttpCallback UntilBack(const HttpCallback& callback);
  // Repeats a request that may safely reach the server twice, for at most `patience` seconds.
  static void SendUntilAnswered(const std::string& url, const Json::Value& request,
                                const HttpCallback& callback, float patience = 16);
  // False when the answer is missing or cannot be read.
  static bool ParseData(const HttpResponse& response, int& returnCode, Json::Value& answer);

  static void GetPhoto(const std::string& url, const HttpCallback& callback, const std::string& tag = {});
  // The photo arrives converted by `PlainPhoto`.
  static void GetPlayersPhoto(const std::string& url, const HttpCallback& callback,
                              const std::string& tag = {});
  // The photo arrives converted by `PhotoForUpload`.
  static void GetOwnPhoto(const std::string& url, const HttpCallback& callback);
  static void ParsePhoto(const HttpResponse& response, std::string& bytes);
  static void ParseKakaoPhoto(const HttpResponse& response, std::string& bytes);

  // `request`: the languages "source" (optional) and "target", and the texts "q".
  static void SendTranslate(const Json::Value& request, const HttpCallback& callback);
  static bool ParseTranslateData(const HttpResponse& response, Json::Value& answer);

  static std::string UrlEncode(const std::string& text);
  static char ToHex(int value);
};
