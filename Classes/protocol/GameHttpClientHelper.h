// Sends the running game's requests and reads the answers.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/services/Http.h"

class GameHttpClientHelper {
 public:
  // `endpoint` is the end of the address, such as "login.php". `tag` is returned with the response.
  static void Send(const std::string& endpoint, const Json::Value& request, const HttpCallback& callback,
                   const std::string& tag = {});
  // Returns false if the request has failed or the answer cannot be read.
  static bool ParseData(const HttpResponse& response, int& code, Json::Value& answer);

  static void SendGetPhoto(const std::string& url, const std::string& tag, const HttpCallback& callback);
  static bool ParseGetPhotoData(const HttpResponse& response, std::string& bytes, std::string& tag);

  // Adds the text to "MG3.UrlOpen.log" in the writable directory. The text must hold no key, token or id.
  static void DebugLog(const std::string& text);
};
