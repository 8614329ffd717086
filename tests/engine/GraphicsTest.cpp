#include <SDL_image.h>
#include <gtest/gtest.h>
#include <malloc.h>
#include <pango/pangocairo.h>
#include <zlib.h>

#include <filesystem>
#include <map>
#include <random>

#include "engine/base/Log.h"
#include "engine/graphics/Label.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextPainter.h"
#include "engine/graphics/TextRules.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "engine/services/Files.h"
#include "support/Play.h"

using namespace std::string_literals;

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#endif

namespace {
constexpr const char* kFont = "client_fonts/NotoSans-Regular.ttf";

// --- Picture files of 8 x 4 red pixels ---

constexpr int kWidth = 8, kHeight = 4;

std::string encode(bool png) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, kWidth, kHeight, 32, SDL_PIXELFORMAT_RGBA32);
  SDL_FillRect(surface, nullptr, SDL_MapRGBA(surface->format, 255, 0, 0, 128));
  std::string bytes(65536, '\0');
  SDL_RWops* stream = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  if (png) {
    IMG_SavePNG_RW(surface, stream, 0);
  } else {
    IMG_SaveJPG_RW(surface, stream, 0, 90);
  }
  bytes.resize(static_cast<size_t>(SDL_RWtell(stream)));
  SDL_RWclose(stream);
  SDL_FreeSurface(surface);
  return bytes;
}

std::string little(std::initializer_list<uint32_t> numbers) {
  std::string bytes;
  for (uint32_t number : numbers) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
  }
  return bytes;
}

std::string pack(const std::string& pvr) {
  uLongf length = compressBound(pvr.size());
  std::string packed(length, '\0');
  compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(pvr.data()),
           pvr.size());
  auto size = static_cast<uint32_t>(pvr.size());
  std::string header("CCZ!\0\0\0\1\0\0\0\0", 12);
  for (int shift = 24; shift >= 0; shift -= 8) header += static_cast<char>(size >> shift);
  return header + packed.substr(0, length);
}

std::string pixels(const std::string& pixel) {
  std::string all;
  for (int i = 0; i < kWidth * kHeight; ++i) all += pixel;
  return all;
}

std::string pvr3(const char* kind, bool premultiplied, const std::string& pixel) {
  std::string meta = "some notes.";
  return pack(little({0x03525650, premultiplied ? 2u : 0u}) + std::string(kind, 8) +
              little({0, 0, kHeight, kWidth, 1, 1, 1, 1, static_cast<uint32_t>(meta.size())}) + meta +
              pixels(pixel));
}

std::string pvr2(uint32_t kind, const std::string& pixel) {
  return pack(little({52, kHeight, kWidth, 0, kind, 0, 32, 0, 0, 0, 0, 0x21525650, 1}) + pixels(pixel));
}

struct PictureCase {
  const char* name;
  std::string bytes;
  ColorA color;
};

std::vector<PictureCase> pictureCases() {
  const char* eight = "rgba\x08\x08\x08\x08";
  const char* four = "rgba\x04\x04\x04\x04";
  ColorA halfRed(128, 0, 0, 128);
  return {{"png", encode(true), halfRed},
          {"jpeg", encode(false), {254, 0, 0, 255}},
          {"pvr 3, 8 bits", pvr3(eight, false, "\xff\x00\x00\x80"s), halfRed},
          {"pvr 3, premultiplied", pvr3(eight, true, "\x80\x00\x00\x80"s), halfRed},
          {"pvr 3, 4 bits", pvr3(four, false, "\x08\xf0"s), {136, 0, 0, 136}},
          {"pvr 2, 8 bits", pvr2(0x12, "\xff\x00\x00\x80"s), halfRed},
          {"pvr 2, 4 bits", pvr2(0x10, "\x08\xf0"s), {136, 0, 0, 136}}};
}

size_t allocatedBytes() {
#ifdef __SANITIZE_ADDRESS__
  return __sanitizer_get_current_allocated_bytes();
#else
  const auto info = mallinfo2();
  return info.uordblks + info.hblkhd;
#endif
}

struct LogCounter {
  int lines = 0;
  LogCounter() {
    setLogListener([this](LogPriority, const std::string&, const std::string&) { ++lines; });
  }
  ~LogCounter() { setLogListener(nullptr); }
};

class Graphics : public testing::Test {
 protected:
  Graphics() { play.engine().setDrawEvery(1); }

  std::string write(const std::string& name, const std::string& bytes) {
    std::string path = Files::instance().getWritablePath() + name;
    EXPECT_TRUE(Files::instance().write(path, bytes));
    return path;
  }
  Texture* plain(int side) {
    std::vector<uint8_t> white(static_cast<size_t>(side) * static_cast<size_t>(side) * 4, 255);
    return Texture::create(*Image::createFromPixels(side, side, std::move(white)));
  }

  Play play;
};

TEST_F(Graphics, ReadsEveryKindOfPicture) {
  for (const PictureCase& item : pictureCases()) {
    SCOPED_TRACE(item.name);
    Image* image = Image::create(item.bytes);
    ASSERT_TRUE(image);
    EXPECT_EQ(image->width, kWidth);
    EXPECT_EQ(image->height, kHeight);
    size_t last = image->pixels.size() - 4;
    for (size_t i = 0; i < 4; ++i) {
      const uint8_t wanted[] = {item.color.r, item.color.g, item.color.b, item.color.a};
      EXPECT_NEAR(image->pixels[last + i], wanted[i], 1);
    }
  }
}

TEST_F(Graphics, PhotosStandUprightHoweverTheCameraWasHeld) {
  constexpr int kHalf = 16;
  const std::map<char, ColorA> colors = {
      {'r', {255, 0, 0, 255}}, {'g', {0, 255, 0, 255}}, {'b', {0, 0, 255, 255}}, {'w', {255, 255, 255, 255}}};
  std::vector<uint8_t> stored;  // four quarters of different colours
  for (int i = 0; i < 8 * kHalf * kHalf; ++i) {
    const ColorA& color = colors.at("rgbw"[i % (4 * kHalf) / (2 * kHalf) + i / (4 * kHalf * kHalf) * 2]);
    stored.insert(stored.end(), {color.r, color.g, color.b, 255});
  }
  const std::string photo = Image::createFromPixels(4 * kHalf, 2 * kHalf, stored)->toJpeg();
  // For each orientation that a photo's Exif data can name, from 1 to 8: the colours of the upright picture's
  // quarters, row by row.
  const char* seen[] = {"rgbw", "grwb", "wbgr", "bwrg", "rbgw", "brwg", "wgbr", "gwrb"};
  for (int turn = 1; turn <= 8; ++turn) {
    for (const bool big : {true, false}) {
      const char sign = static_cast<char>(turn);
      const std::string notes = big ? "MM\0*\0\0\0\x08\0\1\x01\x12\0\3\0\0\0\1\0"s + sign + "\0\0"s
                                    : "II*\0\x08\0\0\0\1\0\x12\x01\3\0\1\0\0\0"s + sign + "\0\0\0"s;
      const std::string exif = "\xff\xe1\0"s + static_cast<char>(notes.size() + 8) + "Exif\0\0"s + notes;
      const Image* image = Image::create(photo.substr(0, 2) + exif + photo.substr(2));
      ASSERT_TRUE(image);
      ASSERT_EQ(image->width, turn > 4 ? 2 * kHalf : 4 * kHalf) << turn;
      for (int quarter = 0; quarter < 4; ++quarter) {
        const int x = image->width * (quarter % 2 * 2 + 1) / 4, y = image->height * (quarter / 2 * 2 + 1) / 4;
        const uint8_t* pixel = &image->pixels[static_cast<size_t>(y * image->width + x) * 4];
        const ColorA& color = colors.at(seen[turn - 1][quarter]);
        EXPECT_NEAR(pixel[0], color.r, 9) << turn << " " << quarter;
        EXPECT_NEAR(pixel[1], color.g, 9) << turn << " " << quarter;
      }
    }
  }
  EXPECT_FALSE(Image::create(photo, 4 * kHalf - 1));
}

TEST_F(Graphics, NoPhotoHidesItsSize) {
  const auto white = [](int side) {
    return Pixels{side, side, 1, std::vector<uint8_t>(static_cast<size_t>(side) * side * 4, 255)}.toJpeg();
  };
  // The mark ff d0 has no length. Whoever takes the next two bytes, ff e0, for one finds the small photo.
  std::string photo = white(64).insert(2, "\xff\xd0");
  photo.resize(4 + 0xffe0);
  EXPECT_FALSE(Image::create(photo + white(1).substr(2), 8));
}

TEST_F(Graphics, DamagedPicturesAreRefusedWithOneLine) {
  std::mt19937 random(5);
  for (const PictureCase& item : pictureCases()) {
    SCOPED_TRACE(item.name);
    for (size_t length = 0; length + 2 < item.bytes.size(); length += 1 + item.bytes.size() / 40) {
      LogCounter log;
      EXPECT_FALSE(Image::create(item.bytes.substr(0, length))) << length;
      EXPECT_EQ(log.lines, 1);
    }
    for (int round = 0; round < 300; ++round) {
      std::string scrambled = item.bytes;
      for (int i = 0; i < 1 + round % 8; ++i)
        scrambled[random() % scrambled.size()] = static_cast<char>(random());
      Image* image = Image::create(scrambled);
      if (!image) continue;
      EXPECT_EQ(image->pixels.size(),
                static_cast<size_t>(image->width) * static_cast<size_t>(image->height) * 4);
    }
  }
}

std::string sheetList() {
  return R"(<plist version="1.0"><dict><key>scale</key><real>2</real><key>frames</key><dict>)"
         R"(<key>both</key><dict><key>rect</key><string>0 0 8 4</string></dict>)"
         R"(<key>trimmed</key><dict><key>rect</key><string>2 0 4 4</string>)"
         R"(<key>size</key><string>20 10</string><key>offset</key><string>2 4</string></dict>)"
         R"(</dict></dict></plist>)";
}

std::string numberFont() {
  return "info face=\"numbers\" size=4\ncommon lineHeight=4 base=4 scaleW=8 scaleH=4 pages=1\n"
         "page id=0 file=\"digits.png\"\nchars count=2\n"
         "char id=49 x=0 y=0 width=4 height=4 xoffset=0 yoffset=0 xadvance=5 page=0 chnl=15\n"
         "char id=50 x=4 y=0 width=4 height=4 xoffset=0 yoffset=0 xadvance=7 page=0 chnl=15\n";
}

TEST_F(Graphics, SheetsCountTheirUsersAndShareNames) {
  std::string list = sheetList();
  write("one.png", encode(true));  // the sheet one.plist takes this picture, because there is no one.pvr.ccz
  std::string one = write("one.plist", list), two = write("two.plist", list);
  write("two.pvr.ccz", pictureCases()[2].bytes);

  auto& sheets = SpriteFrameCache::instance();
  EXPECT_FALSE(sheets.add("nowhere.plist"));
  ASSERT_TRUE(sheets.add(one));
  ASSERT_TRUE(sheets.add(one));
  ASSERT_TRUE(sheets.add(two));
  Ptr<Sprite> sprite = Sprite::createWithFrame("trimmed");
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->getContentSize(), Size(10, 5));
  EXPECT_EQ(sprite->getFrame()->getBox(), Rect(1, 1, 2, 2));

  sheets.remove(two);
  sheets.remove(two);
  EXPECT_TRUE(sheets.has("both"));
  sheets.remove(one);
  EXPECT_TRUE(sheets.has("both"));
  sheets.remove(one);
  EXPECT_FALSE(sheets.has("both"));
  EXPECT_FALSE(Sprite::createWithFrame("both"));
  releaseKept();
  sheets.removeUnused();
  TextureCache::instance().clear();
  EXPECT_TRUE(sprite->getTexture()->getDevice()) << "a sprite keeps its picture";

  ASSERT_TRUE(sheets.add(one));
  releaseKept();
  sheets.removeUnused();
  EXPECT_FALSE(sheets.has("both"));
  ASSERT_TRUE(sheets.add(one));
  EXPECT_TRUE(sheets.has("both"));
}

TEST_F(Graphics, PicturesAreOpenedAhead) {
  const std::string good = write("one.png", encode(true)), broken = write("broken.png", "no picture");
  for (const std::string& path : {good, broken, std::string("nowhere.png")})
    TextureCache::instance().prepare(path);
  const Ptr<Texture> prepared = TextureCache::instance().add(good);
  ASSERT_TRUE(prepared);
  EXPECT_EQ(prepared->getPixelWidth(), Ptr<Image>(Image::createFromFile(good))->width);
  EXPECT_FALSE(TextureCache::instance().add(broken));
  EXPECT_FALSE(TextureCache::instance().add("nowhere.png"));
}

TEST_F(Graphics, UnusedPicturesAreDroppedAndReadAgain) {
  constexpr int kSide = 2048, kSheets = 7;
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, kSide, kSide, 24, SDL_PIXELFORMAT_RGB24);
  const std::string picture = Files::instance().getWritablePath() + "large.png";
  IMG_SavePNG(surface, picture.c_str());
  SDL_FreeSurface(surface);
  std::string bytes;
  ASSERT_TRUE(Files::instance().read(picture, bytes));

  auto& sheets = SpriteFrameCache::instance();
  std::vector<WeakPtr<Texture>> textures;
  Sprite* shown = nullptr;
  for (int i = 0; i < kSheets; ++i) {
    const std::string number = std::to_string(i);
    write(number + ".png", bytes);
    std::string list = sheetList();
    list.replace(list.find("both"), 4, "frame" + number);
    ASSERT_TRUE(sheets.add(write(number + ".plist", list)));
    textures.push_back(sheets.get("frame" + number)->getTexture());
    if (i == 0) play.scene()->addChild(shown = Sprite::createWithFrame("frame0"));
    play.frame();
  }
  EXPECT_TRUE(textures[0]) << "is shown";
  EXPECT_FALSE(textures[1]);
  size_t idle = 0;
  for (int i = 1; i < kSheets; ++i) idle += textures[i] ? textures[i]->getByteCount() : 0;
  EXPECT_EQ(idle, SpriteFrameCache::kMaxIdle);
  ASSERT_TRUE(sheets.has("frame1"));
  EXPECT_TRUE(Sprite::createWithFrame("frame1")->getTexture()->getDevice());
}

TEST_F(Graphics, DamagedSheetsAndNumberFontsDoNoHarm) {
  const std::string list = sheetList(), font = numberFont();
  write("bad.png", encode(true));
  write("digits.png", encode(true));
  for (size_t length = 0; length < list.size(); length += 9) {
    LogCounter log;
    EXPECT_FALSE(SpriteFrameCache::instance().add(write("bad.plist", list.substr(0, length)))) << length;
    EXPECT_EQ(log.lines, 1);
  }
  for (size_t length = 0; length + 30 < font.size(); length += 7) {
    EXPECT_FALSE(BitmapLabel::create(write("cut.fnt", font.substr(0, length)), "1")) << length;
  }
  std::mt19937 random(7);
  auto scramble = [&](std::string text) {
    for (int i = 0; i < 6; ++i) text[random() % text.size()] = "0123456789 -.e<>=\"n"[random() % 19];
    return text;
  };
  for (int round = 0; round < 150; ++round) {
    std::string number = std::to_string(round);
    std::string path = write("bad.plist", scramble(list));
    SpriteFrameCache::instance().add(path);
    if (Sprite* sprite = Sprite::createWithFrame("trimmed")) play.scene()->addChild(sprite);
    if (BitmapLabel* label = BitmapLabel::create(write(number + ".fnt", scramble(font)), "12")) {
      play.scene()->addChild(label);
    }
    play.frame();
    play.scene()->removeAllChildren();
    SpriteFrameCache::instance().clear();
  }
}

TEST(Texts, JapaneseAndKoreanLinesEndBetweenWords) {
  const struct {
    const char* text;
    int signs;  // characters that fit into a line
    std::vector<std::string> lines;
  } cases[] = {
      {"お花がきれいにしてくれるの。", 8, {"お花が", "きれいにして", "くれるの。"}},
      {"野菜をほしがってるよ。", 9, {"野菜を", "ほしがってるよ。"}},
      {"友達とおしゃべりしよう。", 20, {"友達とおしゃべりしよう。"}},
      // A single word that is longer than a line may break anywhere.
      {"ダウンロードできませんでした。", 8, {"ダウンロードでき", "ませんでした。"}},
      {"새로 오신 이웃님, 안녕하세요!", 6, {"새로 오신 ", "이웃님, ", "안녕하세요!"}},
  };
  PangoContext* context = pango_font_map_create_context(pango_cairo_font_map_get_default());
  for (const auto& c : cases) {
    PangoLayout* layout = pango_layout_new(context);
    PangoFontDescription* font = pango_font_description_new();
    pango_font_description_set_family(font, withFallbacks("Noto Sans", scriptOf(c.text)).c_str());
    pango_font_description_set_absolute_size(font, 20 * PANGO_SCALE);
    pango_layout_set_font_description(layout, font);
    pango_font_description_free(font);
    pango_layout_set_width(layout, (20 * c.signs + 1) * PANGO_SCALE);
    pango_layout_set_text(layout, c.text, -1);
    setLineBreaks(layout);
    std::vector<std::string> lines;
    for (int i = 0; i < pango_layout_get_line_count(layout); ++i) {
      const PangoLayoutLine* line = pango_layout_get_line_readonly(layout, i);
      lines.push_back(std::string(c.text + line->start_index, static_cast<size_t>(line->length)));
    }
    EXPECT_EQ(lines, c.lines);
    g_object_unref(layout);
  }
  g_object_unref(context);
}

TEST_F(Graphics, WordsThatAreTooLongBreakAnywhere) {
  std::string latin = "\uac00", joined = "\U0001f468\u05be\u1b35\u05be\u200d\u200d\u3042";
  constexpr float kSize = 15, kWidth = 350;
  for (int i = 0; i < 40; ++i) {
    latin = "W" + latin;
    joined = "\U0001f468\u0300\u0600" + joined;
    EXPECT_LE(Label::measure(latin, kFont, kSize, kWidth).width, kWidth) << latin;
    // In newer versions of Pango, the last joined sign of a line may reach beyond the line's width.
    EXPECT_LE(Label::measure(joined, kFont, kSize, kWidth).width, kWidth + kSize) << joined;
  }
}

TEST_F(Graphics, MarksStayNearTheirLine) {
  constexpr float kSize = 20;
  const auto paint = [](const std::string& text) {
    TextStyle style;
    style.font = kFont;
    style.fontSize = kSize;
    return paintText(text, style, Label::measure(text, kFont, kSize), 1)->box;
  };
  std::string pile = "a";
  for (int i = 0; i < 50; ++i) pile += "\u0301\u0308\u200c";
  EXPECT_LT(paint(pile).size.height, 3 * kSize);
  EXPECT_LT(paint("ក្ស្ម៉ី").origin.y, -kSize / 4);  // the marks of a real word are not cut off
}

TEST_F(Graphics, ATextureTakesOneDrawCallAndHiddenSpritesNone) {
  Ptr<Texture> one = plain(16), other = plain(16);
  for (int i = 0; i < 40; ++i) {
    Node* parent = Node::create();
    Sprite* sprite = Sprite::createWithTexture(i < 20 ? one : other);
    sprite->setRotation(static_cast<float>(i * 10));
    sprite->setPosition(i % 2 ? 100 : -100, 100);
    parent->addChild(sprite);
    play.scene()->addChild(parent);
  }
  play.frame();
  EXPECT_EQ(Renderer::current()->getStats().quads, 20);
  EXPECT_EQ(Renderer::current()->getStats().calls, 2);
}

TEST_F(Graphics, FewTexturesStayWhereTheyAre) {
  const Ptr<Texture> textures[] = {plain(16), plain(16)};
  for (int i = 0; i < 40; ++i) play.scene()->addChild(Sprite::createWithTexture(textures[i % 2]));
  play.wait(1);
  EXPECT_EQ(Renderer::current()->getStats().calls, 40) << "moving them would stop the game for a moment";
}

TEST_F(Graphics, TexturesDrawnInTurnsShareAPage) {
  const auto filled = [](int side, const ColorA& color) {
    std::vector<uint8_t> pixels;
    for (int i = 0; i < side * side; ++i) pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
    return Texture::create(*Image::createFromPixels(side, side, std::move(pixels)));
  };
  constexpr int kSide = 40, kRounds = 60;
  const ColorA colors[] = {{200, 0, 0, 255}, {0, 200, 0, 255}, {0, 0, 200, 255}};
  std::vector<Ptr<Texture>> textures;
  for (const ColorA& color : colors) textures.push_back(filled(kSide, color));
  Node* room = Node::create();
  play.scene()->addChild(room);
  for (int i = 0; i < kRounds * 4; ++i) {
    Node* thing = i % 4 < 3 ? static_cast<Node*>(Sprite::createWithTexture(textures[i % 4]))
                            : ColorLayer::create({90, 90, 90}, kSide, kSide);
    thing->setAnchorPoint(0, 0);
    thing->setScale(3);  // so that wrong colours at the edges would show
    thing->setPosition(static_cast<float>(i % 4) * 130, 0);
    room->addChild(thing);
  }
  textures.clear();
  const auto colorsSeen = [&] {
    RenderTarget* target = RenderTarget::create(520, 120);
    target->begin();
    target->draw(room);
    target->end();
    std::string seen;
    for (int i = 0; i < 4; ++i) {
      for (float x : {0.f, 60.f, 119.f}) {
        const ColorA pixel = target->readPixel({static_cast<float>(i) * 130 + x, x});
        seen += std::to_string(pixel.r) + "," + std::to_string(pixel.g) + "," + std::to_string(pixel.b) +
                "," + std::to_string(pixel.a) + " ";
      }
    }
    return seen;
  };
  const std::string before = colorsSeen();
  play.frame();
  EXPECT_EQ(Renderer::current()->getStats().calls, 1);
  EXPECT_EQ(colorsSeen(), before);
  EXPECT_TRUE(hitsPixel(room->getChildren()[1], {131, 1}));

  const auto children = room->getChildren();
  const Ptr<Texture> fresh = filled(kSide, {200, 200, 0, 255});
  for (size_t i = 0; i < children.size(); i += 4)
    static_cast<Sprite*>(children[i].get())->setFrame(SpriteFrame::create(fresh));
  play.wait(1);
  EXPECT_EQ(Renderer::current()->getStats().calls, 1);
  EXPECT_EQ(colorsSeen().substr(0, 14), "200,200,0,255 ");
}

TEST_F(Graphics, AllSheetsOfTheWorldShareAPage) {
  play.scene()->setScale(0.1f);
  for (int round = 0; round < 8; ++round) {
    for (const char* room : {"fixedObject", "character"}) {
      const std::string sheets = std::string(CONTENT_DIR "download/files/fluidImage/aniImage/") + room;
      for (const auto& file : std::filesystem::directory_iterator(sheets)) {
        if (file.path().extension() == ".ccz") play.scene()->addChild(Sprite::create(file.path()));
      }
    }
  }
  play.wait(1);
  EXPECT_EQ(Renderer::current()->getStats().calls, 1);
}

TEST_F(Graphics, TexturesNoLongerShownLeaveTheSharedPage) {
  constexpr int kSide = 1500, kThings = 6, kSpritesOfEach = 20;
  const size_t pictures = size_t{4} * kSide * kSide * kThings;
  size_t page = 0;
  std::vector<Ptr<Texture>> all;
  for (int round = 0; round < 4; ++round) {
    play.scene()->removeAllChildren();
    for (int i = 0; i < kThings; ++i) all.push_back(plain(kSide));
    for (int i = 0; i < kThings * kSpritesOfEach; ++i) {
      Node* thing = Sprite::createWithTexture(all[all.size() - 1 - i % kThings]);
      thing->setScale(0.01f);
      play.scene()->addChild(thing);
    }
    play.wait(1);
    EXPECT_EQ(Renderer::current()->getStats().calls, 1) << round;
    const size_t bytes = Renderer::current()->getTextureBytes();
    if (round == 0) page = bytes;
    EXPECT_LE(bytes, page + pictures * round) << round;
  }
  // A texture that was moved off the shared page still has its pixels.
  play.scene()->removeAllChildren();
  play.scene()->addChild(Sprite::createWithTexture(all.front()));
  play.frame();
  EXPECT_EQ(Renderer::current()->readPixel({1, 1}).r, 255);
}

TEST_F(Graphics, RenderTargetsFreeTheirMemory) {
  const auto draw = [&](int width) {
    RenderTarget* target = RenderTarget::create(width, 500);
    target->begin();
    target->end();
    target->readPixel({1, 1});
    play.frame();
  };
  draw(500);
  const size_t before = allocatedBytes();
  for (int width = 501; width < 531; ++width) draw(width);
  play.frame();
  EXPECT_LT(allocatedBytes(), before + (20 << 20));
}

TEST_F(Graphics, DrawsIntoATargetAndCutsAtTheClip) {
  RenderTarget* target = RenderTarget::create(40, 30);
  Renderer& renderer = *Renderer::current();
  target->begin();
  renderer.pushClip({10, 0, 20, 30}, {});
  renderer.pushClip({0, 10, 100, 100}, {});
  Transform turned{0.7f, 0.7f, -0.7f, 0.7f, 20, -10};
  renderer.rect({0, 0, 40, 40}, turned, {0, 200, 0, 255});
  renderer.popClip();
  renderer.popClip();
  renderer.dot({5, 5}, 4, {}, {0, 0, 255, 255});
  EXPECT_EQ(target->readPixel({5.7f, 5.2f}), ColorA(0, 0, 255, 255));
  target->end();
  struct {
    Point at;
    ColorA color;
  } cases[] = {{{11, 11}, {0, 200, 0, 255}},
               {{28, 11}, {0, 200, 0, 255}},
               {{9, 11}, {0, 0, 0, 0}},
               {{30, 11}, {0, 0, 0, 0}},
               {{20, 9}, {0, 0, 0, 0}}};
  for (const auto& item : cases)
    EXPECT_EQ(target->readPixel(item.at), item.color) << item.at.x << " " << item.at.y;
}

TEST_F(Graphics, MixesColoursByTheirOpacity) {
  RenderTarget* target = RenderTarget::create(30, 10);
  Renderer& renderer = *Renderer::current();
  Ptr<Texture> white = plain(10);
  target->begin({200, 0, 0, 255});
  renderer.rect({0, 0, 10, 10}, {}, {0, 0, 200, 128});
  renderer.picture(white, {0, 0, 10, 10}, {10, 0, 10, 10}, {}, {0, 0, 200, 128});
  renderer.picture(white, {0, 0, 10, 10}, {20, 0, 10, 10}, {}, {0, 0, 200, 128}, Blend::Additive);
  target->end();
  const ColorA wanted[] = {{100, 0, 100, 255}, {100, 0, 100, 255}, {200, 0, 100, 255}};
  for (int i = 0; i < 3; ++i) {
    ColorA pixel = target->readPixel({static_cast<float>(5 + i * 10), 5});
    EXPECT_NEAR(pixel.r, wanted[i].r, 2) << i;
    EXPECT_NEAR(pixel.b, wanted[i].b, 2) << i;
    EXPECT_EQ(pixel.a, 255) << i;
  }
}

class Snapshooter : public Node {
 public:
  void draw(Renderer& renderer, const Transform& world) override {
    renderer.rect({0, 0, 50, 50}, world, {255, 0, 0, 255});
    RenderTarget* target = RenderTarget::create(20, 20);
    target->begin({0, 0, 255, 255});
    target->end();
    inner = target->readPixel({10, 10});
    renderer.rect({50, 0, 50, 50}, world, {0, 255, 0, 255});
    outer = renderer.readPixel({25, 25});
    behind = renderer.readPixel({75, 25});
  }
  ColorA inner, outer, behind;
};

TEST_F(Graphics, ATargetLeavesTheRunningFrameAlone) {
  Ptr<Snapshooter> node = make<Snapshooter>();
  play.scene()->addChild(node);
  play.frame();
  EXPECT_EQ(node->inner, ColorA(0, 0, 255, 255));
  EXPECT_EQ(node->outer, ColorA(255, 0, 0, 255));
  EXPECT_EQ(node->behind, ColorA(0, 255, 0, 255));
}

TEST_F(Graphics, ASnapshotStandsInItsPlace) {
  const Size window = Director::instance().getWinSize();
  RenderTarget* target =
      RenderTarget::create(static_cast<int>(window.width), static_cast<int>(window.height));
  target->setAnchorPoint(0.5f, 0.5f);
  target->setPosition(window.width / 2, window.height / 2);
  target->getSprite()->setAnchorPoint(0.5f, 0.5f);
  play.scene()->addChild(target);
  const Point corner = target->getSprite()->convertToWorldSpace({});
  EXPECT_NEAR(corner.x, 0, 1);
  EXPECT_NEAR(corner.y, 0, 1);
}

TEST_F(Graphics, ANodeThatClipsNeedsNothingElse) {
  struct Box : Node {
    bool clipsChildren() const override { return true; }
  };
  const Ptr<Box> box = new Box;
  box->setContentSize({10, 10});
  Sprite* sprite = Sprite::createWithTexture(plain(30));
  sprite->setAnchorPoint(0, 0);
  box->addChild(sprite);
  RenderTarget* target = RenderTarget::create(40, 40);
  target->begin();
  target->draw(box);
  target->end();
  EXPECT_EQ(target->readPixel({9, 9}).a, 255);
  EXPECT_EQ(target->readPixel({11, 9}).a, 0);
}

TEST_F(Graphics, TouchesHitDrawnPixelsOnly) {
  std::vector<uint8_t> half(8 * 8 * 4, 0);
  for (size_t i = 0; i < half.size(); ++i) half[i] = i / 4 % 8 < 4 ? 255 : 0;  // only the left half is opaque
  Ptr<Texture> texture = Texture::create(*Image::createFromPixels(8, 8, std::move(half)));
  Node* parent = Node::create();
  parent->setScale(2);
  Sprite* sprite = Sprite::createWithTexture(texture);
  sprite->setPosition(50, 50);
  parent->addChild(sprite);
  play.scene()->addChild(parent);
  EXPECT_TRUE(hitsPixel(sprite, {95, 100}));
  EXPECT_FALSE(hitsPixel(sprite, {105, 100}));
  EXPECT_FALSE(hitsPixel(sprite, {85, 100}));
  sprite->setFlippedX(true);
  EXPECT_FALSE(hitsPixel(sprite, {95, 100}));
  sprite->setRotation(180);
  EXPECT_TRUE(hitsPixel(sprite, {95, 100}));
}

TEST_F(Graphics, LabelsKnowTheirSizeAtOnce) {
  EXPECT_FALSE(Label::create("text", "client_fonts/none.ttf", 20));
  Label* label = Label::create("Some text", kFont, 20);
  ASSERT_TRUE(label);
  Size size = label->getContentSize();
  EXPECT_GT(size.width, 60);
  label->setFontSize(10);
  EXPECT_NEAR(label->getContentSize().width, size.width / 2, 0.01);
  label->setString("Some text\nand another line");
  EXPECT_NEAR(label->getContentSize().height, size.height, 0.01);
  label->setString("");
  EXPECT_EQ(label->getContentSize(), Size());

  std::string story = "A long text that does not fit into one line of this width";
  label = Label::create(story, kFont, 20, {150, 0});
  EXPECT_EQ(label->getContentSize().width, 150);
  EXPECT_GE(label->getContentSize().height, 3 * size.height - 1);
  label->setBox({150, 40});
  EXPECT_EQ(label->getContentSize(), Size(150, 40));
  EXPECT_GT(Label::measure("broken \xff\xe3 sign", kFont, 20).width, 0);

  // All texts share one layout object, so a long text must not affect the next one.
  std::string words;
  while (words.size() < 16'000) words += "\uac00\uac00 ";
  for (size_t length = 1; length < 3000; length += 1 + length / 8) {
    Label::measure(words, kFont, 20, 300);
    EXPECT_GT(Label::measure(std::string(length, 'a'), kFont, 20).width, 0);
  }
}

// Returns which share of a label's pixels is in the left half of its box.
double leftShare(Label* label) {
  constexpr int kSide = 200;
  RenderTarget* target = RenderTarget::create(kSide, 40);
  label->setAnchorPoint(0, 0);
  target->begin();
  target->draw(label);
  target->end();
  int left = 0, all = 0;
  Texture* texture = target->getSprite()->getTexture();
  for (int y = 0; y < texture->getPixelHeight(); ++y) {
    for (int x = 0; x < texture->getPixelWidth(); ++x) {
      if (!texture->isSolid(x, y)) continue;
      ++all;
      if (x < texture->getPixelWidth() / 2) ++left;
    }
  }
  return all ? static_cast<double>(left) / all : -1;
}

TEST_F(Graphics, LabelsInAllScriptsStandWhereTheyAreAligned) {
  for (const char* text : {"Kitchen", "요리", "料理する", "Кухня", "مطبخ", "\u2068مطبخ\u2069: 5", "🍕"}) {
    SCOPED_TRACE(text);
    Size box(200, 40);
    const bool fromRight = std::string(text) == "مطبخ";  // in Arabic, HAlign::Left is at the right
    EXPECT_EQ(leftShare(Label::create(text, kFont, 20, box, HAlign::Left)), fromRight ? 0 : 1);
    EXPECT_NEAR(leftShare(Label::create(text, kFont, 20, box, HAlign::Center)), 0.5, 0.2);
    EXPECT_EQ(leftShare(Label::create(text, kFont, 20, box, HAlign::Right)), fromRight ? 1 : 0);
  }
}

TEST_F(Graphics, NumberFontsLeaveOutWhatTheyLack) {
  std::string font = numberFont();
  write("digits.png", encode(true));
  std::string path = write("digits.fnt", font);
  Ptr<BitmapLabel> label = BitmapLabel::create(path, "12?");
  ASSERT_TRUE(label);
  EXPECT_EQ(label->getContentSize(), Size(12, 4));
  label->setString("1가1");
  EXPECT_EQ(label->getContentSize(), Size(10, 4));
  label->setPosition(100, 100);
  play.scene()->addChild(label);
  play.frame();
  EXPECT_EQ(Renderer::current()->getStats().quads, 2);

  EXPECT_FALSE(BitmapLabel::create("none.fnt", "1"));
}
}  // namespace
