// Makes the list of countries that players can choose, and their flags, from content/pictures/regions.tsv.
// A country's number is its place in that table; the first country has number 0.
#include <unicode/coll.h>

#include <algorithm>
#include <numeric>
#include <pugixml.hpp>
#include <sstream>

#include "PictureSteps.h"
#include "Texts.h"
#include "Tsv.h"

namespace {

// Returns a country's flag, an emoji that consists of the two letters of the country's code.
std::string flagOf(const std::string& code) {
  std::string flag;
  for (char letter : code) flag += std::string("\xF0\x9F\x87") + char(0xA6 + letter - 'A');
  return flag.empty() ? "🌍" : flag;
}

// Returns the name of a flag's picture. 001.png is a globe, for "Elsewhere" and players without a country.
std::string fileOf(size_t index, const std::string& code) {
  char name[16];
  std::snprintf(name, sizeof name, "%03zu.png", code.empty() ? 1 : index + 2);
  return name;
}

void addTexts(pugi::xml_node dict, const std::string& key, const std::vector<std::string>& texts) {
  dict.append_child("key").text() = key.c_str();
  pugi::xml_node array = dict.append_child("array");
  for (const std::string& text : texts) array.append_child("string").text() = text.c_str();
}

// Returns the countries' numbers, sorted by the countries' names. "Elsewhere", which has no code, comes last.
std::vector<std::string> orderOf(const TsvTable& regions, const std::vector<std::string>& names,
                                 const Language& language) {
  UErrorCode status = U_ZERO_ERROR;
  const std::unique_ptr<icu::Collator> collator(
      icu::Collator::createInstance(icu::Locale::createFromName(language.locale), status));
  std::vector<icu::UnicodeString> keys;
  for (size_t i = 0; i < names.size(); ++i) {
    // Japanese sorts by pronunciation, which names written in Chinese characters don't show.
    const std::string& sound = regions.cell(regions.rows[i], "~sound_jp");
    const bool sounds = !sound.empty() && language.code == std::string("jp");
    keys.push_back(icu::UnicodeString::fromUTF8(sounds ? sound : names[i]));
  }
  std::vector<size_t> order(names.size());
  std::iota(order.begin(), order.end(), 0);
  const auto isPlace = [&](size_t i) { return !regions.cell(regions.rows[i], "~code").empty(); };
  std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
    if (isPlace(a) != isPlace(b)) return isPlace(a);
    return collator && collator->compare(keys[a], keys[b], status) == UCOL_LESS;
  });
  std::vector<std::string> numbers;
  for (const size_t i : order) numbers.push_back(std::to_string(i));
  return numbers;
}

}  // namespace

bool addFlags(const std::filesystem::path& source, std::vector<PictureGroup>& groups) {
  TsvTable regions;
  if (!readTsv(source / "pictures/regions.tsv", regions)) return false;
  PictureGroup& sheet = groupOf(groups, "image/gc_profile.plist");
  for (size_t i = 0; i < regions.rows.size(); i++) {
    const std::string& code = regions.cell(regions.rows[i], "~code");
    sheet.lines.push_back(
        {regions.where(regions.rows[i]), fileOf(i, code), {40, 30}, "emoji " + flagOf(code)});
  }
  return true;
}

bool makeRegions(const MakerPaths& paths) {
  TsvTable regions;
  if (!readTsv(paths.source / "pictures/regions.tsv", regions)) return false;
  Translations translations;
  if (!translations.read(paths.source)) return false;
  std::vector<std::string> files;
  for (size_t i = 0; i < regions.rows.size(); i++) {
    files.push_back(fileOf(i, regions.cell(regions.rows[i], "~code")));
  }
  pugi::xml_document document;
  pugi::xml_node root = document.append_child("plist");
  root.append_attribute("version") = "1.0";
  pugi::xml_node dict = root.append_child("dict");
  dict.append_child("key").text() = "call_confirm";
  dict.append_child("string").text() = "Call our customer service now?";
  for (const Language& language : kLanguages) {
    std::vector<std::string> names;
    for (const TsvTable::Row& row : regions.rows)
      names.push_back(translations.translate(
          {regions.cell(row, "name_us"), placeOf("regions", row, "name_us")}, language));
    const bool isEnglish = &language == &kLanguages[kEnglishLanguage - 1];
    addTexts(dict, isEnglish ? "nationType" : std::string("nationType_") + language.code, names);
    addTexts(dict, std::string("nationOrder_") + language.code, orderOf(regions, names, language));
  }
  addTexts(dict, "nationImageFile", files);
  std::ostringstream text;
  document.save(text, " ");
  return saveFile(paths.out / "text.plist", text.str());
}
