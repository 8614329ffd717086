// The number fonts: digits, signs, and small pictures in place of some letters.
#include <cmath>
#include <map>
#include <sstream>

#include "Classes/core/Languages.h"
#include "Drawing.h"
#include "Parallel.h"
#include "PictureSteps.h"
#include "Recipe.h"
#include "Sheet.h"
#include "engine/base/Utf8.h"

namespace fs = std::filesystem;

namespace {

struct NumberFont {
  const char* name;
  double height;  // the height of a digit with its outline
  const char* fill;
  double outline;
};

constexpr NumberFont kFonts[] = {
    {"numw_14x18", 18, "white", 1.8},  {"numw_16x20", 20, "white", 2},  {"numw_22x30", 30, "white", 2.6},
    {"numwb_14x18", 18, "white", 2.6}, {"numb_10x14", 14, "ink", 0},    {"numb_13x20", 20, "ink", 0},
    {"numb_object", 16, "ink", 0},     {"numy_18x26", 26, "gold", 2.4},
};

struct IconGlyph {
  char letter;
  const char* recipe;
};

constexpr IconGlyph kIcons[] = {
    {'A', "emoji ⏱️"},
    {'B', "emoji 🪙"},
    {'C', "emoji 🎟️"},
    {'E', "emoji 💵"},
    {'F', "star gold line=1.8 inset=-1.2"},
    {'G', "cloud #cba274 belly=#8f6a44 line=1.5 inset=8%"},
    {'H', "emoji 🍃"},
    {'I', "emoji 💛"},
    // Signs for what the staff improves: stoves, buffets, helpers, how fast guests order and eat
    {'J', "emoji 🍳"},
    {'K', "emoji 🍽️"},
    {'M', "emoji 🧑🏻‍🍳"},
    {'O', "emoji 🛎️"},
    {'P', "emoji 🍴"},
};

constexpr const char* kRim = " outline=1.2 rim=ink";  // of the emojis; stars and clouds have their own

constexpr char kSigns[] = "0123456789,-/%.+$";
constexpr char32_t kGaps[] = {U'^', U'\u00A0'};
constexpr double kMargin = 6;          // empty points round a glyph, which are cut off after it is drawn
constexpr double kSquareShare = 0.82;  // size of Chinese, Japanese and Korean signs, compared with digits
constexpr double kDigitShare = 0.714;  // height of a digit in a font of size 1

struct Glyph {
  char32_t sign;
  double advance;  // from the start of this glyph to the next one, in points
};

// Maps characters to the texts that the fonts draw for them: "×" for "*", the word for "level" for a
// levelSign(), and for all others the character itself.
std::map<char32_t, std::string> textsOfSigns() {
  std::map<char32_t, std::string> texts{{U'*', "×"}};
  const auto add = [&](const std::string& signs) {
    for (std::string rest = signs; !rest.empty();) {
      const std::string sign = Utf8::popBack(rest);
      Utf8::forEach(sign, [&](char32_t number) { texts[number] = sign; });
    }
  };
  add(kSigns);
  for (int number = 1; number <= kLanguageCount; ++number) {
    for (const char* unit : languageOf(number).timeUnits) add(unit);
    texts[levelSign(number)] = languageOf(number).level;
  }
  return texts;
}

Picture drawGlyph(const NumberFont& font, TextLook look, const std::string& text, double& advance) {
  Utf8::forEach(text.substr(0, 3), [&](char32_t sign) { look.size *= sign >= 0x3000 ? kSquareShare : 1; });
  advance = textSize(text, look).width + font.outline * 0.7;
  Picture picture(Size{advance + 2 * kMargin, font.height + 2 * kMargin});
  drawTextAt(picture.pen(), text, kMargin + font.outline * 0.35, kMargin + font.height - font.outline, look);
  return picture;
}

Picture drawIcon(const NumberFont& font, const char* recipe, double& advance, std::string& problem) {
  double side = font.height * 1.16;
  advance = side;
  Picture icon = paintRecipe(recipe + std::string(kRim), {side, side}, {}, problem);
  Picture picture(Size{side + 2 * kMargin, font.height + 2 * kMargin});
  cairo_scale(picture.pen(), 1 / kPixelsPerPoint, 1 / kPixelsPerPoint);
  cairo_set_source_surface(picture.pen(), icon.surface(), std::round(kMargin * kPixelsPerPoint),
                           std::round((kMargin + (font.height - side) / 2) * kPixelsPerPoint));
  cairo_paint(picture.pen());
  return picture;
}

bool makeFont(const NumberFont& font, const fs::path& folder) {
  TextLook look;
  look.size = (font.height - 2 * font.outline) / kDigitShare;
  look.fill = colour(font.fill);
  look.outline = colour("ink");
  look.outlineWidth = font.outline;

  std::vector<Frame> frames;
  std::vector<Glyph> glyphs;
  std::string problem;
  for (const auto& [sign, shown] : textsOfSigns()) {
    glyphs.push_back({sign, 0});
    frames.push_back({"", drawGlyph(font, look, shown, glyphs.back().advance)});
  }
  for (const IconGlyph& icon : kIcons) {
    glyphs.push_back({static_cast<char32_t>(icon.letter), 0});
    frames.push_back({"", drawIcon(font, icon.recipe, glyphs.back().advance, problem)});
  }
  if (!problem.empty()) {
    std::fprintf(stderr, "%s: %s\n", font.name, problem.c_str());
    return false;
  }

  std::vector<Picture::Area> cutOuts;
  for (const Frame& frame : frames) cutOuts.push_back(frame.picture.visibleArea());
  std::vector<Size> places;
  Picture page = packPage(frames, cutOuts, places);

  auto pixels = [](double points) { return int(std::lround(points * kPixelsPerPoint)); };
  std::ostringstream text;
  text << "info face=\"" << font.name << "\" size=" << pixels(font.height) << "\n"
       << "common lineHeight=" << pixels(font.height + 2)
       << " base=" << pixels(font.height - font.outline + 1) << " scaleW=" << page.width()
       << " scaleH=" << page.height() << " pages=1 packed=0\n"
       << "page id=0 file=\"" << font.name << ".png\"\n"
       << "chars count=" << glyphs.size() + std::size(kGaps) << "\n";
  for (char32_t gap : kGaps) {
    text << "char id=" << uint32_t(gap)
         << " x=0 y=0 width=0 height=0 xoffset=0 yoffset=0 xadvance=" << pixels(font.height * 0.2)
         << " page=0 chnl=15\n";
  }
  for (size_t i = 0; i < glyphs.size(); i++) {
    const Picture::Area& cut = cutOuts[i];
    text << "char id=" << uint32_t(glyphs[i].sign) << " x=" << places[i].width << " y=" << places[i].height
         << " width=" << cut.width << " height=" << cut.height << " xoffset=" << cut.x - pixels(kMargin)
         << " yoffset=" << cut.y - pixels(kMargin - 1) << " xadvance=" << pixels(glyphs[i].advance)
         << " page=0 chnl=15\n";
  }
  std::string name = font.name;
  return savePng(page, folder / (name + ".png")) && saveFile(folder / (name + ".fnt"), text.str());
}

bool copyTextFonts(const fs::path& folder) {
  fs::create_directories(folder);
  std::error_code error;
  for (const char* name : {"NotoSans-Regular.ttf", "NotoSans-Bold.ttf"}) {
    const fs::path font = fs::path("/usr/share/fonts/truetype/noto") / name;
    if (!error) fs::copy_file(font, folder / name, fs::copy_options::overwrite_existing, error);
    if (error) std::fprintf(stderr, "%s: %s\n", font.c_str(), error.message().c_str());
  }
  return !error;
}

}  // namespace

bool makeNumberFonts(const MakerPaths& paths) {
  std::atomic<bool> good = copyTextFonts(paths.out / "client_fonts");
  fs::path folder = paths.out / packagePath("fluid/fonts");
  inParallel(std::size(kFonts), [&](size_t i) {
    if (!makeFont(kFonts[i], folder)) good = false;
  });
  return good;
}
