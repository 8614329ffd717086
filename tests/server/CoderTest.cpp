#include <gtest/gtest.h>

#include "core/FrameAlphabet.h"
#include "core/GCBase64P.h"

namespace {

std::string encoded(std::string_view bytes) {
  std::string text;
  int length = GCBase64P::base64_encode_default(bytes, text);
  EXPECT_EQ(length, static_cast<int>(text.size()));
  return text;
}

TEST(Coder, KnownTexts) {
  EXPECT_EQ("TQ==", encoded("M"));
  EXPECT_EQ("TWE=", encoded("Ma"));
  EXPECT_EQ("TWFu", encoded("Man"));
  EXPECT_EQ("/+8A", encoded(std::string_view("\xff\xef\0", 3)));
  std::string text = "old";
  EXPECT_EQ(-1, GCBase64P::base64_encode("", text));
  EXPECT_EQ("old", text);
}

TEST(Coder, EveryLengthComesBack) {
  std::string bytes, text, back;
  for (int i = 0; i < 300; ++i) {
    bytes += static_cast<char>(i * 7);
    ASSERT_EQ((i / 3 + 1) * 4, GameBase64P::base64_encode(bytes, text));
    ASSERT_EQ(std::string::npos, text.find_first_not_of(std::string(kFrameAlphabet) + "="));
    ASSERT_EQ(i + 1, GameBase64P::base64_decode(text, back));
    ASSERT_EQ(bytes, back);
  }
}

TEST(Coder, StopsQuietlyBetweenGroupsAndRefusesBrokenOnes) {
  const struct {
    const char* text;
    int length;
  } cases[] = {{"", 0},         {"TWFu\n", 3}, {"TWFu TWFu", 3}, {"TWFuTQ==", 4},
               {"TQ==TWFu", 1}, {"T", -1},     {"TWF", -1},      {"T\nFu", -1},
               {"TW=u", -1},    {"TW?=", -1},  {"TWF*", -1},     {"=WFu", 0},
               {"T===", -1},    {"TWFuT", -1}, {"\xff\xff", 0},  {"TWFuTWF\xff", -1}};
  for (const auto& each : cases) {
    std::string bytes = "old";
    EXPECT_EQ(each.length, GCBase64P::base64_decode_default(each.text, bytes)) << each.text;
    EXPECT_EQ(each.length < 0, bytes == "old");
  }
}

}  // namespace
