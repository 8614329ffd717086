// Enciphers the platform login tokens that the settings store keeps. Tokens stored once must stay readable,
// so the form never changes: whole 16-byte blocks in SEED, what is left over as it is, then the coder of the
// frames.
#pragma once

#include <cstdint>
#include <string>

// Both give an empty text when the library has no such cipher: nothing is ever stored readable for lack of
// it.
std::string Encrypt(const std::string& text);
std::string Decrypt(const std::string& text);  // empty for what no Encrypt has written

// The block step alone.
std::string EncryptString(const std::string& bytes);
std::string DecryptString(const std::string& bytes);

// One block with the first 16 bytes of a key: SEED as its standard has it, but for the byte order of words,
// which is little-endian here.
void SeedEncrypt(uint8_t block[16], const std::string& key);
void SeedDecrypt(uint8_t block[16], const std::string& key);
