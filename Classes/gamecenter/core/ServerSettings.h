// The addresses of the servers, and the keys. Each value has a default, which the environment variable named
// beside it replaces.
#pragma once

#include <cstdlib>
#include <string>

class ServerSettings {
 public:
  // These servers share one address. The account server's answers can name other game and login servers.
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
  // Encrypts the platform tokens in the settings. After a change of this key they cannot be read any more.
  static std::string cipherKey() { return get("MARROWGATE_CIPHER_KEY", "m4rr0w-g4te-2014k"); }
  static std::string publisherKey() { return get("MARROWGATE_PUBLISHER_KEY", "20140farmkitchen"); }

 private:
  static std::string base() { return get("MARROWGATE_SERVER", "http://127.0.0.1:8014/"); }
  static std::string get(const char* name, const std::string& fallback) {
    const char* value = std::getenv(name);
    return value && *value ? value : fallback;
  }
};
