#include "host/ServerFolder.h"

#include <curl/curl.h>
#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/base/Value.h"
#include "engine/services/Files.h"
#include "server/Database.h"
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

// The game reads the second when a power cut has damaged the first.
constexpr const char* kSettings[] = {"settings.json", "settings.json.kept"};

Json::Value getAccount(const fs::path& folder) {
  std::string text;
  Json::Value settings;
  for (const char* file : kSettings) {
    if (Files::instance().read(folder / file, text) && Value::parse(text, settings)) break;
  }
  return Value::member(settings, "client_account_id");
}

// None has ever begun at an address that was mistyped, or whose server was not up yet.
bool hasGame(const fs::path& folder) { return getAccount(folder).isString(); }

// Books that cannot be read, as those of another version, may know everybody.
bool mayKnow(const fs::path& server, const Json::Value& settings) {
  Database books;
  return !books.open(server) ||
         books.has("SELECT 1 FROM accounts WHERE account_id = :client_account_id", settings);
}

// Earlier versions kept every game in the directory itself, and not the whole address. One at another server
// waits as "earlier-game" until the player gives it the right name. Answers whether it keeps the directory.
bool setAsideEarlierGame(const std::string& data, const fs::path& elsewhere) {
  const Files& files = Files::instance();
  const fs::path books = data + "server/server.db", earlier = elsewhere / "earlier-game";
  std::error_code ignored;
  if (!files.exists(data + kSettings[0]) && !files.exists(data + kSettings[1])) return false;
  if (files.exists(books)) {
    Json::Value player;
    player["client_account_id"] = getAccount(data);
    const bool isOpen = Value::text(player, "client_account_id", "FALSE") != "FALSE";
    if (isOpen && !fs::exists(elsewhere, ignored) && !mayKnow(books, player))
      files.write(earlier / "settings.json", Value::write(player));
    return false;
  }
  const bool isFirst = fs::create_directories(elsewhere, ignored);
  const bool hadNote = fs::remove(data + "server.txt", ignored);  // of the version before
  if (isFirst || hadNote) fs::create_directory_symlink("..", earlier, ignored);
  fs::rename(data + kOwn, elsewhere / kOwn, ignored);  // where the version before had it
  return true;
}

}  // namespace

std::string findServerFolder(const std::string& data, const std::string& address) {
  const fs::path elsewhere = data + "elsewhere";
  const bool isOthers = setAsideEarlierGame(data, elsewhere);
  if (address.empty()) return isOthers ? elsewhere / kOwn / "" : fs::path(data);

  const std::string name = nameServer(address);
  std::string others;
  std::error_code ignored;
  for (const auto& folder : fs::directory_iterator(elsewhere, ignored)) {
    const std::string other = folder.path().filename();
    if (other != kOwn && hasGame(folder)) others += " '" + other + "'";
  }
  if (!others.empty() && !hasGame(elsewhere / name)) {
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
  const fs::path own = fs::path(folder).parent_path();
  std::vector<fs::path> mistyped;
  std::error_code ignored;
  for (const auto& other : fs::directory_iterator(own.parent_path(), ignored)) {
    const fs::path its = other.path() / note;
    const bool isReplaced = other.path() == own.string() + "~";  // by `mv -b`
    if (!files.exists(its) || isReplaced) continue;
    if (!hasGame(other)) {
      mistyped.push_back(its);
      continue;
    }
    fprintf(stderr,
            "MG3_STORE_KEY belongs to another server and signs nothing here. If it is this one under another "
            "address: cp '%s' '%s'\n",
            its.c_str(), folder.c_str());
    return false;
  }
  for (const fs::path& its : mistyped) fs::remove(its, ignored);
  return files.write(folder + note, "");
}

bool holdFolder(const std::string& folder) {
  const int held = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  return flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
