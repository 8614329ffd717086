// Helpers for time, texts, numbers and files.
#pragma once

#include <cstdarg>
#include <cstdint>
#include <string>

class MyUtil {
 public:
  // The server's time, in seconds since 1970.
  static int64_t gettimeofdaysec();
  // Returns a new number with each call. By this number the server recognizes a request that is sent again.
  static uint32_t gettimekey();

  static std::string secToTimeTTF(int64_t seconds);     // "1h 05m", in the game's language
  static std::string secToTimeBMFont(int64_t seconds);  // for the number fonts

  static std::string createName(const char* format, ...) __attribute__((format(printf, 1, 2)));
  static int64_t Atoll(const std::string& text);
  static std::string commify(int64_t value);  // "-1,234,567", in the game's language
  static void replaceString(std::string& text, const std::string& search, const std::string& replacement);
  // Cuts a text of more than `n` characters and adds an ellipsis.
  static std::string Utf8Ellipse(const std::string& text, int n);

  static int Round(float value);  // 2.5 becomes 2, 2.6 becomes 3
  static int RoundUp(float value);

  static int get_rand();                    // 0 to 2^31 - 2
  static int random_int(int from, int to);  // `from` and `to` are included
  static double random_real(double from, double to);

  // The length of the filled part of a gauge that is `length` long.
  static int64_t calcGaugeLen(int64_t length, int64_t value, int64_t maximum);

  // Both return 0, or -1 when they fail.
  static int copyFile(const std::string& source, const std::string& destination);
  static int unlinkFile(const std::string& path);
};

std::string fmtStr(const char* format, ...) __attribute__((format(printf, 1, 2)));
std::string vfmtStr(const char* format, va_list arguments) __attribute__((format(printf, 1, 0)));

// Both return the length of the result, or -1 when there is nothing to encode or the text is malformed.
class Base64P {
 public:
  static int base64_encode(const void* bytes, int length, std::string& text);
  static int base64_decode(const std::string& text, std::string& bytes);
};
