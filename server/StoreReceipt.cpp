#include "StoreReceipt.h"

#include <fcntl.h>
#include <glib.h>
#include <unistd.h>

#include <fstream>
#include <memory>

#include "Frame.h"
#include "Request.h"

namespace {

std::string sign(const std::string& key, const std::string& data) {
  const auto bytes = [](const std::string& text) { return reinterpret_cast<const guchar*>(text.data()); };
  const std::unique_ptr<char, void (*)(void*)> digest(
      g_compute_hmac_for_data(G_CHECKSUM_SHA256, bytes(key), key.size(), bytes(data), data.size()), g_free);
  return digest.get();
}

}  // namespace

std::string readStoreKey(const std::filesystem::path& directory) {
  const std::filesystem::path file = directory / "store.key";
  std::error_code ignored;
  std::filesystem::create_directories(directory, ignored);
  const int handle = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL, 0600);
  if (handle >= 0) {
    const std::string fresh = randomText();
    (void)!write(handle, fresh.data(), fresh.size());
    close(handle);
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

// Signs twice, so that digits of `payerAndItem` can't pass for digits of the price.
std::string writeTrade(const std::string& key, const std::string& orderId, const std::string& price,
                       const std::string& payerAndItem) {
  const std::string paid = orderId + "." + price;
  return paid + "." + sign(key, sign(key, paid) + payerAndItem);
}

std::optional<int64_t> checkTrade(const std::string& key, const std::string& trade,
                                  const std::string& payerAndItem) {
  const std::string paid = trade.substr(0, trade.rfind('.'));
  if (key.empty() || trade != paid + "." + sign(key, sign(key, paid) + payerAndItem)) return std::nullopt;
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
