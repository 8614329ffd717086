#include "Writing.h"

#include <glib.h>
#include <unicode/uscript.h>
#include <unicode/uspoof.h>

#include <algorithm>
#include <memory>
#include <set>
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

// Joins or parts its neighbours in Persian and Sinhala names, and has no look of its own.
bool joinsOthers(char32_t sign) { return sign == 0x200c || sign == 0x200d; }

bool turnsLine(char32_t sign) {
  return (sign >= 0x202a && sign <= 0x202e) || (sign >= 0x2066 && sign <= 0x2069);
}

void append(std::string& text, char32_t sign) {
  char bytes[6];
  text.append(bytes, static_cast<size_t>(g_unichar_to_utf8(sign, bytes)));
}

// Signs that are written in several ways become the same, and letters of other widths and styles plain ones.
std::string plain(const std::string& text) {
  const std::unique_ptr<char, void (*)(void*)> same(
      g_utf8_normalize(text.c_str(), -1, G_NORMALIZE_ALL_COMPOSE), g_free);
  return same ? same.get() : text;
}

UScriptCode scriptOf(char32_t sign) {
  UErrorCode error = U_ZERO_ERROR;
  return uscript_getScript(static_cast<UChar32>(sign), &error);
}

// The letter or digit that the sign is taken for: "A" in any script, and "l" for a capital "I".
std::string lookOf(char32_t sign) {
  // Those that fonts draw alike, too.
  constexpr std::u32string_view kLetters = U"Ԛӏյ\u10cd\u2d2dԼนทペӔӕ϶", kSame = U"QljZzLunぺÆæэ";
  static_assert(kLetters.size() == kSame.size());
  const size_t at = kLetters.find(sign);
  std::string own;
  append(own, at == kLetters.npos ? sign : kSame[at]);
  if (scriptOf(sign) == USCRIPT_ARABIC)
    own = plain(own);  // its letters have other numbers for each place in a word
  UErrorCode error = U_ZERO_ERROR;
  static const USpoofChecker* const eye = uspoof_open(&error);
  char look[64];
  const int32_t end =
      uspoof_getSkeletonUTF8(eye, 0, own.data(), static_cast<int32_t>(own.size()), look, sizeof look, &error);
  std::string other = U_SUCCESS(error) ? std::string(look, static_cast<size_t>(end)) : own;
  constexpr std::string_view kHook = "\u0314";  // at an "y" or a "b", and hardly seen
  if (const size_t hook = other.find(kHook); hook != other.npos) other.erase(hook, kHook.size());
  other = plain(other);
  // "rn" is close to "m", yet Emma is not Ernma; and Korean syllables fall apart there.
  const bool isSpelt = other.size() > 1 && std::ranges::all_of(other, [](char c) { return c > 0; });
  return isSpelt || g_unichar_get_script(sign) == G_UNICODE_SCRIPT_HANGUL ? own : other;
}

// Stands above or below a letter, where more and more of them climb out of the line.
bool isPiled(char32_t sign) {
  const GUnicodeType type = g_unichar_type(sign);
  return type == G_UNICODE_NON_SPACING_MARK || type == G_UNICODE_ENCLOSING_MARK;
}

// A dot of another script is hardly seen there.
bool belongsTo(char32_t letter, char32_t mark) {
  const auto has = [mark](UScriptCode script) {
    return uscript_hasScript(static_cast<UChar32>(mark), script) != 0;
  };
  return letter != ' ' && (has(USCRIPT_INHERITED) || has(scriptOf(letter)));
}

// Letters that few people write stay among themselves, and those of dead scripts outside: elsewhere they are
// there for their looks.
bool goTogether(const std::set<UScriptCode>& scripts) {
  const UScriptUsage least = scripts.size() < 2 ? USCRIPT_USAGE_LIMITED_USE : USCRIPT_USAGE_RECOMMENDED;
  return std::ranges::all_of(scripts, [&](UScriptCode script) { return uscript_getUsage(script) >= least; });
}

}  // namespace

bool isNickname(const std::string& name) {
  constexpr int kMostMarks = 2, kMostOwnMarks = 3;  // a vowel and its tone; Burmese needs one more
  int marks = 0;
  char32_t letter = ' ';
  std::set<UScriptCode> scripts;
  bool isGood = name.back() != ' ';
  Utf8::forEach(name, [&](char32_t sign) {
    if (joinsOthers(sign)) return;
    const GUnicodeType type = g_unichar_type(sign);
    const int most = g_unichar_get_script(sign) == G_UNICODE_SCRIPT_INHERITED ? kMostMarks : kMostOwnMarks;
    const bool isMark = type == G_UNICODE_NON_SPACING_MARK || type == G_UNICODE_SPACING_MARK;
    marks = isPiled(sign) ? marks + 1 : 0;
    isGood = isGood && (sign == ' ' ? letter != ' ' : isSeen(sign)) && marks <= most &&
             (!isMark || belongsTo(letter, sign)) && type != G_UNICODE_UNASSIGNED &&
             type != G_UNICODE_PRIVATE_USE && type != G_UNICODE_ENCLOSING_MARK;
    if (!isMark) letter = sign;
    if (g_unichar_isalnum(sign) && scriptOf(sign) != USCRIPT_COMMON) scripts.insert(scriptOf(sign));
  });
  return isGood && goTogether(scripts);
}

std::string looksOf(const std::string& name) {
  constexpr char32_t kArabicStretch = 0x640;
  std::string looks;
  Utf8::forEach(name, [&](char32_t sign) {
    if (!joinsOthers(sign) && sign != kArabicStretch) looks += lookOf(sign);
  });
  return plain(looks);
}

bool soundsOfficial(const std::string& name) {
  // A capital "I" looks like an "l". Supporters and cooperators play along, and dancers know the moderato.
  const std::string roles =
      R"(adm[il]n|(mod|(?<!o)op).r.[td](o|eu)r|sup+ort(?!er|iv)|soporte|[ou]f+[il][cz][il][ae]l|game\W*master|)"
      R"((?<!\pL)gm(?!\pL)|marrowgate|마로우게이트|hivatalos|t.mogat.s|админ|оператор|модератор|поддержка|официал|)"
      R"(운영[자진팀]|관리자|공식계정|고객센터|官方|公式|管理[员員人者]|客服|运营|營運|運営|サポート|)"
      R"(ال(دعم|[إا]دارة)|[أا]دمن|^(공식|الرسمي|المشرف)$)";  // the last are parts of people's names, too
  const auto is = [](const std::string& text, const std::string& pattern) {
    return g_regex_match_simple(pattern.c_str(), text.c_str(), G_REGEX_CASELESS, GRegexMatchFlags(0)) != 0;
  };
  for (const std::string& text : {name, looksOf(name)}) {
    std::string letters;
    Utf8::forEach(text, [&](char32_t sign) {
      if (g_unichar_isalpha(sign)) append(letters, sign);
    });
    if (is(text, "(?<!\\pL)(" + roles + ")|(" + roles + ")(?!\\pL)") || is(letters, "^(" + roles + ")$"))
      return true;
  }
  return false;
}

std::string oneParagraph(const std::string& text, size_t most) {
  std::string paragraph;
  constexpr int kMostMarks = 4;  // some scripts need them
  int marks = 0;
  Utf8::forEach(Utf8::prefix(text, most), [&](char32_t sign) {
    marks = isPiled(sign) ? marks + 1 : 0;
    if (marks <= kMostMarks && !turnsLine(sign)) append(paragraph, isControl(sign) ? U' ' : sign);
  });
  return paragraph;
}

bool isBlank(const std::string& text) {
  bool isBlank = true;
  Utf8::forEach(text, [&](char32_t sign) { isBlank = isBlank && !isSeen(sign); });
  return isBlank;
}
