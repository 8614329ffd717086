// Fills values into texts that come from databases and servers.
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

  bool write(const std::string& flags, char conversion, std::string& out) const;
  std::optional<long long> number() const;

 private:
  std::variant<long long, double, std::string> value_;
};

// fillText("%s is ready!", {"Rice"}) returns "Rice is ready!". "%d [coupon|coupons]" becomes "1 coupon" or
// "2 coupons". "%d" separates thousands as the current language does ("1,234"); "%04d" does not.
std::string fillText(const std::string& text, std::initializer_list<TextArg> values);
