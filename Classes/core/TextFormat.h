// Fills values into texts that come from databases and servers. A text whose conversions ("%d", "%s") do not
// match the values is shown as it is.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <type_traits>
#include <variant>

class TextArg {
 public:
  template <class T, class = std::enable_if_t<std::is_integral_v<T>>>
  TextArg(T value) : value_(static_cast<long long>(value)) {}
  TextArg(double value) : value_(value) {}
  TextArg(const char* value) : value_(std::string(value ? value : "")) {}
  TextArg(std::string value) : value_(std::move(value)) {}

  // Appends the value as "%02d", "%s" or "%.2f" would write it; false if the value has another type.
  bool write(const std::string& flags, char conversion, std::string& out) const;
  std::optional<long long> number() const;  // also for a text such as "1,234"

 private:
  std::variant<long long, double, std::string> value_;
};

// fillText("%s is ready!", {"Rice"}); "%d [coupon|coupons]" takes the form that goes with the number. "%d"
// writes "1,234" as the language does, "%04d" only digits.
std::string fillText(const std::string& text, std::initializer_list<TextArg> values);
