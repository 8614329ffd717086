#include "gamecenter/core/SeedCipher.h"

#include <gcrypt.h>

#include <algorithm>
#include <cstring>

#include "gamecenter/core/GCBase64P.h"
#include "gamecenter/core/ServerSettings.h"

namespace {

constexpr size_t kBlock = 16;

// The library reads words in big-endian order: turning the bytes of each word before and after gives ours.
void turnWords(uint8_t* bytes, size_t length) {
  for (size_t i = 0; i + 4 <= length; i += 4) std::reverse(bytes + i, bytes + i + 4);
}

class Seed {
 public:
  explicit Seed(const std::string& key) {
    static const char* version = gcry_check_version(nullptr);
    (void)version;
    uint8_t bytes[kBlock] = {};
    std::memcpy(bytes, key.data(), std::min(key.size(), kBlock));
    turnWords(bytes, kBlock);
    gcry_cipher_open(&handle_, GCRY_CIPHER_SEED, GCRY_CIPHER_MODE_ECB, 0);
    gcry_cipher_setkey(handle_, bytes, kBlock);
  }
  ~Seed() { gcry_cipher_close(handle_); }
  Seed(const Seed&) = delete;
  Seed& operator=(const Seed&) = delete;

  // Works on whole blocks; what is left over stays as it is.
  void run(uint8_t* bytes, size_t length, bool encipher) {
    length -= length % kBlock;
    if (length == 0) return;
    turnWords(bytes, length);
    (encipher ? gcry_cipher_encrypt : gcry_cipher_decrypt)(handle_, bytes, length, nullptr, 0);
    turnWords(bytes, length);
  }

 private:
  gcry_cipher_hd_t handle_ = nullptr;
};

std::string run(std::string bytes, bool encipher) {
  Seed(ServerSettings::cipherKey()).run(reinterpret_cast<uint8_t*>(bytes.data()), bytes.size(), encipher);
  return bytes;
}

}  // namespace

std::string EncryptString(const std::string& bytes) { return run(bytes, true); }
std::string DecryptString(const std::string& bytes) { return run(bytes, false); }

std::string Encrypt(const std::string& text) {
  std::string coded;
  if (!text.empty()) GCBase64P::base64_encode(EncryptString(text), coded);
  return coded;
}

std::string Decrypt(const std::string& text) {
  std::string bytes;
  if (text.empty() || GCBase64P::base64_decode(text, bytes) < 0) return {};
  return DecryptString(bytes);
}

void SeedEncrypt(uint8_t block[16], const std::string& key) { Seed(key).run(block, kBlock, true); }
void SeedDecrypt(uint8_t block[16], const std::string& key) { Seed(key).run(block, kBlock, false); }
