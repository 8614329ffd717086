// Encrypts the platform's login tokens for the settings: whole 16-byte blocks with SEED, the remaining bytes
// not at all. GCBase64P turns the result into text. Any change here would make stored tokens unreadable.
#pragma once

#include <cstdint>
#include <string>

// Both return an empty text when the library lacks the cipher, so that no token is stored unencrypted.
std::string Encrypt(const std::string& text);
std::string Decrypt(const std::string& text);  // empty for malformed base64

// The same without base64.
std::string EncryptString(const std::string& bytes);
std::string DecryptString(const std::string& bytes);

// Encrypt or decrypt one block with the first 16 bytes of the key. Words are little-endian, unlike in the
// SEED standard.
void SeedEncrypt(uint8_t block[16], const std::string& key);
void SeedDecrypt(uint8_t block[16], const std::string& key);
