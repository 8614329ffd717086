#include "Writing.h"

#include <glib.h>

#include <algorithm>
#include <memory>
#include <string_view>
#include <utility>

#include "engine/base/Utf8.h"

namespace {

// Letters and marks for the machine only; other signs of this kind have a type of their own.
bool isEmpty(char32_t sign) {
  constexpr std::pair<char32_t, char32_t> kEmpty[] = {
      {0x34f, 0x34f},     {0x115f, 0x1160},   {0x17b4, 0x17b5},  {0x180b, 0x180f},
      {0x2800, 0x2800},   {0x3164, 0x3164},   {0xfe00, 0xfe0f},  {0xffa0, 0xffa0},
      {0x16fe4, 0x16fe4}, {0x1d159, 0x1d159}, {0xe0100, 0xe01ef}};
  return std::ranges::any_of(
      kEmpty, [sign](const auto& range) { return sign >= range.first && sign <= range.second; });
}

bool isControl(char32_t sign) {
  const GUnicodeType type = g_unichar_type(sign);
  return type == G_UNICODE_CONTROL || type == G_UNICODE_LINE_SEPARATOR ||
         type == G_UNICODE_PARAGRAPH_SEPARATOR;
}

bool isSeen(char32_t sign) {
  const bool isMachines = isControl(sign) || isEmpty(sign) || g_unichar_type(sign) == G_UNICODE_FORMAT;
  return !isMachines && !g_unichar_isspace(sign);
}

bool turnsLine(char32_t sign) {
  return (sign >= 0x202a && sign <= 0x202e) || (sign >= 0x2066 && sign <= 0x2069);
}

void append(std::string& text, char32_t sign) {
  char bytes[6];
  text.append(bytes, static_cast<size_t>(g_unichar_to_utf8(sign, bytes)));
}

// Letters of different scripts, and digits, that fonts draw alike: each with the one below it.
constexpr std::u32string_view kLetters =
    U"АВЕЗКМНОРСТУҮХЅІЈӀԚԜ"
    U"аеорсухѕіјӏһԁԛԝѵ"
    U"ΑΒΕΖΗΙͿΚΜΝΟΡΤΥΧονα"
    U"ⲂⲎⲔⲞⲢⲤⲬⳐⲟⲥⲭᴢɑɡı"
    U"یىکヘベペニロカエハタトー"
    U"ꓮꓐꓚꓓꓰꓝꓖꓧꓲꓙꓗꓡꓟꓠꓳꓑꓣꓢꓔꓴꓦꓪꓫꓬꓜ"
    U"ᎪᏴᏟᎠᎬᏀᎻᎫᏦᏞᎷᏢᎡᏚᎢᏙᎳᎩᏃ"
    U"ոսօհցյՕՍՏᗅᗷᑕᗪᖴᕼᒍᒪᑭᖇᑌᐯᗯ᙭"
    U"I1|0‐ǃ";
constexpr std::u32string_view kSame =
    U"ABE3KMHOPCTYYXSlJlQW"
    U"aeopcyxsijlhdqwv"
    U"ABEZHlJKMNOPTYXova"
    U"BHKOPCXLocxzagi"
    U"ييكへべぺ二口力工八夕卜一"
    U"ABCDEFGHlJKLMNOPRSTUVWXYZ"
    U"ABCDEGHJKLMPRSTVWYZ"
    U"nuohgjOUSABCDFHJLPRUVWX"
    U"lllO-!";
static_assert(kLetters.size() == kSame.size());

}  // namespace

bool isNickname(const std::string& name) {
  constexpr int kMostMarks = 2;  // a vowel and its tone; more would climb out of the line
  int marks = kMostMarks;        // none to begin with
  bool isGood = name.back() != ' ', afterBlank = true;
  Utf8::forEach(name, [&](char32_t sign) {
    const GUnicodeType type = g_unichar_type(sign);
    const bool isBlank = sign == ' ';
    marks = type == G_UNICODE_NON_SPACING_MARK ? marks + 1 : 0;
    isGood = isGood && (isBlank ? !afterBlank : isSeen(sign)) && marks <= kMostMarks &&
             type != G_UNICODE_UNASSIGNED && type != G_UNICODE_PRIVATE_USE &&
             type != G_UNICODE_ENCLOSING_MARK;
    afterBlank = isBlank;
  });
  return isGood;
}

std::string looksOf(const std::string& name) {
  // Letters of other widths and styles become plain ones.
  const std::unique_ptr<char, void (*)(void*)> plain(
      g_utf8_normalize(name.c_str(), -1, G_NORMALIZE_ALL_COMPOSE), g_free);
  std::string looks;
  Utf8::forEach(plain ? plain.get() : name, [&](char32_t sign) {
    const size_t at = kLetters.find(sign);
    append(looks, at == kLetters.npos ? sign : kSame[at]);
  });
  return looks;
}

std::string oneParagraph(const std::string& text, size_t most) {
  std::string paragraph;
  Utf8::forEach(Utf8::prefix(text, most), [&](char32_t sign) {
    if (!turnsLine(sign)) append(paragraph, isControl(sign) ? U' ' : sign);
  });
  return paragraph;
}

bool isBlank(const std::string& text) {
  bool isBlank = true;
  Utf8::forEach(text, [&](char32_t sign) { isBlank = isBlank && !isSeen(sign); });
  return isBlank;
}
