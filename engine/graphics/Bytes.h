// Reads whole numbers out of a file's bytes; bytes past the end count as 0.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>

class Bytes {
 public:
  explicit Bytes(const std::string& bytes) : bytes_(bytes) {}
  size_t size() const { return bytes_.size(); }
  uint8_t byte(size_t at) const { return at < bytes_.size() ? static_cast<uint8_t>(bytes_[at]) : 0; }
  uint32_t little(size_t at) const {
    return byte(at) | byte(at + 1) << 8 | byte(at + 2) << 16 | static_cast<uint32_t>(byte(at + 3)) << 24;
  }
  uint32_t big(size_t at) const {
    return static_cast<uint32_t>(byte(at)) << 24 | byte(at + 1) << 16 | byte(at + 2) << 8 | byte(at + 3);
  }
  uint32_t bigShort(size_t at) const { return byte(at) << 8 | byte(at + 1); }
  bool has(size_t at, const char* text) const {
    return at <= bytes_.size() && bytes_.compare(at, std::strlen(text), text) == 0;
  }

 private:
  const std::string& bytes_;
};
