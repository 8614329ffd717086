// Sends the game center's requests to its servers and decodes their answers.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/services/Http.h"

class HttpClientHelper {
 public:
  // The response contains the tag, which is not sent to the server.
  static void Send(const std::string& url, const Json::Value& request, const HttpCallback& callback,
                   const std::string& tag = {});
  // Wraps the callback of a request that the player can cancel with the back key.
  // `callback` is called once, with the answer or with an empty response.
  static HttpCallback UntilBack(const HttpCallback& callback);
  // Repeats the request until an answer comes, `patience` seconds are over or the player presses Back. Only
  // for requests that may safely reach the server twice.
  static void SendUntilAnswered(const std::string& url, const Json::Value& request,
                                const HttpCallback& callback, float patience = 16);
  // False when the answer is missing or cannot be read. Even then `returnCode` may be set.
  static bool ParseData(const HttpResponse& response, int& returnCode, Json::Value& answer);

  // Downloads a picture without changing it.
  static void GetPhoto(const std::string& url, const HttpCallback& callback, const std::string& tag = {});
  // Downloads a player's photo and converts it with `PlainPhoto`.
  static void GetPlayersPhoto(const std::string& url, const HttpCallback& callback,
                              const std::string& tag = {});
  // Downloads the player's photo from the platform and converts it with `PhotoForUpload`.
  static void GetOwnPhoto(const std::string& url, const HttpCallback& callback);
  static void ParsePhoto(const HttpResponse& response, std::string& bytes);
  static void ParseKakaoPhoto(const HttpResponse& response, std::string& bytes);

  // `request`: the languages "source" (optional) and "target", and the texts "q".
  static void SendTranslate(const Json::Value& request, const HttpCallback& callback);
  static bool ParseTranslateData(const HttpResponse& response, Json::Value& answer);

  static std::string UrlEncode(const std::string& text);
  static char ToHex(int value);
};
