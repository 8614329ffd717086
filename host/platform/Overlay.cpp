#include "host/platform/Overlay.h"

#include <SDL.h>
#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Utf8.h"
#include "engine/graphics/TextRules.h"
#include "host/platform/Fit.h"

namespace {

constexpr float kPanelWidth = 400, kMargin = 24, kButtonHeight = 40, kInputHeight = 36, kTitleHeight = 44;
constexpr float kToastSeconds = 2.5f, kWheelDelay = 0.3f, kButtonSize = 44;
constexpr float kTimeToSee = 0.3f;  // a question that comes or goes, in seconds
constexpr int kTouchMouse = -1;     // the finger number of the mouse

struct Paint {
  double r, g, b;
};
constexpr Paint rgb(int value) {
  return {(value >> 16) / 255.0, (value >> 8 & 255) / 255.0, (value & 255) / 255.0};
}
constexpr Paint kInk = rgb(0x3a2812), kCream = rgb(0xfff4dc), kCard = rgb(0xfbe3b4), kEdge = rgb(0xc98f4a),
                kWood = rgb(0xb9783b), kRibbon = rgb(0xb0452d), kFold = rgb(0x893623), kGold = rgb(0xfbd66e),
                kGo = rgb(0x6fae3d), kLater = rgb(0xb8ab98), kWhite = rgb(0xffffff);

void use(cairo_t* cairo, const Paint& paint, double alpha = 1) {
  cairo_set_source_rgba(cairo, paint.r, paint.g, paint.b, alpha);
}

void roundedBox(cairo_t* cairo, const Rect& box, double radius) {
  double r = std::min<double>(radius, std::min(box.size.width, box.size.height) / 2);
  cairo_new_sub_path(cairo);
  cairo_arc(cairo, box.maxX() - r, box.minY() + r, r, -M_PI / 2, 0);
  cairo_arc(cairo, box.maxX() - r, box.maxY() - r, r, 0, M_PI / 2);
  cairo_arc(cairo, box.minX() + r, box.maxY() - r, r, M_PI / 2, M_PI);
  cairo_arc(cairo, box.minX() + r, box.minY() + r, r, M_PI, M_PI * 1.5);
  cairo_close_path(cairo);
}

void panel(cairo_t* cairo, const Rect& box, double radius, const Paint& fill, const Paint& edge,
           double line) {
  roundedBox(
      cairo,
      Rect(box.minX() + line / 2, box.minY() + line / 2, box.size.width - line, box.size.height - line),
      radius);
  use(cairo, fill);
  cairo_fill_preserve(cairo);
  use(cairo, edge);
  cairo_set_line_width(cairo, line);
  cairo_stroke(cairo);
}

struct Font {
  float size;
  bool bold;
};

PangoLayout* layOutText(cairo_t* cairo, const std::string& text, const Font& font, float width) {
  PangoLayout* layout = pango_cairo_create_layout(cairo);
  PangoFontDescription* description = pango_font_description_new();
  pango_font_description_set_family(description, withFallbacks("Noto Sans", scriptOf(text)).c_str());
  pango_font_description_set_weight(description, font.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
  pango_font_description_set_absolute_size(description, font.size * PANGO_SCALE);
  pango_layout_set_font_description(layout, description);
  pango_font_description_free(description);
  if (width > 0) pango_layout_set_width(layout, static_cast<int>(width * PANGO_SCALE));
  pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
  pango_layout_set_alignment(layout, PANGO_ALIGN_CENTER);
  pango_layout_set_text(layout, text.c_str(), static_cast<int>(text.size()));
  setLineBreaks(layout);
  return layout;
}

Size measure(const std::string& text, const Font& font, float width) {
  static cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
  cairo_t* cairo = cairo_create(surface);
  PangoLayout* layout = layOutText(cairo, text, font, width);
  int w = 0, h = 0;
  pango_layout_get_size(layout, &w, &h);
  g_object_unref(layout);
  cairo_destroy(cairo);
  return {static_cast<float>(w) / PANGO_SCALE, static_cast<float>(h) / PANGO_SCALE};
}

void write(cairo_t* cairo, const std::string& text, const Font& font, const Rect& box, const Paint& paint,
           bool outlined) {
  PangoLayout* layout = layOutText(cairo, text, font, box.size.width);
  int height = 0;
  pango_layout_get_size(layout, nullptr, &height);
  double top = box.minY() + (box.size.height - static_cast<double>(height) / PANGO_SCALE) / 2;
  cairo_move_to(cairo, box.minX(), top);
  if (outlined) {
    pango_cairo_layout_path(cairo, layout);
    use(cairo, kInk);
    cairo_set_line_width(cairo, 3.5);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(cairo);
    cairo_move_to(cairo, box.minX(), top);
  }
  use(cairo, paint);
  pango_cairo_show_layout(cairo, layout);
  g_object_unref(layout);
}

// Carries a title. Its ends hang behind the front.
void ribbon(cairo_t* cairo, const Rect& box) {
  constexpr double kDrop = 5, kNotch = 10, kEnd = 30;
  for (const double inwards : {1, -1}) {
    const double edge = inwards > 0 ? box.minX() + 1.5 : box.maxX() - 1.5;
    cairo_move_to(cairo, edge, box.minY() + kDrop);
    cairo_line_to(cairo, edge + inwards * kEnd, box.minY() + kDrop);
    cairo_line_to(cairo, edge + inwards * kEnd, box.maxY());
    cairo_line_to(cairo, edge, box.maxY());
    cairo_line_to(cairo, edge + inwards * kNotch, (box.minY() + kDrop + box.maxY()) / 2);
    cairo_close_path(cairo);
    use(cairo, kFold);
    cairo_fill_preserve(cairo);
    use(cairo, kInk);
    cairo_set_line_width(cairo, 2.5);
    cairo_stroke(cairo);
  }
  const Rect front(box.minX() + 18, box.minY(), box.size.width - 36, box.size.height - 5);
  panel(cairo, front, 5, kRibbon, kInk, 2.5);
  roundedBox(cairo, Rect(front.minX() + 6, front.minY() + 5, front.size.width - 12, 10), 4);
  use(cairo, kWhite, 0.25);
  cairo_fill(cairo);
}

void button(cairo_t* cairo, const Rect& box, const std::string& text, const Paint& fill, bool pressed) {
  Rect face = box;
  if (pressed) face.origin.y += 2;
  panel(cairo, face, 12, fill, kInk, 2.5);
  if (!pressed) {
    roundedBox(cairo, Rect(face.minX() + 7, face.minY() + 5, face.size.width - 14, face.size.height * 0.32f),
               6);
    use(cairo, kWhite, 0.35);
    cairo_fill(cairo);
  }
  Font font{16, true};
  while (font.size > 9 && measure(text, font, 0).width > face.size.width - 14) --font.size;
  write(cairo, text, font, face, kWhite, true);
}

}  // namespace

// A picture painted with vectors. `draw` paints it again only when its size or `key` has changed; `key`
// stands for what the picture shows.
class Overlay::Picture {
 public:
  ~Picture() { SDL_DestroyTexture(texture_); }

  // `place` is in points from the upper left corner of the design area.
  void draw(EngineHost& engine, const std::string& key, const Rect& place,
            const std::function<void(cairo_t*)>& paint, double angle = 0, Uint8 alpha = 255) {
    Fit fit(engine.frameSize(), engine.designSize());
    float scale = fit.scale;
    int width = static_cast<int>(std::ceil(place.size.width * scale));
    int height = static_cast<int>(std::ceil(place.size.height * scale));
    if (width < 1 || height < 1) return;
    SDL_Renderer* renderer = engine.renderer();
    if (key != key_ || width != width_ || height != height_) {
      key_ = key;
      width_ = width;
      height_ = height;
      repaint(renderer, scale, paint);
    }
    if (!texture_) return;
    SDL_SetTextureAlphaMod(texture_, alpha);
    SDL_SetTextureColorMod(texture_, alpha, alpha, alpha);
    SDL_FRect target{fit.margin.x + place.minX() * scale, fit.margin.y + place.minY() * scale,
                     static_cast<float>(width), static_cast<float>(height)};
    SDL_RenderCopyExF(renderer, texture_, nullptr, &target, angle, nullptr, SDL_FLIP_NONE);
  }

 private:
  void repaint(SDL_Renderer* renderer, float scale, const std::function<void(cairo_t*)>& paint) {
    SDL_DestroyTexture(texture_);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width_, height_);
    cairo_t* cairo = cairo_create(surface);
    cairo_scale(cairo, scale, scale);
    paint(cairo);
    cairo_destroy(cairo);
    cairo_surface_flush(surface);
    texture_ =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width_, height_);
    SDL_UpdateTexture(texture_, nullptr, cairo_image_surface_get_data(surface),
                      cairo_image_surface_get_stride(surface));
    cairo_surface_destroy(surface);
    // The picture's colours are already multiplied with their alpha.
    SDL_SetTextureBlendMode(
        texture_, SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                             SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                             SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
  }

  SDL_Texture* texture_ = nullptr;
  std::string key_;
  int width_ = 0, height_ = 0;
};

Overlay::Overlay(EngineHost& engine) : engine_(engine) {
  for (auto* picture : {&questionPicture_, &wheelPicture_, &barPicture_, &toastPicture_, &buttonPicture_}) {
    *picture = std::make_unique<Picture>();
  }
}

Overlay::~Overlay() = default;

void Overlay::close() {
  for (auto* picture : {&questionPicture_, &wheelPicture_, &barPicture_, &toastPicture_, &buttonPicture_}) {
    picture->reset();
  }
}

void Overlay::showWheel(bool shown) {
  if (shown && !wheel_) wheelTime_ = 0;
  wheel_ = shown;
}

void Overlay::showBar(bool shown) {
  bar_ = shown;
  percent_ = 0;
}

// Redraws, since the game may load for long within one frame. Each redraw waits for the display, so redrawing
// for every value would slow the loading down.
void Overlay::setBar(int percent) {
  constexpr uint64_t kDrawEvery = 100;  // milliseconds
  percent = std::clamp(percent, 0, 100);
  if (!bar_ || percent == percent_) return;
  percent_ = percent;
  const uint64_t now = SDL_GetTicks64();
  if (now - barDrawn_ < kDrawEvery) return;
  engine_.redraw();
  barDrawn_ = SDL_GetTicks64();
}

void Overlay::showToast(const std::string& text) {
  if (text.empty() || (!toasts_.empty() && toasts_.back() == text)) return;
  toasts_.push_back(text);
  if (toasts_.size() == 1) toastTime_ = 0;
}

void Overlay::ask(Question question) {
  questions_.push_back(std::move(question));
  if (questions_.size() == 1) openQuestion();
}

void Overlay::openQuestion() {
  unseen_ = kTimeToSee;
  pressed_ = -1;
  key_ = 0;
  bool typing = !questions_.empty() && questions_.front().asksText;
  if (typing && !SDL_IsTextInputActive()) {
    SDL_StartTextInput();
    startedInput_ = true;
  } else if (!typing && startedInput_) {
    SDL_StopTextInput();
    startedInput_ = false;
  }
}

void Overlay::choose(int button) {
  Question question = std::move(questions_.front());
  question.input += std::exchange(draft_, {});
  questions_.pop_front();
  openQuestion();
  if (!question.answer) return;
  engine_.post([question = std::move(question), button] { question.answer(button, question.input); });
}

void Overlay::showButton(const Point& center, std::function<void()> press) {
  button_ = center;
  press_ = std::move(press);
}

void Overlay::hideButton() { press_ = nullptr; }

void Overlay::update(float elapsed) {
  time_ += elapsed;
  unseen_ -= elapsed;
  if (wheel_) wheelTime_ += elapsed;
  if (toasts_.empty()) return;
  toastTime_ += elapsed;
  if (toastTime_ < kToastSeconds) return;
  toasts_.pop_front();
  toastTime_ = 0;
}

// --- Places

Overlay::Place Overlay::layOut(const Question& question) const {
  Place place;
  float inner = kPanelWidth - 2 * kMargin;
  place.size.width = kPanelWidth;
  place.textTop = question.title.empty() ? kMargin : kTitleHeight + 16;
  float y = place.textTop;
  if (!question.text.empty()) y += measure(question.text, {16, false}, inner).height + 16;
  if (question.asksText) {
    place.input = Rect(kMargin + 20, y, inner - 40, kInputHeight);
    y += kInputHeight + 18;
  }
  float count = static_cast<float>(question.buttons.size());
  float width = std::min(150.0f, (inner - 12 * (count - 1)) / count);
  float x = (kPanelWidth - width * count - 12 * (count - 1)) / 2;
  for (size_t i = 0; i < question.buttons.size(); ++i, x += width + 12) {
    place.buttons.emplace_back(x, y, width, kButtonHeight);
  }
  if (readsFromRight()) std::reverse(place.buttons.begin(), place.buttons.end());
  place.size.height = y + kButtonHeight + kMargin;
  return place;
}

Point Overlay::corner(const Size& size) const {
  Size design = engine_.designSize();
  return {(design.width - size.width) / 2, std::max(0.0f, (design.height - size.height) / 2)};
}

Rect Overlay::toWorld(const Rect& part, const Size& panel) const {
  Point at = corner(panel);
  float top = engine_.designSize().height - at.y - part.minY();
  return {at.x + part.minX(), top - part.size.height, part.size.width, part.size.height};
}

Point Overlay::toWorld(float x, float y) const {
  return Fit(getWindowSize(engine_.window()), engine_.designSize()).toWorld({x, y});
}

int Overlay::buttonAt(const Point& point) const {
  if (questions_.empty()) return -1;
  Place place = layOut(questions_.front());
  for (size_t i = 0; i < place.buttons.size(); ++i) {
    if (toWorld(place.buttons[i], place.size).contains(point)) return static_cast<int>(i);
  }
  return -1;
}

std::vector<SceneItem> Overlay::items() const {
  std::vector<SceneItem> items;
  auto add = [&](const char* type, const std::string& text, const Rect& box, bool touchable) {
    items.push_back({type, "", text, -1, 1, box, box, true, true, touchable});
  };
  if (press_) add("PlatformButton", "", Rect(button_.x - 22, button_.y - 22, 44, 44), true);
  if (bar_) add("PlatformBar", std::to_string(percent_) + " %", Rect(), false);
  if (!toasts_.empty()) add("PlatformToast", toasts_.front(), Rect(), false);
  if (wheel_) add("PlatformWheel", "", Rect({}, engine_.designSize()), false);
  if (!questions_.empty()) {
    const Question& question = questions_.front();
    Place place = layOut(question);
    Rect panel = toWorld(Rect({}, place.size), place.size);
    if (!question.title.empty()) add("PlatformTitle", question.title, panel, false);
    if (!question.text.empty()) add("PlatformText", question.text, panel, false);
    if (question.asksText) add("PlatformInput", question.input, toWorld(place.input, place.size), false);
    for (size_t i = 0; i < question.buttons.size(); ++i) {
      add("PlatformButton", question.buttons[i], toWorld(place.buttons[i], place.size), true);
    }
  }
  return items;
}

// --- Input

bool Overlay::press(const Point& point, bool down) {
  if (down && unseen_ > 0) return true;
  bool onButton = press_ && !isModal() && point.distance(button_) <= kButtonSize / 2;
  if (onButton) {
    if (!down) engine_.post(press_);
    return true;
  }
  int hit = buttonAt(point);
  if (down) {
    pressed_ = hit;
  } else {
    int chosen = hit == pressed_ ? hit : -1;
    pressed_ = -1;
    if (chosen >= 0) choose(chosen);
  }
  return isModal();
}

std::string& Question::edit() {
  if (std::exchange(isProposed, false)) input.clear();
  return input;
}

bool Overlay::handleKey(int key, bool down) {
  if (questions_.empty()) return false;
  Question& question = questions_.front();
  if (down && key == SDLK_BACKSPACE) Utf8::popBack(question.edit());
  // A key that went down before the question opened, such as Enter at the end of a text, does not answer the
  // question.
  if (down) key_ = key;
  if (down || std::exchange(key_, 0) != key) return true;
  if (key == SDLK_RETURN || key == SDLK_KP_ENTER) choose(0);
  if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) choose(static_cast<int>(question.buttons.size()) - 1);
  return true;
}

bool Overlay::handleEvent(const SDL_Event& event) {
  int64_t finger = kTouchMouse;
  Point point;
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.which == SDL_TOUCH_MOUSEID) return isModal();
      point = toWorld(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP: {
      Size window = getWindowSize(engine_.window());
      point = toWorld(event.tfinger.x * window.width, event.tfinger.y * window.height);
      finger = event.tfinger.fingerId;
      break;
    }
    case SDL_MOUSEMOTION:
      return isModal() && !passed_.count(kTouchMouse);
    case SDL_FINGERMOTION:
      return isModal() && !passed_.count(event.tfinger.fingerId);
    case SDL_MOUSEWHEEL:
      return isModal();
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return handleKey(event.key.keysym.sym, event.type == SDL_KEYDOWN);
    case SDL_TEXTEDITING:
    case SDL_TEXTEDITING_EXT:
      if (questions_.empty()) return isModal();
      draft_ = event.type == SDL_TEXTEDITING ? event.edit.text : event.editExt.text;
      if (!draft_.empty()) questions_.front().edit();
      return isModal();
    case SDL_TEXTINPUT:
      draft_.clear();
      if (!questions_.empty() && questions_.front().asksText) {
        std::string text = event.text.text;
        std::erase_if(text, [](unsigned char c) { return c < ' '; });
        std::string& input = questions_.front().edit();
        if (input.size() < Question::kLongestInput) input += text;
      }
      return isModal();
    default:
      return false;
  }
  bool down = event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
  if (!down && passed_.erase(finger)) return false;
  if (press(point, down)) return true;
  if (down) passed_.insert(finger);
  return false;
}

// --- Drawing

void Overlay::draw() {
  if (!questionPicture_) return;
  if (bar_) drawBar();
  if (press_) drawButton();
  // An open question hides the wheel.
  if (!questions_.empty()) {
    drawQuestion();
  } else if (wheel_ && wheelTime_ > kWheelDelay) {
    drawWheel();
  }
  if (!toasts_.empty()) drawToast();
}

static void dim(SDL_Renderer* renderer, Uint8 alpha) {
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
  SDL_SetRenderDrawColor(renderer, 30, 20, 8, alpha);
  SDL_RenderFillRect(renderer, nullptr);
}

void Overlay::drawQuestion() {
  const Question& question = questions_.front();
  Place place = layOut(question);
  dim(engine_.renderer(), 120);
  bool cursor = question.asksText && std::fmod(time_, 1.0f) < 0.5f;
  std::string key = question.title + '\n' + question.text + '\n' + question.input + draft_ + '\n' +
                    std::to_string(pressed_) + (cursor ? "|" : "") + std::to_string(question.buttons.size());
  for (const std::string& label : question.buttons) key += '\n' + label;
  questionPicture_->draw(engine_, key, Rect(corner(place.size), place.size), [&](cairo_t* cairo) {
    Rect whole({}, place.size);
    const float top = question.title.empty() ? 0 : kTitleHeight / 2;
    panel(cairo, Rect(0, top, whole.size.width, whole.size.height - top), 22, kWood, kInk, 3);
    panel(cairo, Rect(9, top + 9, whole.size.width - 18, whole.size.height - top - 18), 14, kCream, kEdge, 2);
    if (!question.title.empty()) {
      const Font font{22, true};
      const float width = std::min(measure(question.title, font, 0).width + 90, kPanelWidth);
      const Rect box((kPanelWidth - width) / 2, 0, width, kTitleHeight);
      ribbon(cairo, box);
      write(cairo, question.title, font, Rect(0, -2, kPanelWidth, kTitleHeight), kGold, true);
    }
    float inner = kPanelWidth - 2 * kMargin;
    float height = question.text.empty() ? 0 : measure(question.text, {16, false}, inner).height;
    write(cairo, question.text, {16, false}, Rect(kMargin, place.textTop, inner, height), kInk, false);
    if (question.asksText) {
      panel(cairo, place.input, 10, kWhite, kEdge, 2);
      const bool selected = question.isProposed && !question.input.empty();  // what is typed replaces it
      // This space is about as wide as the cursor, so that the text hardly moves while it blinks.
      const std::string text =
          selected ? question.input : question.input + draft_ + (cursor ? "|" : "\u2007");
      const float whole = measure(text, {17, false}, 0).width;
      const float width = std::min(whole, place.input.size.width - 16);
      const Font font{17 * width / whole, false};  // a long name is written smaller
      if (selected) {
        const float left = place.input.minX() + (place.input.size.width - width) / 2;
        roundedBox(cairo, Rect(left, place.input.minY() + 7, width, place.input.size.height - 14), 3);
        use(cairo, kGold);
        cairo_fill(cairo);
      }
      write(cairo, text, font, place.input, kInk, false);
      // An input method shows its suggestions below the end of the text.
      const Rect field = toWorld(place.input, place.size);
      const float end = (field.size.width + width) / 2;
      const Fit fit(getWindowSize(engine_.window()), engine_.designSize());
      const Point top = fit.toFrame({field.minX() + end, field.maxY()});
      const SDL_Rect box{static_cast<int>(top.x), static_cast<int>(top.y), 1,
                         static_cast<int>(field.size.height * fit.scale)};
      SDL_SetTextInputRect(&box);
    }
    for (size_t i = 0; i < place.buttons.size(); ++i) {
      bool last = i > 0 && i + 1 == place.buttons.size();
      button(cairo, place.buttons[i], question.buttons[i], last ? kLater : kGo,
             pressed_ == static_cast<int>(i));
    }
  });
}

void Overlay::drawWheel() {
  float visible = std::min(1.0f, (wheelTime_ - kWheelDelay) / 0.2f);
  dim(engine_.renderer(), static_cast<Uint8>(70 * visible));
  Size size{72, 72};
  int step = static_cast<int>(time_ * 12) % 12;
  wheelPicture_->draw(
      engine_, "wheel", Rect(corner(size), size),
      [](cairo_t* cairo) {
        panel(cairo, Rect(0, 0, 72, 72), 36, kCream, kInk, 3);
        for (int i = 0; i < 12; ++i) {
          double angle = i * M_PI / 6;
          cairo_arc(cairo, 36 + 22 * std::cos(angle), 36 + 22 * std::sin(angle), 1.8 + i * 0.22, 0, 2 * M_PI);
          use(cairo, kWood, 0.15 + i * 0.077);
          cairo_fill(cairo);
        }
      },
      step * 30, static_cast<Uint8>(255 * visible));
}

void Overlay::drawBar() {
  Size size{420, 28}, design = engine_.designSize();
  Rect place((design.width - size.width) / 2, design.height - 40, size.width, size.height);
  barPicture_->draw(engine_, std::to_string(percent_), place, [&](cairo_t* cairo) {
    panel(cairo, Rect({}, size), 15, kCard, kInk, 3);
    float width = (size.width - 12) * static_cast<float>(percent_) / 100;
    const float left = readsFromRight() ? size.width - 6 - width : 6;
    if (width >= 18) {
      roundedBox(cairo, Rect(left, 6, width, size.height - 12), 8);
      use(cairo, kGo);
      cairo_fill(cairo);
      roundedBox(cairo, Rect(left + 5, 8, std::max(0.0f, width - 10), 5), 2.5);
      use(cairo, kWhite, 0.4);
      cairo_fill(cairo);
    }
    write(cairo, std::to_string(percent_) + " %", {14, true}, Rect({}, size), kInk, false);
  });
}

void Overlay::drawToast() {
  const std::string& text = toasts_.front();
  Font font{15, true};
  Size words = measure(text, font, 0);
  // Leaves some room, since letters come out slightly wider at some sizes of the window.
  float inner = std::min(words.width * 1.05f + 2, 460.0f);
  Size size{inner + 36, measure(text, font, inner).height + 16}, design = engine_.designSize();
  float left = kToastSeconds - toastTime_;
  float visible = std::clamp(std::min(toastTime_, left) / 0.2f, 0.0f, 1.0f);
  Rect place((design.width - size.width) / 2, design.height - 16 - size.height, size.width, size.height);
  toastPicture_->draw(
      engine_, text, place,
      [&](cairo_t* cairo) {
        roundedBox(cairo, Rect({}, size), 18);
        use(cairo, kInk, 0.9);
        cairo_fill(cairo);
        write(cairo, text, font, Rect(18, 0, inner, size.height), kCream, false);
      },
      0, static_cast<Uint8>(255 * visible));
}

void Overlay::drawButton() {
  Rect place(button_.x - kButtonSize / 2, engine_.designSize().height - button_.y - kButtonSize / 2,
             kButtonSize, kButtonSize);
  buttonPicture_->draw(engine_, "button", place, [](cairo_t* cairo) {
    panel(cairo, Rect(0, 0, kButtonSize, kButtonSize), kButtonSize / 2, rgb(0x4f9fd0), kInk, 2.5);
    write(cairo, "★", {22, true}, Rect(0, -2, kButtonSize, kButtonSize), kWhite, true);
  });
}
