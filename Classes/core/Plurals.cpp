#include "Plurals.h"

#include <algorithm>

namespace {

std::vector<std::string> splitForms(const std::string& inside) {
  std::vector<std::string> forms(1);
  for (char c : inside) {
    if (c == '|') {
      forms.emplace_back();
    } else {
      forms.back() += c;
    }
  }
  return forms;
}

std::optional<long long> numberFor(size_t at, const std::vector<TextValue>& values) {
  std::optional<long long> number;
  for (const TextValue& value : values) {
    if (value.at > at && number) break;
    if (value.number) number = value.number;
  }
  return number;
}

}  // namespace

std::string chooseForms(const std::string& text, const std::vector<TextValue>& values, Plural plural) {
  std::string out;
  for (size_t i = 0; i < text.size(); ++i) {
    const size_t end = text[i] == '[' ? text.find(']', i) : std::string::npos;
    const std::optional<long long> number = end == std::string::npos ? std::nullopt : numberFor(i, values);
    const std::vector<std::string> forms =
        number ? splitForms(text.substr(i + 1, end - i - 1)) : std::vector<std::string>();
    if (forms.size() < 2) {
      out += text[i];
      continue;
    }
    // A text that is not translated yet has the forms of English.
    const size_t form = pluralForm(forms.size() == pluralForms(plural) ? plural : Plural::English, *number);
    out += forms[std::min(form, forms.size() - 1)];
    i = end;
  }
  return out;
}
