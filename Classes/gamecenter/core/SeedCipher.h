// Encrypts Kakao's sign-in tokens for the settings, with the cipher SEED. Bytes after the last whole block of
// 16 are not encrypted. Any change to the encryption would make stored tokens unreadable.
#pragma once

#include <cstdint>
#include <string>

// The encrypted text is base64 (GCBase64P). Both functions return an empty text when libgcrypt lacks SEED.
std::string Encrypt(const std::string& text);
std::string Decrypt(const std::string& text);

// These encrypt and decrypt without base64.
std::string EncryptString(const std::string& bytes);
std::string DecryptString(const std::string& bytes);

// Encrypt or decrypt one block with the first 16 bytes of the key. Block and key consist of little-endian
// words; the SEED standard uses big-endian words.
void SeedEncrypt(uint8_t block[16], const std::string& key);
void SeedDecrypt(uint8_t block[16], const std::string& key);
