// Encodes requests and answers in the game and its servers: base64 with the alphabet of FrameAlphabet.h.
#pragma once

#include <string>
#include <string_view>

class GCBase64P {
 public:
  // All return the length of the result, or -1 when they fail.
  static int base64_encode(std::string_view bytes, std::string& text);
  static int base64_decode(std::string_view text, std::string& bytes);

  // The same with the standard alphabet (RFC 4648).
  static int base64_encode_default(std::string_view bytes, std::string& text);
  static int base64_decode_default(std::string_view text, std::string& bytes);
};

using GameBase64P = GCBase64P;
