#include "Marks.h"

#include <charconv>
#include <cstdio>
#include <sstream>

#include "Classes/core/Plurals.h"

namespace {

bool toNumber(const std::string& text, long long& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

std::string grouped(long long number, const Language& language) {
  std::string digits = std::to_string(number);
  for (size_t i = digits.size(); i > 3 + (number < 0);) digits.insert(i -= 3, language.thousands);
  return digits;
}

// Writes a time for the number fonts, which show "^" as a gap: "1h^30m".
std::string inShort(long long seconds) {
  std::string text;
  for (const auto& [unit, length] : {std::pair{"h", 3600}, {"m", 60}, {"s", 1}}) {
    if (seconds >= length) text += (text.empty() ? "" : "^") + std::to_string(seconds / length) + unit;
    seconds %= length;
  }
  return text;
}

}  // namespace

// Finds the record whose number stands in `column` of `record`.
Marks::Record Marks::linked(const Record& record, const std::string& column) const {
  const TsvTable& source = schema_.sources.at(record.source);
  const std::string& no = source.cell(*record.row, column);
  const bool isDish =
      column == "foodNo1" || (column == "target" && source.cell(*record.row, "goal") == "COOK");
  std::string table = isDish || column == "materialNo" ? "growObjectT" : "fixedObjectT";
  if (source.cell(*record.row, "marketLinkType") == "EXPAND_NO") table = "expandT";
  if (column == "~unlockedBy") table = "missionT";
  for (const TsvTable::Row& row : schema_.sources.at(table).rows) {
    if (row.cells[0] == no) return {table, &row};
  }
  return {};
}

bool Marks::product(const std::string& columns, const Record& record, long long& number) const {
  const TsvTable& source = schema_.sources.at(record.source);
  std::istringstream factors(columns);
  number = 1;
  for (std::string column; std::getline(factors, column, '*');) {
    long long factor = 0;
    if (!toNumber(source.cell(*record.row, column), factor)) return false;
    number *= factor;
  }
  return true;
}

std::string Marks::inWords(long long seconds, const Language& language) const {
  const TsvTable& units = schema_.sources.at("timeUnits");
  std::string words;
  for (const TsvTable::Row& unit : units.rows) {
    long long length = 1;
    toNumber(unit.cells[0], length);
    const long long count = seconds / length;
    seconds %= length;
    if (count == 0) continue;
    std::string text = translations_.translate(
        {units.cell(unit, "name_us"), placeOf("timeUnits", unit, "name_us")}, language);
    const size_t at = text.find("%d");
    text = chooseForms(text, {{at, count}}, language.plural);
    text.replace(text.find("%d"), 2, std::to_string(count));
    words += (words.empty() ? "" : language.timeGap) + text;
  }
  for (size_t at; (at = words.find(' ')) != words.npos;)
    words.replace(at, 1, "\u00A0");  // keeps the time on one line
  return words;
}

std::string Marks::nameOf(const Record& record, const Language& language) const {
  const std::string& name = schema_.sources.at(record.source).cell(*record.row, "name_us");
  return translations_.translate({name, placeOf(record.source, *record.row, "name_us")}, language);
}

std::string Marks::needs(const Record& stove, const Record& dish, const Language& language) const {
  const TsvTable& goods = schema_.sources.at("growObjectT");
  std::string list;
  for (const TsvTable::Row& material : goods.rows) {
    long long type = 0, each = 0, servings = 0;
    if (goods.cell(material, "groupType") != "2" || !toNumber(goods.cell(material, "type"), type)) continue;
    if (!toNumber(goods.cell(*dish.row, "requiredMaterialNum_" + std::to_string(type + 1)), each) ||
        !product("foodOutput1", stove, servings) || each == 0)
      continue;
    list += (list.empty() ? "" : "\u00A0· ") + nameOf({"growObjectT", &material}, language) + "\u00A0" +
            grouped(each * servings, language);
  }
  return list;
}

bool Marks::read(const std::string& mark, const Record& own, const Language& language, Value& value) const {
  std::istringstream stream(mark);
  std::string first, second;
  stream >> first >> second;
  long long number = 0;
  if (first == "time" || first == "short") {
    if (!product(second, own, number)) return false;
    value.text = first == "time" ? inWords(number, language) : inShort(number);
    return true;
  }
  const Record record = second.empty() ? own : linked(own, second);
  if (!record.row) return false;
  if (first == "name") {
    value.text = nameOf(record, language);
    return !value.text.empty();
  }
  if (first == "needs") {
    value.text = needs(own, record, language);
    return !value.text.empty();
  }
  if (!product(first, record, number)) return false;
  value = {grouped(number, language), number};
  return true;
}

bool Marks::fill(std::string& text, const std::string& source, const TsvTable::Row& row,
                 const Language& language) const {
  std::vector<TextValue> places;
  std::vector<std::string> values;
  for (size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1)) {
    const std::string mark = text.substr(at + 1, text.find('}', at) - at - 1);
    Value value;
    if (!read(mark, {source, &row}, language, value)) {
      std::fprintf(stderr, "%s: cannot fill in {%s} for %s\n", schema_.sources.at(source).where(row).c_str(),
                   mark.c_str(), language.code);
      return false;
    }
    places.push_back({at, value.number});
    values.push_back(std::move(value.text));
  }
  if (places.empty()) return true;
  text = chooseForms(text, places, language.plural);
  size_t at = 0;
  for (const std::string& value : values) {
    at = text.find('{', at);
    text.replace(at, text.find('}', at) + 1 - at, value);
    at += value.size();
  }
  return true;
}
