#include "gamecenter/core/SeedCipher.h"

#include <gcrypt.h>

#include <algorithm>
#include <cstring>

#include "core/GCBase64P.h"
#include "gamecenter/core/ServerSettings.h"

namespace {

constexpr size_t kBlock = 16;

// libgcrypt works with big-endian words, but the sign-in tokens in SettingsStore are encrypted as
// little-endian words.
void turnWords(uint8_t* bytes, size_t length) {
  for (size_t i = 0; i + 4 <= length; i += 4) std::reverse(bytes + i, bytes + i + 4);
}

// Encrypts and decrypts whole blocks, and leaves the bytes after the last whole block as they are. If the
// encryption ever changes, the tokens in the players' settings become unreadable.
class Seed {
 public:
  explicit Seed(const std::string& key) {
    static const bool ready = gcry_check_version(nullptr) != nullptr;
    uint8_t bytes[kBlock] = {};
    std::memcpy(bytes, key.data(), std::min(key.size(), kBlock));
    turnWords(bytes, kBlock);
    good_ = ready && !gcry_cipher_open(&handle_, GCRY_CIPHER_SEED, GCRY_CIPHER_MODE_ECB, 0) &&
            !gcry_cipher_setkey(handle_, bytes, kBlock);
  }
  ~Seed() { gcry_cipher_close(handle_); }
  Seed(const Seed&) = delete;
  Seed& operator=(const Seed&) = delete;

  bool run(uint8_t* bytes, size_t length, bool encipher) {
    length -= length % kBlock;
    if (!good_ || length == 0) return good_;
    turnWords(bytes, length);
    const auto work = encipher ? gcry_cipher_encrypt : gcry_cipher_decrypt;
    const bool done = !work(handle_, bytes, length, nullptr, 0);
    turnWords(bytes, length);
    return done;
  }

 private:
  gcry_cipher_hd_t handle_ = nullptr;
  bool good_ = false;
};

std::string run(std::string bytes, bool encipher) {
  Seed seed(ServerSettings::cipherKey());
  const bool done = seed.run(reinterpret_cast<uint8_t*>(bytes.data()), bytes.size(), encipher);
  return done ? bytes : std::string();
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
