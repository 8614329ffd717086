#include "Writing.h"

#include <glib.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/uspoof.h>

#include <algorithm>
#include <memory>
#include <set>
#include <string_view>

#include "engine/base/Utf8.h"

namespace {

// Joins or parts its neighbours in Persian and Sinhala names, or colours the heart before it, and has no look
// of its own.
bool joinsOthers(char32_t sign) { return sign == 0x200c || sign == 0x200d || sign == 0xfe0f; }

// Signs that are written in several ways become the same, and letters of other widths and styles plain ones.
std::string plain(const std::string& text, GNormalizeMode mode = G_NORMALIZE_ALL_COMPOSE) {
  const std::unique_ptr<char, void (*)(void*)> same(g_utf8_normalize(text.c_str(), -1, mode), g_free);
  return same ? same.get() : text;
}

UScriptCode scriptOf(char32_t sign) {
  UErrorCode error = U_ZERO_ERROR;
  return uscript_getScript(static_cast<UChar32>(sign), &error);
}

// A letter, mark or digit of today, what stands between them, or an emoji. Old notes, ornaments and the like
// are hardly seen beside a name, or pass for letters.
bool isWritten(char32_t sign) {
  constexpr std::u32string_view kAlso =
      U"¡¿‘☆♪♫〜\u0640"             // the last stretches Arabic words
      U"ƁɓƊɗƉɖƎǝƐɛƑƒƔɣƘƙƝɲƆɔƲʋƳƴ";  // in names of West Africa
  if ((sign > ' ' && sign < 0x7f) || kAlso.find(sign) != kAlso.npos) return true;
  if (sign >= U'ㄱ' && sign <= U'ㅣ') return true;  // letters of Korean syllables, alone
  std::string own;
  Utf8::append(own, sign);
  if (const std::string same = plain(own); same != own) {
    bool isGood = true;
    Utf8::forEach(same, [&isGood](char32_t part) { isGood = isGood && isWritten(part); });
    return isGood;
  }
  UErrorCode error = U_ZERO_ERROR;
  static const USet* const kSets[] = {uspoof_getRecommendedSet(&error), uspoof_getInclusionSet(&error)};
  const auto code = static_cast<UChar32>(sign);
  const bool isOfFew =
      g_unichar_isalnum(sign) && uscript_getUsage(scriptOf(sign)) == USCRIPT_USAGE_LIMITED_USE;
  return isOfFew || u_hasBinaryProperty(code, UCHAR_EMOJI) ||
         u_hasBinaryProperty(code, UCHAR_EXTENDED_PICTOGRAPHIC) ||
         std::ranges::any_of(kSets, [code](const USet* set) { return uset_contains(set, code) != 0; });
}

// The letter or digit that the sign is taken for: "A" in any script, and "l" for a capital "I".
std::string lookOf(char32_t sign) {
  // Those that fonts draw alike, too.
  constexpr std::u32string_view kAlike[] = {U"¡i", U"ㄧ一", U"ԚQ", U"ӏl", U"յj", U"\u10cdZ", U"\u2d2dz",
                                            U"ԼL", U"นu",   U"ทn", U"ӔÆ", U"ӕæ", U"϶э",      U"ƁB",
                                            U"ƊD", U"ɖd",   U"ƘK", U"ƝN", U"ƳY", U"ƑF",      U"ƒf"};
  const auto* const alike = std::ranges::find(kAlike, sign, [](std::u32string_view pair) { return pair[0]; });
  std::string own;
  Utf8::append(own, alike == std::end(kAlike) ? sign : alike->back());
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

bool hasScript(char32_t sign, UScriptCode script) {
  return uscript_hasScript(static_cast<UChar32>(sign), script) != 0;
}

// Whose letters, marks and signs may stand beside the letters of a script, besides its own and those that all
// scripts share. Others are hardly seen there, or there for their looks.
struct Company {
  UScriptCode letters;
  UScriptCode part = letters;            // of the world: its letters mix, and Latin ones go with all
  UScriptCode accents = USCRIPT_COMMON;  // so small that they make no other name
  UScriptCode signs = USCRIPT_COMMON;
};

Company companyOf(UScriptCode letters) {
  constexpr Company kCompanies[] = {
      {.letters = USCRIPT_LATIN, .part = USCRIPT_COMMON, .accents = USCRIPT_INHERITED},
      {.letters = USCRIPT_GREEK, .accents = USCRIPT_INHERITED},
      {.letters = USCRIPT_CYRILLIC, .accents = USCRIPT_INHERITED},
      {.letters = USCRIPT_ARABIC, .accents = USCRIPT_ARABIC},
      {.letters = USCRIPT_HAN, .signs = USCRIPT_KATAKANA},  // 姫ー
      {.letters = USCRIPT_HIRAGANA, .part = USCRIPT_HAN, .signs = USCRIPT_KATAKANA},
      {.letters = USCRIPT_KATAKANA, .part = USCRIPT_HAN},
      {.letters = USCRIPT_HANGUL, .part = USCRIPT_HAN},
      {.letters = USCRIPT_BOPOMOFO, .part = USCRIPT_HAN}};
  const auto* const company = std::ranges::find(kCompanies, letters, &Company::letters);
  return company == std::end(kCompanies) ? Company{letters} : *company;
}

bool belongsTo(UScriptCode letters, char32_t sign) {
  const Company company = companyOf(letters);
  return hasScript(sign, letters) || hasScript(sign, USCRIPT_COMMON) ||
         hasScript(sign, isPiled(sign) ? company.accents : company.signs);
}

// Letters that few people write stay among themselves, and those of dead scripts outside.
bool goTogether(const std::set<UScriptCode>& scripts) {
  const UScriptUsage least = scripts.size() < 2 ? USCRIPT_USAGE_LIMITED_USE : USCRIPT_USAGE_RECOMMENDED;
  std::set<UScriptCode> parts = {USCRIPT_COMMON};
  for (const UScriptCode script : scripts) parts.insert(companyOf(script).part);
  return parts.size() <= 2 &&
         std::ranges::all_of(scripts, [&](UScriptCode script) { return uscript_getUsage(script) >= least; });
}

}  // namespace

bool isNickname(const std::string& name) {
  constexpr int kMostMarks = 2, kMostOwnMarks = 3;  // a vowel and its tone; Burmese needs one more
  int marks = 0;
  char32_t letter = ' ';
  std::set<UScriptCode> scripts;
  Utf8::forEach(name, [&](char32_t sign) {
    if (g_unichar_isalnum(sign) && scriptOf(sign) != USCRIPT_COMMON) scripts.insert(scriptOf(sign));
  });
  bool isGood = name.back() != ' ' && goTogether(scripts);
  Utf8::forEach(name, [&](char32_t sign) {
    if (joinsOthers(sign)) return;
    const GUnicodeType type = g_unichar_type(sign);
    const int most = g_unichar_get_script(sign) == G_UNICODE_SCRIPT_INHERITED ? kMostMarks : kMostOwnMarks;
    const bool isMark = type == G_UNICODE_NON_SPACING_MARK || type == G_UNICODE_SPACING_MARK ||
                        type == G_UNICODE_MODIFIER_LETTER;
    const auto isAtHome = [sign](UScriptCode letters) { return belongsTo(letters, sign); };
    marks = isPiled(sign) ? marks + 1 : 0;
    isGood = isGood && (sign == ' ' ? letter != ' ' : isWritten(sign)) && marks <= most &&
             (isMark ? letter != ' ' && isAtHome(scriptOf(letter))
                     : scripts.empty() || std::ranges::any_of(scripts, isAtHome));
    if (!isMark) letter = sign;
  });
  return isGood;
}

std::string looksOf(const std::string& name) {
  constexpr std::u32string_view kSpecks =
      U".,'`‘\u00b7\u2019\u2027\u30fb\u0640";  // the last stretches Arabic words
  std::string looks;
  UScriptCode script = USCRIPT_COMMON;
  Utf8::forEach(plain(name, G_NORMALIZE_ALL), [&](char32_t sign) {
    const bool isAccent = isPiled(sign) && companyOf(script).accents != USCRIPT_COMMON;
    if (!isPiled(sign)) script = scriptOf(sign);
    if (!joinsOthers(sign) && !isAccent && kSpecks.find(sign) == kSpecks.npos) looks += lookOf(sign);
  });
  return plain(looks);
}

std::string inSmallLetters(const std::string& text) {
  const std::unique_ptr<char, void (*)(void*)> small(g_utf8_casefold(text.c_str(), -1), g_free);
  return small.get();
}

std::string caseless(const std::string& looks) {
  std::string text = inSmallLetters(looks);
  std::ranges::replace(text, 'i', 'l');
  return text;
}

std::string withCapitals(const std::string& name) {
  std::string text;
  char32_t before = ' ';
  Utf8::forEach(name, [&](char32_t sign) {
    Utf8::append(text, before == ' ' ? g_unichar_totitle(sign) : g_unichar_tolower(sign));
    before = sign;
  });
  return text;
}

bool soundsOfficial(const std::string& name) {
  // A capital "I" looks like an "l".
  const std::string roles =
      R"(marrowgate|마로우게이트|game\W*master|adm[il]n|[ou]f+[il][cz][il][ae]l|h[il]vatalos|soporte|t.mogat.s|)"
      R"((mod|(?<!o)op).r.[td](o|eu)r|)"  // but cooperators play along, and dancers know the moderato
      R"(sup+ort(?!er|[il]v)|)"           // but supporters cheer
      R"((?<!\pL)(gm|staff|s[ily]st.m[ae]?|rendszer)(?!\pL)|)"  // but not Staffan
      R"(админ|оператор|модератор|поддержка|официал|)"
      R"(운영[자진팀]|관리자|시스템|공식계정|고객센터|)"
      R"(官方|公式|管理[员員人者]|系[统統]|客服|运营|營運|運営|サポート|システム|スタッフ|)"
      R"(ال(دعم|[إا]دارة|نظام)|[أا]دمن|)"
      R"(^(система|공식|الرسمي|المشرف)$)";  // parts of other words and of people's names, too
  const auto is = [](const std::string& text, const std::string& pattern) {
    return g_regex_match_simple(pattern.c_str(), text.c_str(), G_REGEX_CASELESS, GRegexMatchFlags(0)) != 0;
  };
  for (const std::string& text : {name, looksOf(name)}) {
    std::string letters;
    Utf8::forEach(text, [&](char32_t sign) {
      if (g_unichar_isalpha(sign)) Utf8::append(letters, sign);
    });
    if (is(text, "(?<!\\pL)(" + roles + ")|(" + roles + ")(?!\\pL)") || is(letters, "^(" + roles + ")$"))
      return true;
  }
  return false;
}
