// Encrypts Kakao's sign-in tokens for the settings.
#pragma once

#include <cstdint>
#include <string>

// The encrypted text is base64.
std::string Encrypt(const std::string& text);
std::string Decrypt(const std::string& text);

// The encrypted text is raw bytes, not base64.
std::string EncryptString(const std::string& bytes);
std::string DecryptString(const std::string& bytes);

// Encrypt or decrypt one block with the first 16 bytes of the key.
void SeedEncrypt(uint8_t block[16], const std::string& key);
void SeedDecrypt(uint8_t block[16], const std::string& key);
