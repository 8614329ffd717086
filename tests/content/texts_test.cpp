// Every language has a translation of every text.
#include "Texts.h"

#include <gtest/gtest.h>

namespace {

class Languages : public testing::Test {
 protected:
  void SetUp() override {
    Schema schema;
    ASSERT_TRUE(readSchema(SOURCES, schema) && translations.read(SOURCES));
    texts = readEnglishTexts(schema);
  }

  Translations translations;
  std::vector<EnglishText> texts;
};

TEST_F(Languages, NoTextIsMissingOrLeftOver) {
  for (const Language& language : kLanguages) {
    for (const EnglishText& text : translations.missing(texts, language))
      ADD_FAILURE() << language.code << ".tsv lacks \"" << text.text << "\" (" << text.where << ")";
    for (const std::string& line : translations.leftovers(texts, language)) ADD_FAILURE() << line;
  }
}

TEST_F(Languages, TranslationsKeepTheMarks) {
  for (const Language& language : kLanguages) {
    for (const std::string& line : translations.wrongMarks(language)) ADD_FAILURE() << line;
  }
}

}  // namespace
