// The addresses of the servers, and some keys. Environment variables can replace the defaults.
#pragma once

#include <cstdlib>
#include <string>

class ServerSettings {
 public:
  // The account server may name other game and login servers: GCGameCenterInfo has the addresses in use.
  static std::string accountUrl() { return base(); }
  static std::string gameUrl() { return base(); }
  static std::string loginUrl() { return base(); }
  static std::string fileUrl() { return base(); }
  static std::string translationUrl() {
    return get("MARROWGATE_TRANSLATION", base() + "language/translate/v2");
  }
  static std::string translationKey() {
    return get("MARROWGATE_TRANSLATION_KEY", "0123456789abcdefghijklmnopqrstuvwxyzABC");
  }
  static std::string cipherKey() { return get("MARROWGATE_CIPHER_KEY", "m4rr0w-g4te-2014k"); }
  static std::string publisherKey() { return get("MARROWGATE_PUBLISHER_KEY", "20140farmkitchen"); }

 private:
  static std::string base() { return get("MARROWGATE_SERVER", "http://127.0.0.1:8014/"); }
  static std::string get(const char* name, const std::string& fallback) {
    const char* value = std::getenv(name);
    return value && *value ? value : fallback;
  }
};
