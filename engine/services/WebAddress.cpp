#include <strings.h>

#include <cstring>

#include "engine/services/Http.h"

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
