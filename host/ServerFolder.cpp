#include "host/ServerFolder.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>

#include "engine/services/Files.h"
#include "server/StoreReceipt.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kOwn = "own";  // where the directory itself is another server's

// "play.example:4000"
std::string nameServer(const std::string& address) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0);
  const auto get = [&url](CURLUPart part) {
    char* text = nullptr;
    curl_url_get(url.get(), part, &text, CURLU_DEFAULT_PORT);
    const std::string copy = text ? text : "nowhere";
    curl_free(text);
    return copy;
  };
  std::string host = get(CURLUPART_HOST);
  std::transform(host.begin(), host.end(), host.begin(), tolower);
  if (host == "localhost" || host == "[::1]") host = "127.0.0.1";
  return host + ":" + get(CURLUPART_PORT);
}

}  // namespace

std::string findServerFolder(const std::string& data, const std::string& address) {
  const fs::path elsewhere = data + "elsewhere";
  std::error_code ignored;
  // Earlier versions kept a game at another server in the directory itself, and not the whole address. It
  // waits under this name until the player gives it the right one.
  const Files& files = Files::instance();
  const bool isOthers = files.exists(data + "settings.json") && !files.exists(data + "server/server.db");
  if (isOthers) {
    const bool isFirst = fs::create_directories(elsewhere, ignored);
    const bool hadNote = fs::remove(data + "server.txt", ignored);  // of the version before
    if (isFirst || hadNote) fs::create_directory_symlink("..", elsewhere / "earlier-game", ignored);
  }
  if (address.empty()) return isOthers ? elsewhere / kOwn / "" : fs::path(data);

  const std::string name = nameServer(address);
  std::string others;
  for (const auto& folder : fs::directory_iterator(elsewhere, ignored)) {
    const std::string other = folder.path().filename();
    if (other != kOwn) others += " '" + other + "'";
  }
  if (!others.empty() && !fs::exists(elsewhere / name, ignored)) {
    fprintf(stderr,
            "You have no game at %s yet. Those at other addresses are in %s:%s. If one of them belongs to "
            "this server, close the game and rename it there: mv -Tb OLD %s\n",
            name.c_str(), elsewhere.c_str(), others.c_str(), name.c_str());
  }
  return elsewhere / name / "";
}

bool isKeyOf(const std::string& folder, const std::string& storeKey) {
  const Files& files = Files::instance();
  const std::string note = "key-" + nameStoreKey(storeKey);
  if (files.exists(folder + note)) return true;
  std::error_code ignored;
  for (const auto& other : fs::directory_iterator(fs::path(folder).parent_path().parent_path(), ignored)) {
    const std::string its = other.path() / note;
    if (!files.exists(its)) continue;
    fprintf(stderr,
            "MG3_STORE_KEY belongs to another server and signs nothing here. If it is this one under another "
            "address: cp '%s' '%s'\n",
            its.c_str(), folder.c_str());
    return false;
  }
  return files.write(folder + note, "");
}
