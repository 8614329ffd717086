#include "engine/graphics/TextRules.h"

#include <unicode/ubrk.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/Utf8.h"

namespace {

Script commonScript = Chinese;
bool fromRight = false;

bool hasSigns(const std::string& text, char32_t first, char32_t end) {
  bool found = false;
  Utf8::forEach(text, [&](char32_t sign) { found |= sign >= first && sign < end; });
  return found;
}
bool isKorean(const std::string& text) { return hasSigns(text, 0xac00, 0xd7a4); }
bool isJapanese(const std::string& text) { return hasSigns(text, 0x3040, 0x3100); }

constexpr const char* kFallbacks[] = {
    ",Noto Sans CJK KR,Noto Naskh Arabic",
    ",Noto Sans CJK JP,Noto Naskh Arabic",
    ",Noto Sans CJK SC,Noto Naskh Arabic",
    ",Noto Sans CJK TC,Noto Naskh Arabic",
};

// Whether a Japanese phrase ends between two signs. The honorifics お and ご belong to the next word.
bool isPhraseEnd(char32_t sign, char32_t next) {
  const auto isHiragana = [](char32_t one) { return one > 0x3040 && one < 0x30a0; };
  const auto isMark = [](char32_t one) { return (one > 0x2fff && one < 0x3040) || one > 0xff00; };
  const bool opens = next == U'\u300c' || next == U'\u300e' || next == U'\uff08';
  if (isMark(next) && !opens) return false;
  if (isMark(sign)) return true;
  return isHiragana(sign) && !isHiragana(next) && sign != U'\u304a' && sign != U'\u3054';
}

std::vector<size_t> wordEnds(const std::string& text) {
  const bool japanese = isJapanese(text);
  std::vector<size_t> ends;
  if (!japanese && !isKorean(text)) return ends;
  size_t at = 0;
  char32_t last = 0;
  Utf8::forEach(text, [&](char32_t sign) {
    if (last == ' ' || last == '\n' || (japanese && isPhraseEnd(last, sign))) ends.push_back(at);
    at += sign < 0x80 ? 1 : sign < 0x800 ? 2 : sign < 0x10000 ? 3 : 4;
    last = sign;
  });
  ends.push_back(text.size());
  return ends;
}

// Where a long Japanese phrase may break: behind its particles. The Unicode library's dictionary
// distinguishes a particle from the same sign within a word.
std::vector<size_t> particleEnds(const std::string& phrase) {
  static constexpr std::u32string_view kParticles = U"はがをにへとものでて・";
  std::vector<size_t> ends;
  UErrorCode status = U_ZERO_ERROR;
  static UBreakIterator* const words = ubrk_open(UBRK_LINE, "ja@lw=phrase", nullptr, 0, &status);
  UText* signs = utext_openUTF8(nullptr, phrase.data(), static_cast<int64_t>(phrase.size()), &status);
  if (words) ubrk_setUText(words, signs, &status);
  const auto isEnd = [&](int64_t at) {
    const UChar32 next = utext_char32At(signs, at), sign = utext_previous32From(signs, at);
    // を is nearly always a particle, so no dictionary is needed. No line should begin with a mark such as 。
    if (sign == U'を') return next > 0x3040 && next < 0x30a0;
    return kParticles.find(static_cast<char32_t>(sign)) != kParticles.npos &&
           ubrk_isBoundary(words, static_cast<int32_t>(at));
  };
  for (size_t at = 1; words && U_SUCCESS(status) && at < phrase.size(); ++at) {
    if (Utf8::startsCharacter(phrase[at]) && isEnd(static_cast<int64_t>(at))) ends.push_back(at);
  }
  utext_close(signs);
  return ends;
}

void keepWordsWhole(PangoLayout* layout, PangoAttrList* rules) {
  constexpr size_t kLongPhrase = 30;  // bytes; a Japanese sign has three
  const std::string text = pango_layout_get_text(layout);
  const int size = pango_font_description_get_size(pango_layout_get_font_description(layout));
  // A word that is longer than a line may break anywhere.
  const size_t mostWhole =
      3 * static_cast<size_t>(std::max(0, pango_layout_get_width(layout) / std::max(1, size)));
  const auto keepWhole = [&](size_t start, size_t end) {
    if (end - start > mostWhole) return;
    PangoAttribute* whole = pango_attr_allow_breaks_new(FALSE);
    whole->start_index = static_cast<guint>(start);
    whole->end_index = static_cast<guint>(end);
    pango_attr_list_insert(rules, whole);
  };
  const bool japanese = isJapanese(text);
  size_t start = 0;
  for (const size_t end : wordEnds(text)) {
    if (japanese && end - start > kLongPhrase) {
      const size_t phrase = start;
      for (const size_t part : particleEnds(text.substr(start, end - start))) {
        keepWhole(start, phrase + part);
        start = phrase + part;
      }
    }
    keepWhole(start, end);
    start = end;
  }
}

bool hasLongLine(PangoLayout* layout) {
  for (GSList* line = pango_layout_get_lines_readonly(layout); line; line = line->next) {
    PangoRectangle box;
    pango_layout_line_get_extents(static_cast<PangoLayoutLine*>(line->data), nullptr, &box);
    if (box.width > pango_layout_get_width(layout)) return true;
  }
  return false;
}

// Whether Pango allows a line break within a character of several signs, such as a space with an accent.
bool hasBrokenSigns(PangoLayout* layout) {
  int count = 0;
  const PangoLogAttr* places = pango_layout_get_log_attrs_readonly(layout, &count);
  return std::any_of(places, places + count - 1,
                     [](const PangoLogAttr& place) { return place.is_line_break && !place.is_char_break; });
}

}  // namespace

void setTextLocale(std::string_view locale) {
  commonScript = locale == "ko"      ? Korean
                 : locale == "ja"    ? Japanese
                 : locale == "zh-TW" ? Taiwanese
                                     : Chinese;
  fromRight = locale == "ar";
}

bool readsFromRight() { return fromRight; }

Script getCommonScript() { return commonScript; }

Script scriptOf(const std::string& text) {
  return isJapanese(text) ? Japanese : isKorean(text) ? Korean : commonScript;
}

std::string withFallbacks(const std::string& family, Script script) { return family + kFallbacks[script]; }

bool isRightToLeft(const std::string& text) { return hasSigns(text, 0x0600, 0x0700); }

void setLineBreaks(PangoLayout* layout) {
  for (const bool keepsWords : {true, false}) {
    PangoAttrList* rules = pango_attr_list_new();
    pango_attr_list_insert(rules, pango_attr_insert_hyphens_new(FALSE));
    if (keepsWords) keepWordsWhole(layout, rules);
    pango_layout_set_attributes(layout, rules);
    pango_attr_list_unref(rules);
    pango_layout_set_wrap(layout, PANGO_WRAP_WORD);
    if (!hasLongLine(layout)) return;
    // PANGO_WRAP_WORD_CHAR can crash Pango when a line may break within a character of several signs.
    pango_layout_set_wrap(layout, hasBrokenSigns(layout) ? PANGO_WRAP_CHAR : PANGO_WRAP_WORD_CHAR);
    if (!hasLongLine(layout)) return;
  }
}
