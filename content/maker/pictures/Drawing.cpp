#include "Drawing.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "Sharpen.h"

namespace {

struct FreeObject {
  void operator()(void* object) const { g_object_unref(object); }
};
using Layout = std::unique_ptr<PangoLayout, FreeObject>;

Layout makeLayout(cairo_t* pen, const std::string& text, const char* family, double size, bool bold) {
  Layout layout(pango_cairo_create_layout(pen));
  PangoFontDescription* font = pango_font_description_new();
  pango_font_description_set_family(font, family);
  pango_font_description_set_weight(font, bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
  pango_font_description_set_absolute_size(font, size * PANGO_SCALE);
  pango_layout_set_font_description(layout.get(), font);
  pango_font_description_free(font);
  pango_layout_set_text(layout.get(), text.c_str(), -1);
  pango_layout_set_alignment(layout.get(), PANGO_ALIGN_CENTER);
  return layout;
}

cairo_t* measuringPen() {
  static thread_local Picture picture = Picture::ofPixels(8, 8);
  return picture.pen();
}

void paintLayout(cairo_t* pen, PangoLayout* layout, const TextLook& look) {
  double x = 0, y = 0;
  cairo_get_current_point(pen, &x, &y);
  cairo_new_path(pen);
  cairo_move_to(pen, x, y);
  if (look.depth > 0) {
    cairo_save(pen);
    cairo_translate(pen, 0, look.depth);
    pango_cairo_layout_path(pen, layout);
    strokeShape(pen, look.outline, look.outlineWidth * 2);
    cairo_restore(pen);
    cairo_move_to(pen, x, y);
  }
  pango_cairo_layout_path(pen, layout);
  if (look.outlineWidth > 0) {
    setColour(pen, look.outline);
    cairo_set_line_width(pen, look.outlineWidth * 2);
    cairo_stroke_preserve(pen);
  }
  if (look.depth > 0) {
    double height = look.size * 1.3;
    fillShapeDown(pen, look.fill.lighter(0.35), look.fill.mixed(colour("orange"), 0.5),
                  {x, y + height * 0.2, 1, height * 0.75});
    return;
  }
  setColour(pen, look.fill);
  cairo_fill(pen);
}

// The only size in which the emoji font has its pictures.
constexpr double kEmojiFontSize = 109;

Picture cutOut(const Picture& picture) {
  Picture::Area area = picture.visibleArea();
  if (!area.width) return {};
  Picture cut = Picture::ofPixels(area.width, area.height);
  cairo_set_source_surface(cut.pen(), picture.surface(), -area.x, -area.y);
  cairo_paint(cut.pen());
  return cut;
}

// The font has only the head of a hen.
void paintBodyOfHen(cairo_t* pen) {
  for (double leg : {108, 146}) {
    cairo_rectangle(pen, leg, 168, 10, 38);
    fillShape(pen, colour("orange"));
  }
  cairo_save(pen);
  cairo_translate(pen, 203, 104);
  cairo_rotate(pen, 0.56);
  ellipse(pen, {-28, -43, 56, 86});
  fillShape(pen, colour("#d4d7da"));
  cairo_restore(pen);
  ellipse(pen, {59, 81, 159, 106});
  fillShape(pen, colour("#e4e6e8"));
  ellipse(pen, {108, 95, 91, 57});
  fillShape(pen, colour("#f4f5f6"));
}

const Picture& emojiPicture(const std::string& emoji) {
  static thread_local std::unordered_map<std::string, Picture> known;
  auto [entry, isNew] = known.try_emplace(emoji);
  if (!isNew) return entry->second;
  Picture large = Picture::ofPixels(400, 220);
  if (emoji == "🐔") paintBodyOfHen(large.pen());
  Layout layout = makeLayout(large.pen(), emoji, "Noto Color Emoji", kEmojiFontSize, false);
  cairo_move_to(large.pen(), 10, 10);
  pango_cairo_show_layout(large.pen(), layout.get());
  return entry->second = cutOut(large);
}

const Picture& largeEmojiPicture(const std::string& emoji) {
  static thread_local std::unordered_map<std::string, Picture> known;
  auto [entry, isNew] = known.try_emplace(emoji);
  if (isNew) entry->second = enlargedDrawing(emojiPicture(emoji), 4);
  return entry->second;
}

}  // namespace

void setColour(cairo_t* pen, const Colour& c) { cairo_set_source_rgba(pen, c.red, c.green, c.blue, c.alpha); }

void fillShape(cairo_t* pen, const Colour& colour) {
  setColour(pen, colour);
  cairo_fill(pen);
}

void fillShapeDown(cairo_t* pen, const Colour& top, const Colour& bottom, const Box& box) {
  cairo_pattern_t* shade = cairo_pattern_create_linear(0, box.y, 0, box.bottom());
  cairo_pattern_add_color_stop_rgba(shade, 0, top.red, top.green, top.blue, top.alpha);
  cairo_pattern_add_color_stop_rgba(shade, 1, bottom.red, bottom.green, bottom.blue, bottom.alpha);
  cairo_set_source(pen, shade);
  cairo_fill(pen);
  cairo_pattern_destroy(shade);
}

void strokeShape(cairo_t* pen, const Colour& colour, double width) {
  setColour(pen, colour);
  cairo_set_line_width(pen, width);
  cairo_stroke(pen);
}

void paintShape(cairo_t* pen, const Colour& fill, const Colour& edge, double width) {
  setColour(pen, fill);
  cairo_fill_preserve(pen);
  strokeShape(pen, edge, width);
}

void roundBox(cairo_t* pen, const Box& box, double radius) {
  double r = std::max(0.0, std::min({radius, box.width / 2, box.height / 2}));
  cairo_new_sub_path(pen);
  cairo_arc(pen, box.right() - r, box.y + r, r, -M_PI / 2, 0);
  cairo_arc(pen, box.right() - r, box.bottom() - r, r, 0, M_PI / 2);
  cairo_arc(pen, box.x + r, box.bottom() - r, r, M_PI / 2, M_PI);
  cairo_arc(pen, box.x + r, box.y + r, r, M_PI, 1.5 * M_PI);
  cairo_close_path(pen);
}

void ellipse(cairo_t* pen, const Box& box) {
  cairo_save(pen);
  cairo_translate(pen, box.midX(), box.midY());
  cairo_scale(pen, std::max(box.width, 0.01) / 2, std::max(box.height, 0.01) / 2);
  cairo_new_sub_path(pen);
  cairo_arc(pen, 0, 0, 1, 0, 2 * M_PI);
  cairo_restore(pen);
}

void diamond(cairo_t* pen, const Box& box) {
  cairo_move_to(pen, box.midX(), box.y);
  cairo_line_to(pen, box.right(), box.midY());
  cairo_line_to(pen, box.midX(), box.bottom());
  cairo_line_to(pen, box.x, box.midY());
  cairo_close_path(pen);
}

void star(cairo_t* pen, const Box& box, int points, double waist) {
  for (int i = 0; i < points * 2; i++) {
    double angle = i * M_PI / points - M_PI / 2;
    double reach = i % 2 ? waist : 1;
    cairo_line_to(pen, box.midX() + std::cos(angle) * reach * box.width / 2,
                  box.midY() + std::sin(angle) * reach * box.height / 2);
  }
  cairo_close_path(pen);
}

void groundShadow(cairo_t* pen, const Box& thing) {
  const double height = std::min(thing.width * 0.26, thing.height * 0.3);
  softShadow(pen, {thing.x, thing.bottom() - height * 0.62, thing.width, height});
}

void softShadow(cairo_t* pen, const Box& box) {
  const Colour ink = colour("ink");
  cairo_pattern_t* shade = cairo_pattern_create_radial(0, 0, 0, 0, 0, 1);
  cairo_pattern_add_color_stop_rgba(shade, .45, ink.red, ink.green, ink.blue, .3);
  cairo_pattern_add_color_stop_rgba(shade, .8, ink.red, ink.green, ink.blue, .16);
  cairo_pattern_add_color_stop_rgba(shade, 1, ink.red, ink.green, ink.blue, 0);
  cairo_save(pen);
  cairo_translate(pen, box.midX(), box.midY());
  cairo_scale(pen, box.width / 2, box.height / 2);
  cairo_set_source(pen, shade);
  cairo_paint(pen);
  cairo_restore(pen);
  cairo_pattern_destroy(shade);
}

Size textSize(const std::string& text, const TextLook& look) {
  Layout layout = makeLayout(measuringPen(), text, look.family, look.size, look.bold);
  int width = 0, height = 0;
  pango_layout_get_size(layout.get(), &width, &height);
  return {double(width) / PANGO_SCALE, double(height) / PANGO_SCALE};
}

void drawText(cairo_t* pen, const std::string& text, const Box& box, TextLook look) {
  double room = box.width - 2 * look.outlineWidth;
  Size size = textSize(text, look);
  if (size.width > room && room > 0) {
    look.size *= room / size.width;
    size = textSize(text, look);
  }
  Layout layout = makeLayout(pen, text, look.family, look.size, look.bold);
  cairo_move_to(pen, box.midX() - size.width / 2, box.midY() - size.height / 2);
  paintLayout(pen, layout.get(), look);
}

void drawTextAt(cairo_t* pen, const std::string& text, double x, double baseline, const TextLook& look) {
  Layout layout = makeLayout(pen, text, look.family, look.size, look.bold);
  cairo_move_to(pen, x, baseline - double(pango_layout_get_baseline(layout.get())) / PANGO_SCALE);
  paintLayout(pen, layout.get(), look);
}

void outlineEmoji(cairo_t* pen, const std::string& emoji, const Box& box, bool standing, double width,
                  const Colour& rim) {
  for (int i = 0; i < 24; i++) {
    const double angle = i * M_PI / 12;
    drawEmoji(pen, emoji, box.moved(std::cos(angle) * width, std::sin(angle) * width), standing,
              Tint::Silhouette, rim);
  }
}

Box drawEmoji(cairo_t* pen, const std::string& emoji, const Box& box, bool standing, Tint tint,
              const Colour& silhouette) {
  const Picture* picture = &emojiPicture(emoji);
  if (!picture->width()) return {box.midX(), box.midY(), 0, 0};
  double scale = std::min(box.width / picture->width(), box.height / picture->height());
  Box covered{0, 0, picture->width() * scale, picture->height() * scale};
  covered.x = box.midX() - covered.width / 2;
  covered.y = standing ? box.bottom() - covered.height : box.midY() - covered.height / 2;
  double pixels = scale, none = 0;
  cairo_user_to_device_distance(pen, &pixels, &none);
  pixels = std::hypot(pixels, none);
  if (pixels > 1.2) picture = &largeEmojiPicture(emoji);
  cairo_save(pen);
  cairo_translate(pen, covered.x, covered.y);
  cairo_scale(pen, covered.width / picture->width(), covered.height / picture->height());
  if (tint == Tint::Silhouette) {
    setColour(pen, silhouette);
    cairo_mask_surface(pen, picture->surface(), 0, 0);
  } else {
    cairo_set_source_surface(pen, picture->surface(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BEST);
    cairo_paint(pen);
  }
  if (tint == Tint::Grey) {
    cairo_push_group(pen);
    cairo_set_source_surface(pen, picture->surface(), 0, 0);
    cairo_paint(pen);
    cairo_set_operator(pen, CAIRO_OPERATOR_HSL_SATURATION);
    cairo_set_source_rgb(pen, 0.5, 0.5, 0.5);
    cairo_paint(pen);
    cairo_pattern_t* grey = cairo_pop_group(pen);
    cairo_set_source(pen, grey);
    cairo_mask_surface(pen, picture->surface(), 0, 0);
    cairo_pattern_destroy(grey);
  }
  cairo_restore(pen);
  return covered;
}
