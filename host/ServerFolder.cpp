#include "host/ServerFolder.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

#include "engine/services/Files.h"
#include "server/StoreReceipt.h"

namespace {

constexpr const char* kOwnServer = "own";

// Its machine and its key, since the port is another one each time a server starts.
std::string nameServer(const std::string& address, const std::string& storeKey) {
  if (address.empty()) return kOwnServer;
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  char* host = nullptr;
  curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0);
  curl_url_get(url.get(), CURLUPART_HOST, &host, 0);
  std::string name = host ? host : "nowhere";
  curl_free(host);
  std::transform(name.begin(), name.end(), name.begin(), tolower);
  return name + (storeKey.empty() ? " without key" : " " + nameStoreKey(storeKey));
}

}  // namespace

std::string findServerFolder(const std::string& data, const std::string& address,
                             const std::string& storeKey) {
  const std::string name = nameServer(address, storeKey), note = data + "server.txt";
  const Files& files = Files::instance();
  std::string owner;
  files.read(note, owner);
  if (owner.empty()) {
    // Directories of earlier versions have no note.
    owner = files.exists(data + "server/server.db") ? kOwnServer : name;
    files.write(note, owner);
  }
  return owner == name ? data : data + "elsewhere/" + name + "/";
}
