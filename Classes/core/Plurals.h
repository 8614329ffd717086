// Plural forms in texts, as "%d [coupon|coupons]". The number that decides is the last one before the
// brackets, or else the first one after them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Languages.h"

// The index of a number's form in the list of forms.
constexpr size_t pluralForm(Plural plural, long long number) {
  const long long n = number < 0 ? -number : number, tens = n % 100, ones = n % 10;
  switch (plural) {
    case Plural::One:
      return 0;
    case Plural::English:
      return n == 1 ? 0 : 1;
    case Plural::French:
      return n <= 1 ? 0 : 1;
    case Plural::Russian:
      if (tens >= 11 && tens <= 14) return 2;
      return ones == 1 ? 0 : ones >= 2 && ones <= 4 ? 1 : 2;
    case Plural::Arabic:
      if (n <= 2) return static_cast<size_t>(n);
      return tens >= 3 && tens <= 10 ? 3 : tens >= 11 ? 4 : 5;
  }
  return 0;
}

constexpr size_t pluralForms(Plural plural) {
  constexpr size_t kForms[] = {1, 2, 2, 3, 6};
  return kForms[static_cast<size_t>(plural)];
}

// A value that will be filled in at the place `at` of a text. Only a value that has a `number` can decide a
// plural form.
struct TextValue {
  size_t at = 0;
  std::optional<long long> number;
};

// Chooses the forms of a text before its values are filled in.
std::string chooseForms(const std::string& text, const std::vector<TextValue>& values, Plural plural);
