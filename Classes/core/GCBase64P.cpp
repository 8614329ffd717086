#include "GCBase64P.h"

#include <array>
#include <cstdint>
#include <limits>

#include "FrameAlphabet.h"

namespace {

constexpr char kPad = '=';

class Coder {
 public:
  constexpr explicit Coder(std::string_view alphabet) : symbols(alphabet) {
    values.fill(-1);
    for (size_t i = 0; i < symbols.size(); ++i)
      values[static_cast<uint8_t>(symbols[i])] = static_cast<int8_t>(i);
  }

  int encode(std::string_view bytes, std::string& text) const {
    if (bytes.empty() || bytes.size() > std::numeric_limits<int>::max() / 4 * 3 - 3) return -1;
    std::string out;
    out.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
      size_t count = std::min<size_t>(3, bytes.size() - i);
      uint32_t group = 0;
      for (size_t k = 0; k < 3; ++k)
        group = group << 8 | (k < count ? static_cast<uint8_t>(bytes[i + k]) : 0);
      for (size_t k = 0; k < 4; ++k) out += k <= count ? symbols[group >> (18 - 6 * k) & 63] : kPad;
    }
    text = std::move(out);
    return static_cast<int>(text.size());
  }

  // Decodes groups of four characters. Stops before a group whose first character is not in the alphabet,
  // such as a line feed.
  int decode(std::string_view text, std::string& bytes) const {
    std::string out;
    out.reserve(text.size() / 4 * 3);
    for (size_t i = 0; i < text.size() && value(text[i]) >= 0; i += 4) {
      if (text.size() - i < 4) return -1;
      std::string_view group = text.substr(i, 4);
      size_t count = group[3] != kPad ? 3 : group[2] != kPad ? 2 : 1;
      uint32_t bits = 0;
      for (size_t k = 0; k < 4; ++k) {
        int part = k <= count ? value(group[k]) : 0;
        if (part < 0) return -1;
        bits = bits << 6 | static_cast<uint32_t>(part);
      }
      for (size_t k = 0; k < count; ++k) out += static_cast<char>(bits >> (16 - 8 * k) & 255);
      if (count < 3) break;
    }
    bytes = std::move(out);
    return static_cast<int>(bytes.size());
  }

 private:
  constexpr int value(char symbol) const { return values[static_cast<uint8_t>(symbol)]; }

  std::string_view symbols;
  std::array<int8_t, 256> values{};
};

static_assert(std::string_view(kFrameAlphabet).size() == 64);
constexpr Coder kFrameCoder{kFrameAlphabet};
constexpr Coder kStandardCoder{"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"};

}  // namespace

int GCBase64P::base64_encode(std::string_view bytes, std::string& text) {
  return kFrameCoder.encode(bytes, text);
}
int GCBase64P::base64_decode(std::string_view text, std::string& bytes) {
  return kFrameCoder.decode(text, bytes);
}

int GCBase64P::base64_encode_default(std::string_view bytes, std::string& text) {
  return kStandardCoder.encode(bytes, text);
}
int GCBase64P::base64_decode_default(std::string_view text, std::string& bytes) {
  return kStandardCoder.decode(text, bytes);
}
