// Sends the game center's requests to its servers and reads their answers, each in its frame.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/services/Http.h"

class HttpClientHelper {
 public:
  // The tag comes back with the response and never reaches the server.
  static void Send(const std::string& url, const Json::Value& request, const HttpCallback& callback,
                   const std::string& tag = {});
  // Calls back once: with the answer, or without one when the player presses Back while the loading circle
  // shows.
  static HttpCallback UntilBack(const HttpCallback& callback);
  // For requests that do no harm when they happen twice: repeats the request until an answer comes, the time
  // is over or the player presses Back.
  static void SendUntilAnswered(const std::string& url, const Json::Value& request,
                                const HttpCallback& callback, float patience = 16);
  // False when the answer is missing or cannot be read. `returnCode` is set whenever the frame is whole.
  static bool ParseData(const HttpResponse& response, int& returnCode, Json::Value& answer);

  // A picture of the servers', no larger than a screen.
  static void GetPhoto(const std::string& url, const HttpCallback& callback, const std::string& tag = {});
  // A stranger's: comes as `PlainPhoto` makes it.
  static void GetPlayersPhoto(const std::string& url, const HttpCallback& callback,
                              const std::string& tag = {});
  // The player's own, which the platform keeps: comes as `PhotoForUpload` makes it.
  static void GetOwnPhoto(const std::string& url, const HttpCallback& callback);
  static void ParsePhoto(const HttpResponse& response, std::string& bytes);
  static void ParseKakaoPhoto(const HttpResponse& response, std::string& bytes);

  // "source" (may be missing), "target", and "q": an array of texts.
  static void SendTranslate(const Json::Value& request, const HttpCallback& callback);
  static bool ParseTranslateData(const HttpResponse& response, Json::Value& answer);

  static std::string UrlEncode(const std::string& text);
  static char ToHex(int value);
};
