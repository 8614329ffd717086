#include <curl/curl.h>
#include <strings.h>

#include <cstring>

#include "engine/services/Http.h"

std::string urlEscape(const std::string& text) {
  char* escaped = curl_easy_escape(nullptr, text.c_str(), static_cast<int>(text.size()));
  std::string result = escaped ? escaped : "";
  curl_free(escaped);
  return result;
}

bool isWebAddress(const std::string& url) {
  for (const char* scheme : {"http://", "https://"}) {
    size_t length = strlen(scheme);
    if (strncasecmp(url.c_str(), scheme, length) != 0) continue;
    if (url.size() == length || url[length] == '/') return false;
    for (unsigned char sign : url) {
      if (sign <= ' ' || sign == 127) return false;
    }
    return true;
  }
  return false;
}
