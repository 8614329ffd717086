#include <algorithm>
#include <cstdlib>
#include <map>
#include <sstream>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/graphics/Label.h"
#include "engine/services/Files.h"

struct BitmapLabel::Font {
  struct Glyph {
    Rect source;  // pixels
    // From the pen, at the top of the line, to the upper left corner of the glyph's picture; pixels, y down.
    Point offset;
    float advance = 0;  // how far the pen then moves to the right, in pixels
  };
  Ptr<Texture> texture;
  float lineHeight = 0;  // pixels
  float pixelsPerPoint = 1;
  std::unordered_map<char32_t, Glyph> glyphs;

  static std::shared_ptr<const Font> load(const std::string& path);
  static std::shared_ptr<const Font> find(const std::string& path);
};

namespace {
// Reads a line of a ".fnt" file, such as: char id=48 x=12 letter="0". The first word gets the key "".
std::map<std::string, std::string> readLine(const std::string& line) {
  std::map<std::string, std::string> values;
  size_t at = line.find(' ');
  values[""] = line.substr(0, at);
  while (at != std::string::npos) {
    size_t start = line.find_first_not_of(' ', at);
    size_t equals = line.find('=', at);
    if (start == std::string::npos || equals == std::string::npos) break;
    bool quoted = equals + 1 < line.size() && line[equals + 1] == '"';
    size_t from = equals + (quoted ? 2 : 1);
    at = line.find(quoted ? '"' : ' ', from);
    values[line.substr(start, equals - start)] = line.substr(from, at == std::string::npos ? at : at - from);
    if (quoted && at != std::string::npos) ++at;
  }
  return values;
}

}  // namespace

std::shared_ptr<const BitmapLabel::Font> BitmapLabel::Font::load(const std::string& path) {
  std::string text;
  if (!Files::instance().read(path, text)) return nullptr;
  auto font = std::make_shared<Font>();
  size_t promised = 0;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    if (line.ends_with('\r')) line.pop_back();
    auto values = readLine(line);
    auto number = [&](const char* key) {
      return static_cast<float>(
          std::clamp<long>(std::strtol(values[key].c_str(), nullptr, 10), -30000, 30000));
    };
    const std::string& kind = values[""];
    if (kind == "common") {
      font->lineHeight = number("lineHeight");
    } else if (kind == "page" && !font->texture && staysInside(values["file"])) {
      font->texture = TextureCache::instance().add(directoryOf(path) + values["file"]);
    } else if (kind == "chars") {
      promised = std::strtoul(values["count"].c_str(), nullptr, 10);
    } else if (kind == "char" && values.contains("xadvance")) {
      auto sign = static_cast<char32_t>(std::strtoul(values["id"].c_str(), nullptr, 10));
      font->glyphs[sign] = {{number("x"), number("y"), number("width"), number("height")},
                            {number("xoffset"), number("yoffset")},
                            number("xadvance")};
    }
  }
  bool whole = !font->glyphs.empty() && font->glyphs.size() >= promised;
  if (!whole || !font->texture || !(font->lineHeight > 0)) {
    logLine("The number font \"%s\" cannot be read", path.c_str());
    return nullptr;
  }
  font->pixelsPerPoint = font->texture->getPixelsPerPoint();
  Rect page(0, 0, static_cast<float>(font->texture->getPixelWidth()),
            static_cast<float>(font->texture->getPixelHeight()));
  for (auto& [sign, glyph] : font->glyphs) glyph.source = glyph.source.intersection(page);
  return font;
}

std::shared_ptr<const BitmapLabel::Font> BitmapLabel::Font::find(const std::string& path) {
  static auto* fonts = new std::unordered_map<std::string, std::weak_ptr<const Font>>;
  std::weak_ptr<const Font>& known = (*fonts)[path];
  std::shared_ptr<const Font> font = known.lock();
  if (font && (font->texture->getDevice() || !Renderer::current())) return font;
  font = load(path);
  known = font;
  return font;
}

BitmapLabel* BitmapLabel::create(const std::string& font, const std::string& text) {
  return make<BitmapLabel>(font, text);
}

BitmapLabel::BitmapLabel() { setAnchorPoint(0.5f, 0.5f); }

BitmapLabel::~BitmapLabel() = default;

bool BitmapLabel::init(const std::string& font, const std::string& text) {
  if (!Node::init()) return false;
  font_ = Font::find(font);
  if (!font_) return false;
  setString(text);
  return true;
}

void BitmapLabel::setString(const std::string& text) {
  text_ = text;
  if (!font_) return;
  float width = 0;
  Utf8::forEach(text, [&](char32_t sign) {
    auto glyph = font_->glyphs.find(sign);
    if (glyph == font_->glyphs.end()) return logLine("The number font lacks a sign of \"%s\"", text.c_str());
    width += glyph->second.advance;
  });
  setContentSize({width / font_->pixelsPerPoint, font_->lineHeight / font_->pixelsPerPoint});
}

void BitmapLabel::draw(Renderer& renderer, const Transform& world) {
  if (!font_) return;
  ColorA tint(getColor(), getOpacity());
  float scale = 1 / font_->pixelsPerPoint;
  float pen = 0;
  const Transform place = upright(world);
  Utf8::forEach(text_, [&](char32_t sign) {
    auto found = font_->glyphs.find(sign);
    if (found == font_->glyphs.end()) return;
    const Font::Glyph& glyph = found->second;
    const Size& size = glyph.source.size;
    Rect box((pen + glyph.offset.x) * scale, (font_->lineHeight - glyph.offset.y - size.height) * scale,
             size.width * scale, size.height * scale);
    renderer.picture(font_->texture, glyph.source, box, place, tint);
    pen += glyph.advance;
  });
}
