#include <gtest/gtest.h>
#include <zlib.h>

#include <fstream>
#include <pugixml.hpp>

#include "pictures/PictureList.h"
#include "pictures/Recipe.h"
#include "pictures/Sheet.h"

namespace {

using Texts = std::vector<std::string>;

TEST(PictureList, BracesMakeManyPicturesOfOneLine) {
  struct Case {
    const char *name, *recipe;
    Texts expected;  // each "NAME: RECIPE"; empty when the braces of name and recipe do not fit together
  };
  const Case cases[] = {
      {"a.png", "button go", {"a.png: button go"}},
      {"{ok,no}{,_p}.png",
       "button {go,later}",
       {"ok.png: button go", "ok_p.png: button go", "no.png: button later", "no_p.png: button later"}},
      {"tab{,_p}.png", "plate {card,gold}", {"tab.png: plate card", "tab_p.png: plate gold"}},
      {"{a,b}{,_p}",
       "plate {2:card,gold}",
       {"a: plate card", "a_p: plate gold", "b: plate card", "b_p: plate gold"}},
      {"s_{09..10}", "spinner step=$1", {"s_09: spinner step=09", "s_10: spinner step=10"}},
      {"{a,b}", "emoji 🍕 at={1,2|3,4}", {"a: emoji 🍕 at=1,2", "b: emoji 🍕 at=3,4"}},
      {"{a,b,c}", "plate {card,gold}", {}},
      {"a", "plate {card,gold}", {}},
  };
  for (const Case& c : cases) {
    std::vector<PictureLine> lines;
    bool fits = expandLine({"here:1", c.name, {10, 10}, c.recipe}, lines);
    EXPECT_EQ(fits, !c.expected.empty()) << c.name << " " << c.recipe;
    if (!fits) continue;
    Texts got;
    for (const PictureLine& line : lines) got.push_back(line.name + ": " + line.recipe);
    EXPECT_EQ(got, c.expected);
  }
}

TEST(Recipe, WhatIsNotUnderstoodIsReported) {
  const char* good[] = {"", "button go + text \"a + b\" pt=3*4", "emoji 🍕 at=50%,50% size=8",
                        "ground 2x1 + block wood from=0,0,0 to=2,1,.5 + stand 🍕 on=1,.5,.5"};
  const char* bad[] = {"buton go",        "plate gren",           "plate card edge=gren", "plate card at=3;4",
                       "emoji pizza",     "glyph smile",          "text a pt=large",      "ground 2",
                       "block wood to=1", "plate card + + text a"};
  for (const char* recipe : good) {
    std::string problem;
    paintRecipe(recipe, {20, 20}, {}, problem);
    EXPECT_EQ(problem, "") << recipe;
  }
  for (const char* recipe : bad) {
    std::string problem;
    paintRecipe(recipe, {20, 20}, {}, problem);
    EXPECT_NE(problem, "") << recipe;
  }
}

TEST(Recipe, AThingTurnedRoundFourTimesLooksTheSame) {
  const std::string chair = " + block wood from=0,0,0 to=2,1,.4 + block go from=0,0,.4 to=2,.2,1";
  std::string problem;
  auto paint = [&](int direction) {
    Picture picture =
        paintRecipe("ground 2x1 dir=" + std::to_string(direction) + chair, {60, 60}, {}, problem);
    return std::vector<uint32_t>(picture.row(0), picture.row(0) + picture.width() * picture.height());
  };
  EXPECT_EQ(paint(0), paint(4));
  EXPECT_NE(paint(0), paint(1));
  EXPECT_NE(paint(0), paint(2));
}

TEST(Sheet, EveryFrameIsFoundWhereTheListSays) {
  std::string problem;
  std::vector<Frame> frames;
  for (const char* colour : {"#ff0000", "#00ff00", "#0000ff"}) {
    std::string plate = std::string("plate ") + colour + " flat r=0 line=0";
    frames.push_back({colour, paintRecipe(plate, {10, 6}, {}, problem)});
    frames.push_back({colour + std::string(" cut"), paintRecipe(plate + " size=4", {30, 40}, {}, problem)});
  }
  frames.push_back({"clear", paintRecipe("", {9, 9}, {}, problem)});
  ASSERT_EQ(problem, "");
  std::filesystem::path plist =
      std::filesystem::temp_directory_path() / ("sheet" + std::to_string(getpid()) + ".plist");
  std::filesystem::path texture = std::filesystem::path(plist).replace_extension(".pvr.ccz");
  ASSERT_TRUE(saveSheet(frames, plist));

  std::ifstream in(texture, std::ios::binary);
  std::string packed((std::istreambuf_iterator<char>(in)), {});
  ASSERT_EQ(packed.substr(0, 8), std::string("CCZ!\0\0\0\1", 8));
  std::vector<uint8_t> pvr(size_t(uint8_t(packed[13])) << 16 | size_t(uint8_t(packed[14])) << 8 |
                           uint8_t(packed[15]));
  uLongf size = pvr.size();
  ASSERT_EQ(
      uncompress(pvr.data(), &size, reinterpret_cast<const Bytef*>(packed.data()) + 16, packed.size() - 16),
      Z_OK);
  uint32_t width = *reinterpret_cast<uint32_t*>(&pvr[28]);

  pugi::xml_document document;
  ASSERT_TRUE(document.load_file(plist.c_str()));
  pugi::xml_node list = document.child("plist").child("dict").child("dict");
  size_t found = 0;
  for (pugi::xml_node key : list.children("key")) {
    std::string name = key.text().get();
    unsigned x = 0, y = 0, w = 0, h = 0;
    std::sscanf(key.next_sibling().child("string").text().get(), "%u %u %u %u", &x, &y, &w, &h);
    found++;
    if (name == "clear") continue;
    bool isCut = name.ends_with(" cut");
    EXPECT_EQ(w, isCut ? 8 + 2 : 20) << name;
    const uint8_t* middle = &pvr[52 + 4 * ((y + h / 2) * width + x + w / 2)];
    char colour[8];
    std::snprintf(colour, sizeof colour, "#%02x%02x%02x", middle[0], middle[1], middle[2]);
    EXPECT_EQ(name.substr(0, 7), colour);
  }
  EXPECT_EQ(found, frames.size());
  std::filesystem::remove(plist);
  std::filesystem::remove(texture);
}

}  // namespace
