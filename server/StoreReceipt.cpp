#include "StoreReceipt.h"

#include <fcntl.h>
#include <gcrypt.h>
#include <unistd.h>

#include <fstream>

#include "Frame.h"
#include "Request.h"

namespace {

std::string sign(const std::string& key, const std::string& data) {
  static const bool ready = gcry_check_version(nullptr) != nullptr;
  gcry_md_hd_t digest;
  if (!ready || gcry_md_open(&digest, GCRY_MD_SHA256, GCRY_MD_FLAG_HMAC) != 0) return "";
  gcry_md_setkey(digest, key.data(), key.size());
  gcry_md_write(digest, data.data(), data.size());
  const unsigned char* bytes = gcry_md_read(digest, GCRY_MD_SHA256);
  std::string text;
  for (int i = 0; i < 32; ++i) {
    text += "0123456789abcdef"[bytes[i] >> 4];
    text += "0123456789abcdef"[bytes[i] & 15];
  }
  gcry_md_close(digest);
  return text;
}

}  // namespace

std::string readStoreKey(const std::filesystem::path& directory) {
  std::error_code ignored;
  std::filesystem::create_directories(directory, ignored);
  std::filesystem::path file = directory / "store.key";
  // Written aside and linked into place, so that store and server agree even when both start for the first
  // time.
  std::filesystem::path fresh = file.string() + "." + std::to_string(getpid());
  if (!std::filesystem::exists(file)) {
    int handle = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    std::string key = randomText();
    bool written = handle >= 0 && write(handle, key.data(), key.size()) == static_cast<ssize_t>(key.size());
    if (handle >= 0) ::close(handle);
    if (written) (void)!link(fresh.c_str(), file.c_str());
    unlink(fresh.c_str());
  }
  std::string key;
  std::getline(std::ifstream(file), key);
  return key;
}

StoreReceipt writeReceipt(const std::string& key, int64_t itemNo, const std::string& orderId,
                          const std::string& pid) {
  Json::Value data;
  data["item_no"] = itemNo;
  data["order_id"] = orderId;
  data["pid"] = pid;
  std::string line = writeJson(data);
  line.pop_back();
  return {line, sign(key, line)};
}

// What was paid is signed apart, so that nothing in the game's own payload passes for it.
std::string writeTrade(const std::string& key, const std::string& orderId, const std::string& price,
                       const std::string& payload) {
  const std::string paid = orderId + "." + price;
  return paid + "." + sign(key, sign(key, paid) + payload);
}

std::optional<int64_t> checkTrade(const std::string& key, const std::string& trade,
                                  const std::string& payload) {
  const std::string paid = trade.substr(0, trade.rfind('.'));
  if (key.empty() || trade != paid + "." + sign(key, sign(key, paid) + payload)) return std::nullopt;
  return numberOf(paid.substr(paid.rfind('.') + 1));
}

std::string proveSignIn(const std::string& key, int64_t type, const std::string& id, int64_t now) {
  const std::string time = std::to_string(now);
  return time + "." + sign(key, "signed in " + time + " " + std::to_string(type) + " " + id);
}

bool isProofOf(const std::string& key, const std::string& proof, int64_t type, const std::string& id,
               int64_t now) {
  constexpr int64_t kDay = 24 * 60 * 60;
  const int64_t time = numberOf(proof.substr(0, proof.find('.')));
  return !key.empty() && time > now - kDay && time < now + kDay && proof == proveSignIn(key, type, id, time);
}

bool checkReceipt(const std::string& key, const StoreReceipt& receipt, int64_t itemNo,
                  const std::string& orderId, const std::string& pid) {
  if (key.empty() || receipt.signature.empty() || sign(key, receipt.data) != receipt.signature) return false;
  Json::Value data = readJson(receipt.data);
  return data.isObject() && numberOf(data["item_no"]) == itemNo && textOf(data["order_id"]) == orderId &&
         textOf(data["pid"]) == pid;
}
