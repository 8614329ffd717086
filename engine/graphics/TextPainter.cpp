#include "engine/graphics/TextPainter.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <memory>
#include <set>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/graphics/TextRules.h"
#include "engine/services/Files.h"

namespace {
// Every text is laid out at this font size and then scaled.
constexpr float kLayoutSize = 64;
constexpr float kOverhang = kLayoutSize * 0.7f;  // how far letters may reach out of their line
constexpr size_t kMostMeasured = 8192;
constexpr size_t kMostIdleBytes = 8 << 20;

template <auto Free>
struct Freer {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
template <class T, auto Free>
using Owned = std::unique_ptr<T, Freer<Free>>;
using Surface = Owned<cairo_surface_t, cairo_surface_destroy>;
using Canvas = Owned<cairo_t, cairo_destroy>;
using Description = Owned<PangoFontDescription, pango_font_description_free>;

struct Font {
  Description scripts[4];
};

bool isFile(const std::string& font) {
  const auto hasEnding = [&](const char* ending) { return font.ends_with(ending); };
  return hasEnding(".ttf") || hasEnding(".otf") || hasEnding(".ttc");
}

const FcChar8* fontPath(const std::string& path) { return reinterpret_cast<const FcChar8*>(path.c_str()); }

// Adds all fonts of a folder when its first font is needed. The text libraries search the list of fonts on
// other threads, and the list should not grow meanwhile.
bool addFolderOf(const std::string& file) {
  static auto* known = new std::set<std::string>;
  const std::string folder = directoryOf(file);
  if (!known->insert(folder).second) return false;
  std::error_code error;
  for (const auto& font : std::filesystem::directory_iterator(folder, error)) {
    if (isFile(font.path())) FcConfigAppFontAddFile(nullptr, fontPath(font.path()));
  }
  return true;
}

Description loadFontFile(const std::string& name) {
  const std::string path = Files::instance().resolve(name);
  int count = 0;
  Owned<FcPattern, FcPatternDestroy> pattern(
      path.empty() ? nullptr : FcFreeTypeQuery(fontPath(path), 0, nullptr, &count));
  if (!pattern) return nullptr;
  if (addFolderOf(path)) {
    pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(pango_cairo_font_map_get_default()));
  }
  return Description(pango_fc_font_description_from_pattern(pattern.get(), FALSE));
}

std::unique_ptr<Font> loadFont(const std::string& name) {
  Description family;
  if (name.find('/') != std::string::npos || isFile(name)) {
    family = loadFontFile(name);
  } else {
    family.reset(pango_font_description_new());
    pango_font_description_set_family(family.get(), name.empty() ? "Noto Sans" : name.c_str());
  }
  if (!family) {
    logLine("The font \"%s\" cannot be loaded", name.c_str());
    return nullptr;
  }
  auto font = std::make_unique<Font>();
  std::string first = pango_font_description_get_family(family.get());
  pango_font_description_set_absolute_size(family.get(), kLayoutSize * PANGO_SCALE);
  for (const Script script : kScripts) {
    font->scripts[script].reset(pango_font_description_copy(family.get()));
    pango_font_description_set_family(font->scripts[script].get(), withFallbacks(first, script).c_str());
  }
  return font;
}

const Font* findFont(const std::string& name) {
  static auto* fonts = new std::unordered_map<std::string, std::unique_ptr<Font>>;
  auto known = fonts->find(name);
  if (known == fonts->end()) known = fonts->emplace(name, loadFont(name)).first;
  return known->second.get();
}

PangoLayout* makeLayout() {
  PangoContext* context = pango_font_map_create_context(pango_cairo_font_map_get_default());
  cairo_font_options_t* options = cairo_font_options_create();
  cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
  cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
  cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
  pango_cairo_context_set_font_options(context, options);
  pango_context_set_round_glyph_positions(context, FALSE);
  cairo_font_options_destroy(options);
  PangoLayout* layout = pango_layout_new(context);
  g_object_unref(context);
  return layout;
}

// Lays a text out at kLayoutSize. The next call overwrites the returned layout. A wrapped text that is too
// long for `height` ends in dots.
PangoLayout* layOut(const std::string& text, const std::string& fontName, float wrap, float height = 0) {
  static PangoLayout* layout = makeLayout();
  const Font* font = findFont(fontName);
  if (!font) return nullptr;
  pango_layout_set_font_description(layout, font->scripts[scriptOf(text)].get());
  pango_layout_set_width(layout, wrap > 0 ? static_cast<int>(std::ceil(wrap * PANGO_SCALE)) : -1);
  bool limited = wrap > 0 && height > 0;
  pango_layout_set_ellipsize(layout, limited ? PANGO_ELLIPSIZE_END : PANGO_ELLIPSIZE_NONE);
  pango_layout_set_height(layout, limited ? static_cast<int>(height * PANGO_SCALE) : -1);
  auto length = static_cast<int>(text.size());
  if (g_utf8_validate(text.data(), length, nullptr)) {
    pango_layout_set_text(layout, text.data(), length);
  } else {
    Owned<char, g_free> valid(g_utf8_make_valid(text.data(), length));
    pango_layout_set_text(layout, valid.get(), -1);
  }
  // A name between these marks (TextFormat.cpp) stands in a text that itself reads from the left.
  const bool hasNameApart = text.find("\u2068") != text.npos;
  const bool mirrored = !hasNameApart && isRightToLeft(text);
  PangoContext* context = pango_layout_get_context(layout);
  pango_context_set_base_dir(context, mirrored ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_LTR);
  pango_layout_set_auto_dir(layout, !mirrored && !hasNameApart);
  pango_layout_context_changed(layout);
  // Removes the attributes that `setLineBreaks` gave the previous text.
  pango_layout_set_attributes(layout, nullptr);
  if (wrap > 0) setLineBreaks(layout);
  return layout;
}

// Converts Pango's units to points in a layout, whose font size is kLayoutSize.
double units(int pango) { return static_cast<double>(pango) / PANGO_SCALE; }

template <class Fn>
void forEachLine(PangoLayout* layout, Fn fn) {
  Owned<PangoLayoutIter, pango_layout_iter_free> line(pango_layout_get_iter(layout));
  do {
    PangoRectangle logical;
    pango_layout_iter_get_line_extents(line.get(), nullptr, &logical);
    fn(pango_layout_iter_get_line_readonly(line.get()), logical, pango_layout_iter_get_baseline(line.get()));
  } while (pango_layout_iter_next_line(line.get()));
}

Size measureLayout(PangoLayout* layout) {
  int width = 0;
  forEachLine(layout, [&](PangoLayoutLine*, const PangoRectangle& logical, int) {
    width = std::max(width, logical.width);
  });
  PangoRectangle whole;
  pango_layout_get_extents(layout, nullptr, &whole);
  return {static_cast<float>(units(width)), static_cast<float>(units(whole.height))};
}

// `x` and `baseline` count from the upper left corner of the text's area, in points at the font size
// kLayoutSize.
struct PlacedLine {
  PangoLayoutLine* line;
  double x, baseline;
};

struct Ink {
  double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
};

class Painter {
 public:
  Painter(const TextStyle& style, const Size& size)
      : style_(style), size_(size), scale_(style.fontSize / kLayoutSize) {}

  Ptr<TextPicture> paint(PangoLayout* layout, float pixelsPerPoint);

 private:
  void place(PangoLayout* layout);
  void paintLines(cairo_t* canvas, const ColorA& text, const ColorA& outline) const;
  void paintShadow(cairo_t* canvas, int width, int height) const;
  // Makes the canvas count in points from the upper left corner of the text's area, y down.
  void enter(cairo_t* canvas) const {
    cairo_scale(canvas, pixels_, pixels_);
    cairo_translate(canvas, -left_, -top_);
  }

  const TextStyle& style_;
  Size size_;
  double scale_;
  std::vector<PlacedLine> lines_;
  Ink ink_;  // the box around all letters, in points from the upper left corner of the text's area
  double pixels_ = 1, left_ = 0, top_ = 0;
};

void Painter::place(PangoLayout* layout) {
  PangoRectangle whole;
  pango_layout_get_extents(layout, nullptr, &whole);
  static constexpr double kShare[] = {0, 0.5, 1};
  double down = (size_.height / scale_ - units(whole.height)) * kShare[static_cast<int>(style_.vertical)];
  // HAlign::Left and HAlign::Right change places in Arabic texts, and in all texts if the game is in Arabic.
  const bool isArabic = pango_context_get_base_dir(pango_layout_get_context(layout)) ==
                        PANGO_DIRECTION_RTL;  // as `layOut` has set it
  const bool fromRight = readsFromRight() || isArabic;
  const double fromLeft = kShare[static_cast<int>(style_.horizontal)],
               share = fromRight ? 1 - fromLeft : fromLeft;
  forEachLine(layout, [&](PangoLayoutLine* line, const PangoRectangle& logical, int baseline) {
    double spare = size_.width / scale_ - units(logical.width);
    PlacedLine placed{line, spare * share, down + units(baseline)};
    PangoRectangle ink;
    pango_layout_line_get_extents(line, &ink, nullptr);
    if (ink.width > 0) {
      // When many accents are piled on a letter, those far from the line are cut off.
      const double x = placed.x + units(ink.x), y = placed.baseline + units(ink.y),
                   top = down + units(logical.y);
      const auto within = [](double at, double start, int length) {
        return std::clamp(at, start - kOverhang, start + units(length) + kOverhang);
      };
      ink_.left = std::min(ink_.left, within(x, placed.x, logical.width) * scale_);
      ink_.top = std::min(ink_.top, within(y, top, logical.height) * scale_);
      ink_.right = std::max(ink_.right, within(x + units(ink.width), placed.x, logical.width) * scale_);
      ink_.bottom = std::max(ink_.bottom, within(y + units(ink.height), top, logical.height) * scale_);
    }
    lines_.push_back(placed);
  });
}

void setColor(cairo_t* canvas, const ColorA& color) {
  cairo_set_source_rgba(canvas, color.r / 255.0, color.g / 255.0, color.b / 255.0, color.a / 255.0);
}

void Painter::paintLines(cairo_t* canvas, const ColorA& text, const ColorA& outline) const {
  cairo_save(canvas);
  enter(canvas);
  cairo_scale(canvas, scale_, scale_);
  if (style_.outline > 0) {
    for (const PlacedLine& placed : lines_) {
      cairo_move_to(canvas, placed.x, placed.baseline);
      pango_cairo_layout_line_path(canvas, placed.line);
    }
    cairo_set_line_width(canvas, 2 * style_.outline / scale_);
    cairo_set_line_join(canvas, CAIRO_LINE_JOIN_ROUND);
    setColor(canvas, outline);
    cairo_stroke(canvas);
  }
  setColor(canvas, text);
  for (const PlacedLine& placed : lines_) {
    cairo_move_to(canvas, placed.x, placed.baseline);
    pango_cairo_show_layout_line(canvas, placed.line);
  }
  cairo_restore(canvas);
}

void blur(uint8_t* bytes, int width, int height, int stride, int radius) {
  std::vector<uint8_t> line(static_cast<size_t>(std::max(width, height)));
  auto run = [&](uint8_t* start, int count, int step) {
    int sum = 0;
    auto at = [&](int i) { return i >= 0 && i < count ? start[static_cast<ptrdiff_t>(i) * step] : 0; };
    for (int i = -radius; i < radius; ++i) sum += at(i);
    for (int i = 0; i < count; ++i) {
      sum += at(i + radius);
      line[static_cast<size_t>(i)] = static_cast<uint8_t>(sum / (2 * radius + 1));
      sum -= at(i - radius);
    }
    for (int i = 0; i < count; ++i) start[static_cast<ptrdiff_t>(i) * step] = line[static_cast<size_t>(i)];
  };
  for (int pass = 0; pass < 3; ++pass) {
    for (int y = 0; y < height; ++y) run(bytes + static_cast<ptrdiff_t>(y) * stride, width, 1);
    for (int x = 0; x < width; ++x) run(bytes + x, height, stride);
  }
}

void Painter::paintShadow(cairo_t* canvas, int width, int height) const {
  Surface mask(cairo_image_surface_create(CAIRO_FORMAT_A8, width, height));
  paintLines(Canvas(cairo_create(mask.get())).get(), {}, {});
  cairo_surface_flush(mask.get());
  int radius = static_cast<int>(std::lround(style_.shadowBlur * pixels_ / 2));
  if (radius > 0) {
    blur(cairo_image_surface_get_data(mask.get()), width, height, cairo_image_surface_get_stride(mask.get()),
         radius);
    cairo_surface_mark_dirty(mask.get());
  }
  setColor(canvas, style_.shadowColor);
  cairo_mask_surface(canvas, mask.get(), style_.shadowOffset.width * pixels_,
                     -style_.shadowOffset.height * pixels_);
}

Ptr<Texture> toTexture(cairo_surface_t* surface, float pixelsPerPoint) {
  cairo_surface_flush(surface);
  int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
  std::vector<uint8_t> pixels(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  const uint8_t* rows = cairo_image_surface_get_data(surface);
  auto* out = reinterpret_cast<uint32_t*>(pixels.data());
  for (int y = 0; y < height; ++y) {
    const auto* row = reinterpret_cast<const uint32_t*>(rows + static_cast<ptrdiff_t>(y) *
                                                                   cairo_image_surface_get_stride(surface));
    for (int x = 0; x < width; ++x) {
      uint32_t pixel = row[x];  // 0xAARRGGBB
      *out++ = (pixel & 0xff00ff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16;
    }
  }
  Image image;
  image.width = width;
  image.height = height;
  image.pixelsPerPoint = pixelsPerPoint;
  image.pixels = std::move(pixels);
  return Texture::create(image);
}

Ptr<TextPicture> Painter::paint(PangoLayout* layout, float pixelsPerPoint) {
  Ptr<TextPicture> picture = make<TextPicture>();
  place(layout);
  if (ink_.left > ink_.right) return picture;
  bool shadowed = style_.shadowColor.a > 0;
  double reachLeft = style_.outline, reachRight = style_.outline, reachUp = style_.outline,
         reachDown = style_.outline;
  if (shadowed) {
    double soft = 1.5 * style_.shadowBlur;
    reachLeft += std::max(0.0, soft - style_.shadowOffset.width);
    reachRight += std::max(0.0, soft + style_.shadowOffset.width);
    reachUp += std::max(0.0, soft + style_.shadowOffset.height);
    reachDown += std::max(0.0, soft - style_.shadowOffset.height);
  }
  double side =
      std::max(ink_.right - ink_.left + reachLeft + reachRight, ink_.bottom - ink_.top + reachUp + reachDown);
  pixels_ = std::min(static_cast<double>(pixelsPerPoint), (Image::kMaxSide / 2 - 4) / side);
  // The picture's edges lie on whole pixels.
  double left = std::floor((ink_.left - reachLeft) * pixels_) - 1,
         top = std::floor((ink_.top - reachUp) * pixels_) - 1;
  int width = static_cast<int>(std::ceil((ink_.right + reachRight) * pixels_) + 1 - left);
  int height = static_cast<int>(std::ceil((ink_.bottom + reachDown) * pixels_) + 1 - top);
  left_ = left / pixels_;
  top_ = top / pixels_;

  Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  Canvas canvas(cairo_create(surface.get()));
  if (shadowed) paintShadow(canvas.get(), width, height);
  paintLines(canvas.get(), style_.color, style_.outlineColor);
  canvas.reset();
  picture->texture = toTexture(surface.get(), static_cast<float>(pixels_));
  picture->box = Rect(static_cast<float>(left_), static_cast<float>(size_.height - top_ - height / pixels_),
                      static_cast<float>(width / pixels_), static_cast<float>(height / pixels_));
  return picture;
}

void appendBytes(std::string& key, const void* value, size_t size) {
  key.append(static_cast<const char*>(value), size);
}

template <class... Values>
std::string keyOf(const std::string& text, const std::string& font, const Values&... values) {
  std::string key;
  key.reserve(text.size() + font.size() + 80);
  key.push_back(static_cast<char>(getCommonScript() | readsFromRight() << 2));
  key.append(text).push_back('\0');
  key.append(font).push_back('\0');
  (appendBytes(key, &values, sizeof(values)), ...);
  return key;
}

struct PictureCache {
  std::unordered_map<std::string, Ptr<TextPicture>> pictures;
  size_t bytes = 0, limit = kMostIdleBytes;
  int window = 0;

  static size_t sizeOf(const TextPicture& picture) {
    if (!picture.texture) return 0;
    return static_cast<size_t>(picture.texture->getPixelWidth()) *
           static_cast<size_t>(picture.texture->getPixelHeight()) * 4;
  }
  void sweep() {
    bytes = 0;
    std::erase_if(pictures, [this](const auto& entry) {
      if (!entry.second->isShared()) return true;
      bytes += sizeOf(*entry.second);
      return false;
    });
    limit = bytes + kMostIdleBytes;
  }
};
}  // namespace

bool hasFont(const std::string& font) { return findFont(font) != nullptr; }

Size measureText(const std::string& text, const std::string& font, float fontSize, float wrapWidth) {
  static auto* measured = new std::unordered_map<std::string, Size>;
  if (text.empty() || !(fontSize > 0)) return {};
  float scale = fontSize / kLayoutSize;
  float wrap = wrapWidth > 0 ? wrapWidth / scale : 0;
  std::string key = keyOf(text, font, wrap);
  auto known = measured->find(key);
  if (known == measured->end()) {
    if (measured->size() >= kMostMeasured) measured->clear();
    PangoLayout* layout = layOut(text, font, wrap);
    known = measured->emplace(std::move(key), layout ? measureLayout(layout) : Size()).first;
  }
  return {known->second.width * scale, known->second.height * scale};
}

Ptr<TextPicture> paintText(const std::string& text, const TextStyle& style, const Size& size,
                           float pixelsPerPoint) {
  static auto* cache = new PictureCache;
  if (cache->window != Renderer::generation()) {
    cache->pictures.clear();
    cache->window = Renderer::generation();
  }
  std::string key = keyOf(text, style.font, style.fontSize, style.box, style.horizontal, style.vertical,
                          style.color, style.outlineColor, style.shadowColor, style.outline, style.shadowBlur,
                          style.shadowOffset, size, pixelsPerPoint);
  auto known = cache->pictures.find(key);
  if (known != cache->pictures.end()) return known->second;
  float scale = style.fontSize / kLayoutSize;
  float height = style.box.height > 0 ? style.box.height / scale + kOverhang : 0;
  PangoLayout* layout = layOut(text, style.font, style.box.width / scale, height);
  Ptr<TextPicture> picture = make<TextPicture>();
  if (layout) picture = Painter(style, size).paint(layout, pixelsPerPoint);
  cache->bytes += PictureCache::sizeOf(*picture);
  cache->pictures.emplace(std::move(key), picture);
  if (cache->bytes > cache->limit) cache->sweep();
  return picture;
}
