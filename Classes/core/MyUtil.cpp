#include "core/MyUtil.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "core/GCBase64P.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "core/Languages.h"
#include "core/ServerDefine.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/services/Files.h"

namespace {

std::string duration(int64_t seconds, const char* gap, const char* const (&units)[4]) {
  const long long parts[] = {seconds / 86400, seconds % 86400 / 3600, seconds % 3600 / 60, seconds % 60};
  int first = 0;
  while (first < 3 && parts[first] == 0) ++first;
  std::string text = std::to_string(parts[first]) + units[first];
  if (first < 3) text += fmtStr("%s%02lld%s", gap, parts[first + 1], units[first + 1]);
  return text;
}

}  // namespace

int64_t MyUtil::gettimeofdaysec() {
  return Clock::epochSeconds() + ServerDefine::Instance().getDiffrenceServerTime();
}

uint32_t MyUtil::gettimekey() {
  static int64_t last = 0;
  do {
    last = std::max(Clock::epochMillis(), last + 1);
  } while (last % 100000000 == 0);
  return static_cast<uint32_t>(last % 100000000);
}

std::string MyUtil::secToTimeTTF(int64_t seconds) {
  const Language& language = languageOf(LanguageUtil::Instance().getCurrentLanguageType());
  return duration(seconds, language.timeGap, language.timeUnits);
}
std::string MyUtil::secToTimeBMFont(int64_t seconds) {
  // MyView replaces the English units by those of the player's language.
  return duration(seconds, "^", languageOf(kEnglishLanguage).timeUnits);
}

std::string MyUtil::createName(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::string text = vfmtStr(format, arguments);
  va_end(arguments);
  return text;
}

std::string vfmtStr(const char* format, va_list arguments) {
  va_list again;
  va_copy(again, arguments);
  int length = std::vsnprintf(nullptr, 0, format, arguments);
  std::string text(std::max(length, 0), '\0');
  std::vsnprintf(text.data(), text.size() + 1, format, again);
  va_end(again);
  return text;
}

std::string fmtStr(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::string text = vfmtStr(format, arguments);
  va_end(arguments);
  return text;
}

int64_t MyUtil::Atoll(const std::string& text) { return std::atoll(text.c_str()); }

std::string MyUtil::commify(int64_t value) {
  const char* comma = languageOf(LanguageUtil::Instance().getCurrentLanguageType()).thousands;
  std::string digits = std::to_string(value);
  int first = value < 0 ? 1 : 0;
  for (int place = static_cast<int>(digits.size()) - 3; place > first; place -= 3)
    digits.insert(place, comma);
  return digits;
}

void MyUtil::replaceString(std::string& text, const std::string& search, const std::string& replacement) {
  if (search.empty()) return;
  for (size_t place = 0; (place = text.find(search, place)) != std::string::npos;
       place += replacement.size()) {
    text.replace(place, search.size(), replacement);
  }
}

std::string MyUtil::Utf8Ellipse(const std::string& text, int n) { return cc_utf8_ellipsis(text, n); }

int MyUtil::Round(float value) {
  float whole = std::trunc(value);
  return static_cast<int>(whole) + (value - whole > 0.5f ? 1 : 0);
}

int MyUtil::RoundUp(float value) {
  float whole = std::trunc(value);
  return static_cast<int>(whole) + (value > whole ? 1 : 0);
}

int MyUtil::get_rand() {
  uint32_t low = std::rand() & 0xfff, middle = std::rand() & 0xfff, high = std::rand() & 0x7f;
  return static_cast<int>((low | middle << 12 | high << 24) % 0x7fffffff);
}

int MyUtil::random_int(int from, int to) {
  return from + static_cast<int>(get_rand() * std::ldexp(1.0, -31) * (static_cast<double>(to) - from + 1));
}

double MyUtil::random_real(double from, double to) {
  return from + (to - from) * get_rand() * std::ldexp(1.0, -31);
}

int64_t MyUtil::calcGaugeLen(int64_t length, int64_t value, int64_t maximum) {
  return maximum == 0 ? 0 : std::clamp<int64_t>(value * length / maximum, 0, length);
}

int MyUtil::copyFile(const std::string& source, const std::string& destination) {
  std::string bytes;
  if (Files::instance().read(source, bytes) && Files::instance().write(destination, bytes)) return 0;
  logLine("Copy file is fail! : %s -> %s", source.c_str(), destination.c_str());
  return -1;
}

int MyUtil::unlinkFile(const std::string& path) {
  return Files::instance().exists(path) ? ::unlink(path.c_str()) : -1;
}

int Base64P::base64_encode(const void* bytes, int length, std::string& text) {
  if (length < 1) return -1;
  return GCBase64P::base64_encode_default({static_cast<const char*>(bytes), static_cast<size_t>(length)},
                                          text);
}

// Unlike GCBase64P, accepts a text that lacks the "=" signs at its end.
int Base64P::base64_decode(const std::string& text, std::string& bytes) {
  bytes.clear();
  std::string digits = text.substr(0, text.find('='));
  const size_t length = digits.size() * 3 / 4;
  digits.append((4 - digits.size() % 4) % 4, '=');
  GCBase64P::base64_decode_default(digits, bytes);
  return bytes.size() == length ? static_cast<int>(length) : -1;
}
