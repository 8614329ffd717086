// The coder of both request frames, shared with the servers: base64 with an alphabet in the game's own order.
#pragma once

#include <string>
#include <string_view>

class GCBase64P {
 public:
  // Writes the text of the bytes and returns its length; -1 and an untouched text for no bytes.
  static int base64_encode(std::string_view bytes, std::string& text);
  // Writes the bytes of the text and returns their number; -1 and untouched bytes for a malformed text.
  // A character outside the alphabet where a group would begin ends the text, as a line feed at its end does.
  static int base64_decode(std::string_view text, std::string& bytes);

  // The same with the standard alphabet (RFC 4648).
  static int base64_encode_default(std::string_view bytes, std::string& text);
  static int base64_decode_default(std::string_view text, std::string& bytes);
};

// The game server's frame uses the same coder.
using GameBase64P = GCBase64P;
