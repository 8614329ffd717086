#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <sstream>

#include "host/Dictionary.h"

namespace {

constexpr const char* kGerman =
    "english\ttext\twhere\n"
    "# remark\n"
    "Cook dishes\tKoche Gerichte\n"
    "Fried Chicken\tBackhuhn\n"
    "Restaurant\tRestaurant\n"
    "%s is ready!\\nEnjoy it.\t%s ist fertig!\\nGuten Appetit.\n"
    "You have %d [coupon|coupons].\tDu hast %d [Gutschein|Gutscheine].\n"
    "Nice to meet you!\tFreut mich!\n"
    "%s!\t%s!\n"
    "Last seen: \tZuletzt da: \n"
    "%d min\t%d Min.\n"
    "{cost foodNo1} gold each\tje {cost foodNo1} Gold\tfixedObjectT\n";

class DictionaryTest : public testing::Test {
 protected:
  DictionaryTest() {
    std::istringstream table(kGerman);
    german_.read(table, languageOf(findLanguage("de")));
  }
  Dictionary german_;
};

TEST_F(DictionaryTest, ReadsTextsBackIntoEnglish) {
  const std::map<std::string, std::string> cases = {
      {"Koche Gerichte", "Cook dishes"},
      {"Koche Gerichte (0/12)", "Cook dishes (0/12)"},
      {"Backhuhn ist fertig!\nGuten Appetit.", "Fried Chicken is ready!\nEnjoy it."},
      {"Du hast 1.200 Gutscheine.", "You have 1,200 coupons."},
      {"je 1.200 Gold", "1,200 gold each"},
      {"Anna\nKoche Gerichte: 3", "Anna\nCook dishes: 3"},
      {"Zuletzt da: 5 Min.", "Last seen: 5 min"},
      {"1.234.567", "1,234,567"},
      {"Version 1.2.0", "Version 1.2.0"},
      {"5 Min.  Koche Gerichte", "5 min  Cook dishes"},
      {"Freut mich!\nKoche Gerichte.(-1)", "Nice to meet you!\nCook dishes.(-1)"},
  };
  for (const auto& [shown, english] : cases)
    EXPECT_TRUE(std::ranges::count(german_.inEnglish(shown), english)) << shown;
}

TEST(Dictionary, FindsANumberRightBehindAJapaneseSign) {
  std::istringstream table("english\ttext\twhere\nLast seen: \t最終ログイン：\n%d min ago\t%d分前\n");
  Dictionary japanese;
  japanese.read(table, languageOf(findLanguage("ja")));
  EXPECT_TRUE(std::ranges::count(japanese.inEnglish("最終ログイン：10分前"), "Last seen: 10 min ago"));
}

TEST(Dictionary, TurnsArabicNumbersBack) {
  std::istringstream table("english\ttext\twhere\nExit\tخروج\n");
  Dictionary arabic;
  arabic.read(table, languageOf(findLanguage("ar")));
  for (const auto& [shown, english] : std::map<std::string, std::string>{
           {"21^*", "*^21"}, {"1,500^B", "B^1,500"}, {"2/3", "2/3"}, {"7", "7"}, {"", ""}})
    EXPECT_EQ(arabic.inEnglish(shown), std::vector{english});
}

TEST_F(DictionaryTest, FindsTextsThatWereNotTranslated) {
  for (const char* text : {"Cook dishes", "Cook dishes (0/12)", "Fried Chicken ist fertig!\nGuten Appetit.",
                           "You have 1 coupon.", "Nice to meet you!", "Anna\nCook dishes"})
    EXPECT_TRUE(german_.isForgotten(text)) << text;
  for (const char* text : {"Koche Gerichte", "Restaurant", "Restaurant!", "Restaurant (2)",
                           "Backhuhn ist fertig!\nGuten Appetit.", "Anna ist fertig!\nGuten Appetit.", "Anna",
                           "Wie lang? 10 min", "12", ""})
    EXPECT_FALSE(german_.isForgotten(text)) << text;
}

}  // namespace
