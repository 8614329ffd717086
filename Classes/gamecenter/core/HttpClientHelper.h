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
  // Wraps a request's `callback`. If the back key ends the wait, `callback` gets an empty response.
  static HttpCallback CancelOnBack(const HttpCallback& callback);
  // Sends a request again and again until a readable answer arrives. `callback` gets the answer, or an empty
  // response if `patience` seconds pass or the player ends the wait with the back key. Only for requests that
  // may safely reach the server more than once.
  static void SendUntilAnswered(const std::string& url, const Json::Value& request,
                                const HttpCallback& callback, float patience = 16);
  // False when the answer is missing or cannot be read.
  static bool ParseData(const HttpResponse& response, int& returnCode, Json::Value& answer);

  static void GetPhoto(const std::string& url, const HttpCallback& callback, const std::string& tag = {});
  // `callback` gets the photo as a small JPEG, which `PlainPhoto` makes.
  static void GetPlayersPhoto(const std::string& url, const HttpCallback& callback,
                              const std::string& tag = {});
  // `callback` gets the photo as a small square JPEG, which `PhotoForUpload` makes.
  static void GetOwnPhoto(const std::string& url, const HttpCallback& callback);
  static void ParsePhoto(const HttpResponse& response, std::string& bytes);
  static void ParseKakaoPhoto(const HttpResponse& response, std::string& bytes);

  // `request` has the languages "source" (optional) and "target", and in "q" the texts to translate.
  static void SendTranslate(const Json::Value& request, const HttpCallback& callback);
  static bool ParseTranslateData(const HttpResponse& response, Json::Value& answer);

  static std::string UrlEncode(const std::string& text);
  static char ToHex(int value);
};
