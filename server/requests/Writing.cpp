#include "Writing.h"

#include <glib.h>
#include <unicode/uchar.h>
#include <unicode/uspoof.h>

#include <algorithm>
#include <array>
#include <memory>

#include "engine/base/Utf8.h"

bool isNickname(const std::string& name) {
  static USpoofChecker* const checker = [] {
    UErrorCode error = U_ZERO_ERROR;
    USpoofChecker* const opened = uspoof_open(&error);
    uspoof_setRestrictionLevel(opened, USPOOF_MODERATELY_RESTRICTIVE);
    uspoof_setChecks(opened, USPOOF_RESTRICTION_LEVEL | USPOOF_INVISIBLE, &error);
    return opened;
  }();
  UErrorCode error = U_ZERO_ERROR;
  bool isSeen = true;
  Utf8::forEach(name, [&isSeen](char32_t sign) {
    const bool joinsOthers = sign == 0x200c || sign == 0x200d;  // invisible, but some languages need them
    const bool isDrawn = g_unichar_isgraph(sign) && !g_unichar_isspace(sign);
    isSeen = isSeen && (sign == ' ' || joinsOthers || isDrawn);
  });
  const bool isPlain = isSeen && name.front() != ' ' && name.back() != ' ' && name.find("  ") == name.npos &&
                       !looksOf(name).empty();
  return isPlain &&
         uspoof_check2UTF8(checker, name.data(), static_cast<int32_t>(name.size()), nullptr, &error) == 0;
}

std::string looksOf(const std::string& name) {
  static USpoofChecker* const eye = [] {
    UErrorCode error = U_ZERO_ERROR;
    return uspoof_open(&error);
  }();
  const std::unique_ptr<char, void (*)(void*)> same(g_utf8_normalize(name.c_str(), -1, G_NORMALIZE_ALL),
                                                    g_free);
  const std::unique_ptr<char, void (*)(void*)> small(g_utf8_casefold(same.get(), -1), g_free);
  std::array<char, 4096> looks;
  UErrorCode error = U_ZERO_ERROR;
  const int32_t length = uspoof_getSkeletonUTF8(eye, 0, small.get(), -1, looks.data(), looks.size(), &error);
  if (U_FAILURE(error)) return name;
  std::string plain;  // without invisible signs, and without accents, which are hardly seen on a phone
  Utf8::forEach(std::string(looks.data(), static_cast<size_t>(length)), [&plain](char32_t sign) {
    const bool isAccent = (sign >= 0x300 && sign <= 0x36f) || (sign >= 0x64b && sign <= 0x655),
               isUnseen = u_hasBinaryProperty(static_cast<UChar32>(sign), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    if (!isAccent && !isUnseen) Utf8::append(plain, sign);
  });
  return plain;
}

bool soundsOfficial(const std::string& name) {
  const std::string looks = looksOf(name);
  return std::ranges::any_of(
      std::array{"marrowgate", "admin", "moderator", "админ", "운영자", "管理员", "管理員", "運営"},
      [&looks](const char* role) {
        return looks.starts_with(looksOf(role)) || looks.ends_with(looksOf(role));
      });
}
