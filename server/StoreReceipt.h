// Signatures of purchases and sign-ins. The desktop application makes them, and the server checks them.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

struct StoreReceipt {
  std::string data;       // one line of JSON: "item_no", "order_id", "pid"
  std::string signature;  // HMAC-SHA256 of the data's bytes, in lower-case hexadecimal digits
};

// Reads the key in the directory's "store.key". Makes a random key if there is no file.
std::string readStoreKey(const std::filesystem::path& directory);

StoreReceipt writeReceipt(const std::string& key, int64_t itemNo, const std::string& orderId,
                          const std::string& pid);

// Signs a purchase in the publisher's own shop.
std::string writeTrade(const std::string& key, const std::string& orderId, const std::string& price,
                       const std::string& payerAndItem);

// Returns the price that was paid, or nothing when `trade` is not a genuine receipt for `payerAndItem`.
std::optional<int64_t> checkTrade(const std::string& key, const std::string& trade,
                                  const std::string& payerAndItem);

std::string proveSignIn(const std::string& key, int64_t type, const std::string& id, int64_t now);
// A proof is valid for a day.
bool isProofOf(const std::string& key, const std::string& proof, int64_t type, const std::string& id,
               int64_t now);

bool checkReceipt(const std::string& key, const StoreReceipt& receipt, int64_t itemNo,
                  const std::string& orderId, const std::string& pid);
