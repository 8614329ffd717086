#include "engine/graphics/Label.h"

#include <cmath>

Label* Label::create(const std::string& text, const std::string& font, float fontSize, const Size& box,
                     HAlign horizontal, VAlign vertical) {
  return make<Label>(text, font, fontSize, box, horizontal, vertical);
}

Label::Label() { setAnchorPoint(0.5f, 0.5f); }

Label::~Label() = default;

bool Label::init(const std::string& text, const std::string& font, float fontSize, const Size& box,
                 HAlign horizontal, VAlign vertical) {
  if (!Node::init() || !hasFont(font)) return false;
  text_ = text;
  style_.font = font;
  style_.fontSize = fontSize;
  style_.box = box;
  style_.horizontal = horizontal;
  style_.vertical = vertical;
  changed();
  return true;
}

void Label::changed() {
  picture_ = nullptr;
  const Size& box = style_.box;
  Size size = measure(text_, style_.font, style_.fontSize, box.width);
  setContentSize({box.width > 0 ? box.width : size.width, box.height > 0 ? box.height : size.height});
}

void Label::setString(const std::string& text) {
  if (text == text_) return;
  text_ = text;
  changed();
}

void Label::setFontSize(float size) {
  if (size == style_.fontSize) return;
  style_.fontSize = size;
  changed();
}

void Label::setFontName(const std::string& font) {
  if (font == style_.font || !hasFont(font)) return;
  style_.font = font;
  changed();
}

void Label::setBox(const Size& box) {
  style_.box = box;
  changed();
}

void Label::setAlignment(HAlign horizontal, VAlign vertical) {
  style_.horizontal = horizontal;
  style_.vertical = vertical;
  picture_ = nullptr;
}

void Label::setTextColor(const ColorA& color) {
  style_.color = color;
  picture_ = nullptr;
}

void Label::enableOutline(const ColorA& color, int size) {
  style_.outlineColor = color;
  style_.outline = size;
  picture_ = nullptr;
}

void Label::enableShadow(const ColorA& color, const Size& offset, int blur) {
  style_.shadowColor = color;
  style_.shadowOffset = offset;
  style_.shadowBlur = blur;
  picture_ = nullptr;
}

void Label::draw(Renderer& renderer, const Transform& logical) {
  const Transform world = upright(logical);
  if (text_.empty() || getOpacity() == 0 || !(style_.fontSize > 0)) return;
  if (!renderer.isSeen({{}, getContentSize()}, world) && !picture_) return;
  // While the label grows or shrinks on the screen, the picture of its text is only stretched. The first
  // picture is made for scale 1, since a window that opens grows to that scale.
  float pixels = renderer.getPixelsPerPoint() * std::hypot(world.a, world.b);
  bool settled = std::abs(pixels - drawnAt_) < 0.01f;
  drawnAt_ = pixels;
  if (pixels_ == 0) pixels_ = renderer.getPixelsPerPoint();
  bool outdated = settled && std::abs(pixels - pixels_) > 0.01f;
  if (outdated) pixels_ = pixels;
  if (!picture_ || outdated) picture_ = paintText(text_, style_, getContentSize(), pixels_);
  Texture* texture = picture_->texture;
  if (!texture) return;
  Transform place = world;
  if (world.b == 0 && world.c == 0 && std::abs(pixels - pixels_) < 0.01f) {
    Point corner = world.apply(picture_->box.origin);
    Point snapped = renderer.snap(corner);
    place.tx += snapped.x - corner.x;
    place.ty += snapped.y - corner.y;
  }
  Rect whole(0, 0, static_cast<float>(texture->getPixelWidth()),
             static_cast<float>(texture->getPixelHeight()));
  renderer.picture(texture, whole, picture_->box, place, {getColor(), getOpacity()});
}

Size Label::measure(const std::string& text, const std::string& font, float fontSize, float wrapWidth) {
  return measureText(text, font, fontSize, wrapWidth);
}
