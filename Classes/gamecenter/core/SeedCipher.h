// Enciphers the platform's login tokens for the settings. The form must never change, or stored tokens could
// not be read any more: whole 16-byte blocks in SEED, the remaining bytes as they are, then the base64 of
// requests.
#pragma once

#include <cstdint>
#include <string>

// Both return an empty text when the library lacks the cipher, so that no token is stored in the clear.
std::string Encrypt(const std::string& text);
std::string Decrypt(const std::string& text);  // empty for a text that Encrypt has not written

// The block step alone.
std::string EncryptString(const std::string& bytes);
std::string DecryptString(const std::string& bytes);

// One block with the first 16 bytes of a key: SEED as its standard has it, but for the byte order of words,
// which is little-endian here.
void SeedEncrypt(uint8_t block[16], const std::string& key);
void SeedDecrypt(uint8_t block[16], const std::string& key);
