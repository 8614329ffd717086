// Replaces the marks in a text by values from the table row that holds the text:
//   {volume}  {width*height}         the number in a column, or the product of two columns
//   {cost foodNo1}  {name foodNo1}   the cost and the name of the dish that the column "foodNo1" names
//   {time foodProduceTime1}          a time in words: "1 h 30 min"
//   {short foodProduceTime1}         a time for the number fonts, which show "^" as a gap: "1h^30m"
//   {needs foodNo1}                  the materials that one cooking takes: "Chicken 12 · Fruit 6"
// "{volume} [chicken|chickens]" gets the form of the word that fits the number.
#pragma once

#include <optional>
#include <string>

#include "Schema.h"
#include "Texts.h"

class Marks {
 public:
  Marks(const Schema& schema, const Translations& translations)
      : schema_(schema), translations_(translations) {}

  // Returns false and reports on stderr when a mark is wrong.
  bool fill(std::string& text, const std::string& source, const TsvTable::Row& row,
            const Language& language) const;

 private:
  struct Value {
    std::string text;
    std::optional<long long> number;
  };
  struct Record {
    std::string source;
    const TsvTable::Row* row = nullptr;
  };

  bool read(const std::string& mark, const Record& record, const Language& language, Value& value) const;
  Record linked(const Record& record, const std::string& column) const;
  bool product(const std::string& columns, const Record& record, long long& number) const;
  std::string inWords(long long seconds, const Language& language) const;
  std::string nameOf(const Record& record, const Language& language) const;
  std::string needs(const Record& stove, const Record& dish, const Language& language) const;

  const Schema& schema_;
  const Translations& translations_;
};
