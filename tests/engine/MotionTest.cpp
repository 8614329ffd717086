// Animations, particles and tile maps: how they run, and what happens with damaged files.
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <zlib.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "Pack.h"
#include "engine/base/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/SuperAnimDefinition.h"
#include "engine/graphics/SuperAnimNode.h"
#include "engine/graphics/TileMap.h"
#include "engine/scene/Director.h"
#include "engine/services/Files.h"
#include "support/Play.h"

namespace fs = std::filesystem;

namespace {

std::string readAll(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

// --- An animation with 10 frames a second: "walk" from frame 0 to 3, "rest" from 4 to 5 ---

class Bytes {
 public:
  std::string data;
  Bytes& u8(int value) {
    data += static_cast<char>(value);
    return *this;
  }
  Bytes& u16(int value) { return u8(value).u8(value >> 8); }
  Bytes& u32(int value) { return u16(value).u16(value >> 16); }
  Bytes& text(const std::string& value) {
    u16(static_cast<int>(value.size()));
    data += value;
    return *this;
  }
  Bytes& matrix(int one) { return u32(one).u32(0).u32(0).u32(one); }
};

std::string writtenAnimation() {
  Bytes out;
  out.data = "MAS.";
  out.u32(1).u8(10).u32(0).u32(0).u32(100 * 20).u32(60 * 20);
  out.u16(1).text("none.png").u16(20).u16(10).matrix(1310720).u16(0).u16(0);
  out.u16(6);
  out.u8(2 | 4 | 8).u8(1).u8(7).u8(0).u8(0);                            // frame 0 adds object 7 with image 0
  out.u8(1).u8(7).u8(0x10).matrix(2 * 65536).u16(10 * 20).u16(5 * 20);  // object 7 at (10, 5), twice as large
  out.text("walk");
  out.u8(4).u8(1).u8(7).u8(0x40 | 0x08 | 0x20).u16(1571).u32(40 * 20).u32(0).u8(10).u8(20).u8(30).u8(40);
  out.u8(0).u8(0);
  out.u8(1 | 8).u8(1).u16(7).text("rest");
  return out.u8(0).data;
}

class Figure : public SuperAnimNode {
 public:
  int ends = 0;
  std::function<void()> onEnd;
  std::string lastEnded;

 protected:
  void onSectionEnd() override {
    ++ends;
    lastEnded = getSection();
    if (onEnd) onEnd();
  }
};

class AnimationTest : public testing::Test {
 protected:
  void SetUp() override {
    setSuperAnimReader([this](const std::string& name, std::string& bytes) {
      ++reads;
      bytes = writtenAnimation();
      return name == "figure.sam";
    });
    figure = make<Figure>("figure.sam");
    play.scene()->addChild(figure);
  }
  void TearDown() override {
    figure = nullptr;
    setSuperAnimReader(nullptr);
    clearSuperAnimDefinitions();
  }
  int reads = 0;
  Play play;
  Ptr<Figure> figure;
};

TEST(SuperAnimFile, TellsWhereThingsAre) {
  auto animation = parseSuperAnim(writtenAnimation());
  ASSERT_TRUE(animation);
  EXPECT_EQ(animation->box.size, (Size{100, 60}));
  ASSERT_EQ(animation->sections.size(), 2u);
  EXPECT_EQ(animation->sections[0].last, 3);
  EXPECT_EQ(animation->sections[1].last, 5);
  auto picture = [&](int frame) { return animation->pictures[animation->frames[frame]]; };
  ASSERT_EQ(picture(0).size(), 1u);
  EXPECT_EQ(picture(0)[0].place.apply(Point{3, -4}), (Point{16, -13}));
  Point turned = picture(3)[0].place.apply(Point{10, 0});  // a quarter turn clockwise
  EXPECT_NEAR(turned.x, 40, 0.01);
  EXPECT_NEAR(turned.y, -10, 0.01);
  EXPECT_EQ(picture(3)[0].color, (ColorA{10, 20, 30, 40}));
  EXPECT_TRUE(picture(5).empty());
}

TEST_F(AnimationTest, SectionsEndRestAndGoOn) {
  EXPECT_EQ(figure->getContentSize(), (Size{100, 60}));
  play.wait(1);
  EXPECT_EQ(figure->ends, 0) << "nothing runs before it is played";
  EXPECT_TRUE(figure->play());
  EXPECT_EQ(figure->getSection(), "walk");
  play.wait(0.25f);
  EXPECT_FALSE(figure->playSection("fly"));
  EXPECT_EQ(figure->getSection(), "walk") << "an unknown section leaves the running one alone";
  EXPECT_EQ(figure->ends, 0);
  play.wait(0.08f);
  EXPECT_EQ(figure->ends, 1);
  play.wait(0.1f);
  EXPECT_EQ(figure->ends, 2) << "at rest it tells its end again after each frame's time";

  figure->onEnd = [this] { figure->playSection("rest"); };
  play.wait(0.12f);
  EXPECT_EQ(figure->getSection(), "rest");
  figure->pauseAnimation();
  int ends = figure->ends;
  play.wait(1);
  EXPECT_EQ(figure->ends, ends);
  figure->onEnd = [this] { figure->removeFromParent(); };
  figure->resumeAnimation();
  play.wait(1);
  EXPECT_EQ(figure->ends, ends + 1);
  EXPECT_EQ(figure->getParent(), nullptr);
}

TEST_F(AnimationTest, ReadsEachFileOnceAndTellsWhatItCannotLoad) {
  std::string message;
  setMessageBoxHandler(
      [&](const std::string& text, const std::string& title) { message = title + ": " + text; });
  EXPECT_TRUE(make<SuperAnimNode>("figure.sam"));
  EXPECT_EQ(reads, 1);
  EXPECT_FALSE(make<SuperAnimNode>("ghost.sam"));
  EXPECT_EQ(message, "Error: Can't load the SuperAnim ghost.sam.");
  setMessageBoxHandler(nullptr);
  clearSuperAnimDefinitions();
  EXPECT_TRUE(make<SuperAnimNode>("figure.sam"));
  EXPECT_EQ(reads, 3);
  play.wait(0.1f);  // must not crash: `figure` shows an animation that was cleared above
}

TEST(SuperAnimFile, SurvivesDamage) {
  std::vector<std::string> samples = {writtenAnimation()};
  for (const auto& file : fs::directory_iterator(DATA_DIR "animations"))
    samples.push_back(readAll(file.path()));
  EXPECT_GE(samples.size(), 2u);
  std::minstd_rand random(1);
  for (const std::string& sample : samples) {
    parseSuperAnim(sample);
    for (size_t length = 0; length < sample.size(); ++length) parseSuperAnim(sample.substr(0, length));
    for (int round = 0; round < 3000; ++round) {
      std::string damaged = sample;
      for (int i = 0; i < 4; ++i) damaged[8 + random() % (damaged.size() - 8)] = static_cast<char>(random());
      auto animation = parseSuperAnim(damaged);
      for (int frame : animation ? animation->frames : std::vector<int>{}) {
        for (const auto& object : animation->pictures.at(frame)) (void)animation->images.at(object.image);
      }
    }
  }
}

// --- Particles ---

TEST(Particles, FiniteOnesEndAndRemoveThemselves) {
  Play play;
  ParticleSettings settings;
  settings.count = 40;
  settings.duration = 0.5f;
  settings.life = {0.3f, 0};
  Ptr<ParticleSystem> burst = ParticleSystem::create(settings);
  Ptr<ParticleSystem> rain = ParticleSystem::createRain();
  for (ParticleSystem* system : {burst.get(), rain.get()}) play.scene()->addChild(system);
  play.wait(0.4f);
  EXPECT_GT(burst->getParticleCount(), 30);
  EXPECT_LE(burst->getParticleCount(), 40);
  play.wait(0.5f);
  EXPECT_EQ(burst->getParent(), nullptr);
  play.wait(3);
  EXPECT_NE(rain->getParent(), nullptr);
  EXPECT_GT(rain->getParticleCount(), 10);
  rain->stopEmitting();
  play.wait(1);
  EXPECT_EQ(rain->getParent(), nullptr);
}

TEST(Particles, FreeOnesStayBehindGroupedOnesComeAlong) {
  for (auto type : {ParticlePosition::Free, ParticlePosition::Grouped}) {
    Play play;
    ParticleSettings settings;
    settings.count = 1;
    settings.rate = 1000;
    settings.life = {100, 0};
    settings.startSize = {30, 0};
    settings.endSize = {-1, 0};
    ParticleSystem* system = ParticleSystem::create(settings);
    system->setPositionType(type);
    system->setPosition(50, 50);
    play.scene()->addChild(system);
    play.wait(0.1f);
    system->setPosition(150, 50);
    auto target = RenderTarget::create(200, 100);
    target->begin();
    target->draw(system);
    bool stayed = target->readPixel({50, 50}).a > 0, came = target->readPixel({150, 50}).a > 0;
    target->end();
    EXPECT_EQ(stayed, type == ParticlePosition::Free);
    EXPECT_EQ(came, type == ParticlePosition::Grouped);
  }
}

// --- Tile maps ---

class TileMapTest : public testing::Test {
 protected:
  TileMapTest() { play.engine().setDrawEvery(1); }

  std::string write(const std::string& name, const std::string& data) {
    std::string path = Files::instance().getWritablePath() + name;
    Files::instance().write(path,
                            "<map orientation=\"isometric\" width=\"4\" height=\"3\" tilewidth=\"48\" "
                            "tileheight=\"24\"><layer name=\"Ground\">" +
                                data + "</layer></map>");
    return path;
  }
  static std::string packed(const std::vector<int>& tiles) {
    std::string bytes(200, '\0'), text;
    uLongf length = bytes.size();
    compress(reinterpret_cast<Bytef*>(bytes.data()), &length, reinterpret_cast<const Bytef*>(tiles.data()),
             tiles.size() * 4);
    const char* digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    for (size_t i = 0; i < length; i += 3) {
      unsigned bits = static_cast<uint8_t>(bytes[i]) << 16 | static_cast<uint8_t>(bytes[i + 1]) << 8 |
                      static_cast<uint8_t>(bytes[i + 2]);
      for (int shift = 18; shift >= 0; shift -= 6) text += digits[bits >> shift & 63];
    }
    return text;
  }
  Play play;
};

TEST_F(TileMapTest, KnowsItsTilesAndTheirPlaces) {
  std::vector<int> tiles = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  std::string csv = "<data encoding=\"csv\">1,2,3,4,\n5,6,7,8,\n9,10,11,12</data>";
  std::string zlib = "<data encoding=\"base64\" compression=\"zlib\">\n " + packed(tiles) + "\n</data>";
  for (const std::string& data : {csv, zlib}) {
    TileMap* map = TileMap::create(write("map.tmx", data));
    ASSERT_TRUE(map);
    EXPECT_EQ(map->getContentSize(), (Size{192, 72}));
    EXPECT_EQ(map->getLayer("Wall1"), nullptr);
    TileLayer* ground = map->getLayer("Ground");
    ASSERT_TRUE(ground);
    EXPECT_EQ(ground->getTileAt(1, 2), 10);
    EXPECT_EQ(ground->getPositionAt(0, 0), (Point{72, 48}));
    EXPECT_EQ(ground->getPositionAt(3, 2), (Point{96, -12}));
    EXPECT_EQ(ground->getPositionAt(7, 6), (Point{96, -108})) << "the same rule outside the map";
    for (int i = 0; i < 2; ++i) ground->removeTileAt(1, 2);
    ground->removeTileAt(-1, 99);
    EXPECT_EQ(ground->getTileAt(1, 2), 0);
    EXPECT_EQ(ground->getTileAt(4, 0), 0);
  }
}

TEST_F(TileMapTest, SurvivesDamage) {
  std::string sound =
      readAll(write("map.tmx", "<data encoding=\"base64\" compression=\"zlib\">eJwDAAAAAAE=</data>"));
  std::string path = Files::instance().getWritablePath() + "damaged.tmx";
  std::minstd_rand random(1);
  setLogListener([](LogPriority, const std::string&, const std::string&) {});
  for (int round = 0; round < 400; ++round) {
    std::string damaged = sound.substr(0, round % 3 ? sound.size() : random() % sound.size());
    for (int i = 0; i < 3 && !damaged.empty(); ++i)
      damaged[random() % damaged.size()] = "0987654321-<\"x"[random() % 14];
    std::ofstream(path, std::ios::binary) << damaged;
    if (TileMap* map = TileMap::create(path)) play.scene()->addChild(map);
    if (round % 50 != 0) continue;
    play.scene()->removeAllChildren();
    play.frame();
  }
  setLogListener(nullptr);
  EXPECT_EQ(TileMap::create("no/such/map.tmx"), nullptr);
}

TEST_F(TileMapTest, PaintsItsTilesTogether) {
  TileMap* map = TileMap::create("download/files/fluidImage/tilemaps/farm_field.tmx");
  ASSERT_TRUE(map) << "make the content first";
  TileLayer* ground = map->getLayer("Ground");
  play.scene()->addChild(map);
  play.frame();
  const int whole = Director::instance().getRenderer().getStats().quads;
  EXPECT_GT(whole, 1);
  EXPECT_LT(whole, 60) << "1936 tiles, a third of them in the window";
  map->setPosition(-1900, -950);
  play.frame();
  EXPECT_LT(Director::instance().getRenderer().getStats().quads, whole) << "only what can be seen";

  RenderTarget* target = RenderTarget::create(50, 30);
  auto shows = [&](int x, int y) {
    const Point corner = ground->getPositionAt(x, y);
    target->begin();
    target->draw(ground, {1, 0, 0, 1, -corner.x, -corner.y});
    target->end();
    return target->readPixel({24, 12}).a == 255;
  };
  EXPECT_TRUE(shows(10, 10));
  ground->removeTileAt(10, 10);
  EXPECT_FALSE(shows(10, 10));
  for (const auto& [x, y] : {std::pair(9, 10), {11, 10}, {0, 0}, {43, 43}, {20, 21}})
    EXPECT_TRUE(shows(x, y));
}

// --- The animations of the sample content ---

TEST(SampleContent, EveryRecordHasItsAnimation) {
  std::map<std::string, std::string> packs;
  for (const auto& pack : fs::directory_iterator(CONTENT_DIR "download/files/fluidImage/rpk"))
    packs.merge(readPack(pack.path()));
  sqlite3* database = nullptr;
  sqlite3_open_v2(CONTENT_DIR "download/files/dataDb/datadb", &database, SQLITE_OPEN_READONLY, nullptr);
  sqlite3_stmt* rows = nullptr;
  const char* sql =
      "SELECT imageName || (CASE WHEN no = 60000 THEN '_0' ELSE '' END), 'ready'"
      " || (CASE WHEN type < 5 THEN ' grow grow_complete' WHEN type BETWEEN 9 AND 11 THEN ' cook "
      "cook_complete' ELSE '' END)"
      " || (CASE WHEN totalGrowStep > 2 THEN ' grow_2' ELSE '' END) || (CASE WHEN bIsInstallMenu THEN ' "
      "build' ELSE '' END)"
      " || (CASE WHEN isTouchEvent THEN ' event' ELSE '' END) || (CASE WHEN touchRewardNo THEN ' "
      "event_enable' ELSE '' END)"
      " || (CASE WHEN directionCount = 4 THEN ' ready_rb ready_cover_rb' ELSE '' END) FROM fixedObjectT"
      " UNION SELECT imageName, CASE type WHEN 1 THEN 'ready cook nosell sell ready_rb cook_rb nosell_rb "
      "sell_rb'"
      " WHEN 2 THEN 'ready move move_takeout move_table move_angry table_eat table_eat_leg_rb ready_rb "
      "move_rb'"
      " || ' move_takeout_rb move_table_rb move_angry_rb table_eat_rb' ELSE 'ready start out back' END FROM "
      "characterT";
  ASSERT_EQ(sqlite3_prepare_v2(database, sql, -1, &rows, nullptr), SQLITE_OK) << sqlite3_errmsg(database);
  int count = 0;
  for (; sqlite3_step(rows) == SQLITE_ROW; ++count) {
    auto text = [&](int column) { return reinterpret_cast<const char*>(sqlite3_column_text(rows, column)); };
    std::string name = text(0);
    auto animation = parseSuperAnim(packs[name + ".sam"]);
    EXPECT_TRUE(animation) << name;
    if (!animation) continue;
    std::set<std::string> sections;
    for (const auto& section : animation->sections) sections.insert(section.name);
    std::istringstream needed(text(1));
    for (std::string section; needed >> section;)
      EXPECT_TRUE(sections.count(section)) << name << " lacks " << section;
  }
  EXPECT_GT(count, 150);
  sqlite3_finalize(rows);
  sqlite3_close(database);
}

}  // namespace
