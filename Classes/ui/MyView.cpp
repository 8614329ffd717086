#include "ui/MyView.h"

#include <algorithm>
#include <string_view>

#include "core/Contract.h"
#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/Languages.h"
#include "core/MyUtil.h"
#include "data/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/graphics/RenderTarget.h"

namespace {

constexpr float kTextSize = 24;
constexpr int kStyledTag = 55;

template <class T>
T* place(Node* parent, T* node, const Point& anchor, const Point& position, int z = 0, int tag = -1) {
  if (!node) return nullptr;
  node->setAnchorPoint(anchor);
  node->setPosition(position);
  if (parent) parent->addChild(node, z, tag >= 0 ? tag : node->getTag());
  return node;
}

std::string numberText(int64_t value, bool separators) {
  return separators ? MyUtil::commify(value) : std::to_string(value);
}

std::string fractionText(int64_t first, int64_t second, bool separators) {
  return numberText(first, separators) + "/" + numberText(second, separators);
}

std::string iconText(const char* glyph, int64_t value, bool separators) {
  return std::string(glyph) + "^" + numberText(value, separators);
}

std::string clockText(int64_t seconds) { return "A^" + MyUtil::secToTimeBMFont(seconds); }

constexpr std::string_view kUnits = "dhms";

// Turns the time "1h^05m" into "m05^h1", for languages that are read from right to left. MyView.h explains
// the signs in these texts.
std::string turnedTime(const std::string& text) {
  std::string turned;
  for (size_t start = 0, end; start < text.size(); start = end + 1) {
    end = std::min(text.find('^', start), text.size());
    std::string part = text.substr(start, end - start);
    if (!part.empty() && kUnits.find(part.back()) != kUnits.npos)
      std::rotate(part.begin(), part.end() - 1, part.end());
    turned = turned.empty() ? part : part + "^" + turned;
  }
  return turned;
}

// For languages that are read from right to left, turns "B^100" (100 with the icon of gold) into "100^B".
std::string inReadingOrder(const std::string& text) {
  if (!isRightToLeft(LanguageUtil::Instance().getCurrentLanguageType())) return text;
  const auto isIcon = [](char c) { return c == '*' || (c >= 'A' && c <= 'Z'); };
  std::string turned;
  for (size_t start = 0, end; start < text.size(); start = end) {
    end = start + 1;
    while (end < text.size() && !isIcon(text[end])) ++end;
    std::string part = text.substr(start, end - start);
    const std::string gap = part.substr(part.find_last_not_of('^') + 1);  // before the next icon
    part.resize(part.size() - gap.size());
    const bool turns = part.size() > 2 && part[1] == '^' && isIcon(part[0]);
    std::string number = turns ? part.substr(2) : part;
    if (number.find_first_of(kUnits) != number.npos) number = turnedTime(number);
    turned = gap + (turns ? number + "^" + part[0] : number) + turned;
  }
  return turned;
}

// Moves N, which stands for the word "level", behind the number, as in the Hungarian "3. szint".
std::string withLevelBehind(const std::string& text) {
  const size_t sign = text.find("N^");
  if (sign == text.npos) return text;
  const size_t end = std::min(text.find_first_not_of("0123456789", sign + 2), text.size());
  return text.substr(0, sign) + text.substr(sign + 2, end - sign - 2) + "N" + text.substr(end);
}

// Replaces d, h, m, s and N by the units of time and the word "level" in the player's language.
std::string inSigns(const std::string& text) {
  const int number = LanguageUtil::Instance().getCurrentLanguageType();
  const Language& language = languageOf(number);
  std::string signs;
  size_t unit = kUnits.npos;
  for (char sign : inReadingOrder(*language.level == '.' ? withLevelBehind(text) : text)) {
    if (sign == '^' && unit != kUnits.npos && !*language.timeGap) continue;
    unit = kUnits.find(sign);
    if (unit != kUnits.npos) {
      signs += language.timeUnits[unit];
    } else {
      signs += sign == 'N' ? Utf8::fromUtf16({levelSign(number)}) : std::string(1, sign);
    }
  }
  return signs;
}

BitmapLabel* bitmapLabel(const std::string& font, const std::string& text) {
  const bool named = font.starts_with("fonts/");
  return BitmapLabel::create(named ? DownFileUtils::Instance().getFluidFullPath(font) : font, inSigns(text));
}

int update(BitmapLabel* label, const std::string& text) {
  label->setString(inSigns(text));
  return static_cast<int>(label->getContentSize().width);
}

}  // namespace

// --- Texts

Label* MyView::createSLabel(Node* parent, const std::string& text, const std::string& font, float fontSize,
                            const Point& anchor, const Point& position, const Size& room) {
  return createMLabel(parent, text, {}, HAlign::Left, font, fontSize, anchor, position, room);
}

Label* MyView::createSLabel(Node* parent, const std::string& text, const Point& anchor,
                            const Point& position) {
  return createSLabel(parent, text, kTextFont, kTextSize, anchor, position);
}

Label* MyView::createNickname(Node* parent, const std::string& nickname, float fontSize, const Point& anchor,
                              const Point& position, float width) {
  constexpr int kLetters = 6;
  Label* label =
      createSLabel(parent, MyUtil::Utf8Ellipse(nickname, kLetters), kTextFont, fontSize, anchor, position);
  if (label) cutLabel(label, {width, 2 * fontSize});
  return label;
}

Label* MyView::createMLabel(Node* parent, const std::string& text, const Size& box, HAlign alignment,
                            const std::string& font, float fontSize, const Point& anchor,
                            const Point& position, const Size& room) {
  Label* label = Label::create(text, font, fontSize, box, alignment, VAlign::Top);
  if (label) label->setTextColor(kInk);
  if (label && room.width > 0) fitLabel(label, room);
  return place(parent, label, anchor, position);
}

Label* MyView::createMLabel(Node* parent, const std::string& text, const Size& box, HAlign alignment,
                            const Point& anchor, const Point& position) {
  return createMLabel(parent, text, box, alignment, kTextFont, kTextSize, anchor, position);
}

BitmapLabel* MyView::createBMSLabel(Node* parent, const std::string& text, const std::string& font,
                                    const Point& anchor, const Point& position) {
  return place(parent, bitmapLabel(font, text), anchor, position);
}

// --- Numbers

BitmapLabel* MyView::createNumber(int64_t value, const std::string& font, bool separators) {
  return bitmapLabel(font, numberText(value, separators));
}

BitmapLabel* MyView::createNumberPercent(int value, const std::string& font) {
  return bitmapLabel(font, std::to_string(value) + "%");
}

BitmapLabel* MyView::createNumberFraction(int64_t first, int64_t second, const std::string& font,
                                          bool separators) {
  return bitmapLabel(font, fractionText(first, second, separators));
}

BitmapLabel* MyView::createNumberWithIcon(const char* glyph, int64_t value, const std::string& font,
                                          bool separators) {
  return bitmapLabel(font, iconText(glyph, value, separators));
}

BitmapLabel* MyView::createTime(int64_t seconds, const std::string& font) {
  return bitmapLabel(font, MyUtil::secToTimeBMFont(seconds));
}

BitmapLabel* MyView::createTimeWithIcon(int64_t seconds, const std::string& font) {
  return bitmapLabel(font, clockText(seconds));
}

// Numbers with a plus or minus sign get thousands separators only when updated, not when created.
#define NUMBER_WITH_ICON(create, updateIt, glyph, separatorsFirst, separatorsLater) \
  BitmapLabel* MyView::create(int64_t value, const std::string& font) {             \
    return createNumberWithIcon(glyph, value, font, separatorsFirst);               \
  }                                                                                 \
  int MyView::updateIt(BitmapLabel* label, int64_t value) {                         \
    return updateNumberWithIcon(label, glyph, value, separatorsLater);              \
  }

NUMBER_WITH_ICON(createNumberWithIconGold, updateNumberWithIconGold, "B", true, true)
NUMBER_WITH_ICON(createNumberWithIconCoupon, updateNumberWithCoupon, "C", true, true)
NUMBER_WITH_ICON(createNumberWithIconCash, updateNumberWithCash, "E", true, true)
NUMBER_WITH_ICON(createNumberWithIconLevel, updateNumberWithLevel, "N", false, false)
NUMBER_WITH_ICON(createNumberWithIconPlus, updateNumberWithPlus, "+", false, true)
NUMBER_WITH_ICON(createNumberWithIconMinus, updateNumberWithMinus, "-", false, true)
NUMBER_WITH_ICON(createNumberWithIconMulti, updateNumberWithMulti, "*", true, true)
NUMBER_WITH_ICON(createNumberWithIconXp, updateNumberWithXp, "F", true, true)
#undef NUMBER_WITH_ICON

int MyView::updateNumber(BitmapLabel* label, int value, bool separators) {
  return update(label, numberText(value, separators));
}

int MyView::updateNumber(BitmapLabel* label, int64_t value, bool separators) {
  return update(label, numberText(value, separators));
}

int MyView::updateNumber(BitmapLabel* label, double value, bool unused) {
  return update(label, fmtStr("%.02f", value));
}

int MyView::updateNumber(BitmapLabel* label, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::string text = vfmtStr(format, arguments);
  va_end(arguments);
  return update(label, text);
}

void MyView::fitNumber(BitmapLabel* label, float width) {
  const float wide = label->getContentSize().width;
  label->setScale(wide > width && width > 0 ? width / wide : 1);
}

int MyView::updateNumberPercent(BitmapLabel* label, int value) {
  return update(label, std::to_string(value) + "%");
}

int MyView::updateNumberFraction(BitmapLabel* label, int64_t first, int64_t second, bool separators) {
  return update(label, fractionText(first, second, separators));
}

int MyView::updateNumberWithIcon(BitmapLabel* label, const char* glyph, int64_t value, bool separators) {
  return update(label, iconText(glyph, value, separators));
}

int MyView::updateTime(BitmapLabel* label, int64_t seconds) {
  return update(label, MyUtil::secToTimeBMFont(seconds));
}

int MyView::updateTimeWithIcon(BitmapLabel* label, int64_t seconds) {
  return update(label, clockText(seconds));
}

BitmapLabel* MyView::createNumber(Node* parent, int64_t value, const std::string& font, const Point& anchor,
                                  const Point& position, bool separators) {
  return createBMSLabel(parent, numberText(value, separators), font, anchor, position);
}

BitmapLabel* MyView::createNumber(Node* parent, const std::string& font, const Point& anchor,
                                  const Point& position, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::string text = vfmtStr(format, arguments);
  va_end(arguments);
  return createBMSLabel(parent, text, font, anchor, position);
}

BitmapLabel* MyView::createNumber(Node* parent, const std::string& font, const char* format, int value,
                                  const Point& anchor, const Point& position, bool separators) {
  if (separators) return createNumber(parent, value, font, anchor, position, true);
  return createNumber(parent, font, anchor, position, format, value);
}

// --- Sprites

Sprite* MyView::createSharedSprite(Node* parent, const char* frame, const Point& position) {
  return createSharedSprite(parent, frame, kCentre, position);
}

Sprite* MyView::createSharedSprite(Node* parent, const char* frame, const Point& anchor,
                                   const Point& position, int z, int tag) {
  return place(parent, Sprite::createWithFrame(frame), anchor, position, z, tag);
}

LabelSprite* MyView::createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                        const char* font, float fontSize, const Point& position) {
  return createSharedSprite(parent, frame, text, font, fontSize, kCentre, position);
}

LabelSprite* MyView::createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                        const char* font, float fontSize, const Point& anchor,
                                        const Point& position, int z, int tag) {
  return place(parent, LabelSprite::createWithSpriteFrameName(frame, text, font, fontSize), anchor, position,
               z, tag);
}

LabelSprite* MyView::createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                        cFontDefinition* style, const Point& position) {
  return createSharedSprite(parent, frame, text, style, kCentre, position);
}

LabelSprite* MyView::createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                        cFontDefinition* style, const Point& anchor, const Point& position,
                                        int z, int tag) {
  LabelSprite* sprite = LabelSprite::createWithSpriteFrameName(frame, text, style);
  if (sprite) sprite->setTag(kStyledTag);
  return place(parent, sprite, anchor, position, z, tag);
}

// --- Helpers

void MyView::addChildNode(Node* parent, Node* node, const Point& position) {
  place(parent, node, kCentre, position);
}

void MyView::addChildNode(Node* parent, Node* node, const Point& anchor, const Point& position) {
  place(parent, node, anchor, position);
}

void MyView::AddSpriteFramesWithFile(const std::string& plist) { SpriteFrameCache::instance().add(plist); }

Point MyView::getRelativePosition(Node* from, const Point& point, Node* to) {
  return to->convertToNodeSpace(from->convertToWorldSpace(point));
}

Rect MyView::GetRectFromNode(Node* node) {
  Size size{node->getContentSize().width * node->getScaleX(),
            node->getContentSize().height * node->getScaleY()};
  return {node->getPosition() - Point{size.width / 2, size.height / 2}, size};
}

Rect MyView::GetViewRect(ScrollView* view) { return {view->getPosition(), view->getViewSize()}; }

bool MyView::containsTouch(Node* sprite, Touch* touch, bool pixelPrecise) {
  if (!sprite->containsWorldPoint(touch->getLocation())) return false;
  if (!pixelPrecise) return true;
  if (!hitsPixel(sprite, touch->getLocation())) return false;
  logLine("objectTouched");
  return true;
}

// --- Menu items

namespace {

struct Frames {
  std::string normal, selected, disabled;

  explicit Frames(const ButtonLook& look) {
    auto whole = [](const char* name) { return std::string(name ? name : ""); };
    if (!look.frame) {
      normal = whole(look.normal);
      selected = whole(look.selected);
      disabled = whole(look.disabled);
      return;
    }
    auto found = [&](std::initializer_list<const char*> endings) -> std::string {
      for (const char* ending : endings) {
        const std::string name = look.frame + std::string(ending) + ".png";
        if (SpriteFrameCache::instance().has(name)) return name;
      }
      return {};
    };
    normal = look.frame + std::string(".png");
    selected = found({"_p", "_pressed"});
    disabled = found({"_d", "_inactive"});
  }
};

constexpr Color kPaleRim{141, 130, 115};  // around the caption of a disabled button
float rimOf(float fontSize) { return fontSize > 15 ? 2 : 1; }

void dressCaption(LabelSprite* sprite, bool isOff) {
  constexpr Color kPale{240, 235, 226};
  sprite->setFontName(kCaptionFont);
  sprite->regulateFontSize();
  sprite->setFontFillColor(isOff ? kPale : Color{255, 255, 255});
  sprite->enableStroke(isOff ? kPaleRim : kInk, rimOf(sprite->getLabel()->getFontSize()));
}

Node* buttonPicture(const std::string& frame, const ButtonLook& look, bool isOff = false) {
  if (frame.empty()) return nullptr;
  if (look.text.empty() && !look.style) return Sprite::createWithFrame(frame);
  cFontDefinition* style = look.style ? look.style : LabelTypeManager::Instance()->labelType1;
  LabelSprite* sprite =
      LabelSprite::createWithSpriteFrameName(frame.c_str(), look.text, style, look.imageless, look.box);
  if (!sprite) return nullptr;
  sprite->setLabelPosition(look.label);
  if (!look.imageless) dressCaption(sprite, isOff);
  return sprite;
}

}  // namespace

MenuItem* MyView::createMenuItem(const ButtonLook& look, const ItemCallback& callback) {
  const Frames frames(look);
  MenuItem* item = MenuItem::create(buttonPicture(frames.normal, look), buttonPicture(frames.selected, look),
                                    buttonPicture(frames.disabled, look, true), callback);
  if (item && look.tag >= 0) item->setTag(look.tag);
  return item;
}

MenuItem* MyView::createEmptyItem(const Size& size, const ItemCallback& callback) {
  const ColorA unseen{150, 150, 150, 0};
  return MenuItem::create(ColorLayer::create(unseen, size.width, size.height),
                          ColorLayer::create(unseen, size.width, size.height), nullptr, callback);
}

namespace {

template <class Change>
void onPictures(MenuItem* item, Change change) {
  if (auto* toggle = dynamic_cast<ToggleItem*>(item)) {
    for (MenuItem* state : toggle->getItems()) onPictures(state, change);
  }
  for (Node* picture : {item->getNormalImage(), item->getSelectedImage(), item->getDisabledImage()}) {
    if (auto* sprite = dynamic_cast<LabelSprite*>(picture)) change(sprite);
  }
}

}  // namespace

void MyView::setLabelSpriteStroke(MenuItem* item, const Color& color, float size) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->enableStroke(color, size); });
}
void MyView::setLabelSpriteShadow(MenuItem* item, const Size& offset, float opacity, float blur) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->enableShadow(offset, opacity, blur); });
}
void MyView::setLabelSpriteFontColor(MenuItem* item, const Color& color) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->setFontColor(color); });
}
void MyView::setLabelSpriteRotation(MenuItem* item, float degrees) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->setRotation(degrees); });
}
void MyView::setLabelAncorPoint(MenuItem* item, const Point& anchor) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->setLabelAnchorPoint(anchor); });
}
void MyView::setLabelSpritePosition(MenuItem* item, const Point& position) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->setLabelPosition(position); });
}
void MyView::setLabelSpriteString(MenuItem* item, const std::string& text) {
  onPictures(item, [&](LabelSprite* sprite) { sprite->setString(text); });
}

void MyView::levelCaptions(const std::vector<MenuItem*>& row) {
  float least = 1000;
  for (MenuItem* item : row) {
    onPictures(item, [&](LabelSprite* s) { least = std::min(least, s->getLabel()->getFontSize()); });
  }
  for (MenuItem* item : row) {
    onPictures(item, [&](LabelSprite* sprite) {
      sprite->setFontSize(least);
      sprite->enableStroke(sprite == item->getDisabledImage() ? kPaleRim : kInk, rimOf(least));
    });
  }
}

ToggleItem* MyView::createCheckBox(const ItemCallback& callback) {
  return ToggleItem::create(
      {createMenuItem({.normal = "menu_checkbox_blank.png", .selected = "menu_checkbox_checked.png"}),
       createMenuItem({.normal = "menu_checkbox_checked.png", .selected = "menu_checkbox_checked.png"})},
      callback);
}

ToggleItem* MyView::createCheckBox(const char* first, const char* second, const std::string& text,
                                   cFontDefinition* style, const ItemCallback& callback, bool imageless,
                                   const Size& box, const Point& label) {
  ButtonLook look{.text = text, .style = style, .imageless = imageless, .box = box, .label = label};
  auto showing = [&](const char* picture) {
    look.normal = picture;
    return createMenuItem(look);
  };
  return ToggleItem::create({showing(second), showing(first)}, callback);
}

// --- Windows

namespace {

MenuItem* closeButton(int tag, const ItemCallback& callback, const Point& position) {
  MenuItem* item = MyView::createMenuItem(kCloseLook, callback);
  if (tag >= 0) item->setTag(tag);
  item->setAnchorPoint(1, 1);
  item->setPosition(position);
  return item;
}

}  // namespace

Sprite* MyView::createBaseWin(Node* parent, const char* frame, const Point& position, MenuItem** closeItem,
                              int tag, const ItemCallback& onClose) {
  Sprite* window = createSharedSprite(parent, frame, {0, 0}, position, 0, 0);
  if (!window || !closeItem) return window;
  const Size& size = window->getContentSize();
  *closeItem = closeButton(tag, onClose, position + Point{size.width + 32, size.height + 32});
  return window;
}

namespace {

Sprite* middleWindow(Node* parent, const char* frame, MenuItem** closeItem, int tag,
                     const ItemCallback& onClose) {
  Sprite* window = MyView::createBaseWin(parent, frame, {}, closeItem, tag, onClose);
  if (!window || !parent) return window;
  const Size &size = window->getContentSize(), &room = parent->getContentSize();
  const Point corner{(room.width - size.width) / 2, (room.height - size.height) / 2};
  window->setPosition(corner);
  if (closeItem) (*closeItem)->setPosition((*closeItem)->getPosition() + corner);
  return window;
}

}  // namespace

#define BASE_WINDOW(create, frame)                                                                   \
  Sprite* MyView::create(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose) { \
    return middleWindow(parent, frame, closeItem, tag, onClose);                                     \
  }
BASE_WINDOW(createWinYellow, "menutable_yellow.png")
BASE_WINDOW(createWinDarkYellow, "menutable_darkyellow.png")
BASE_WINDOW(createWinBlue, "menutable_blue.png")
BASE_WINDOW(createWinViolet, "option_table.png")
BASE_WINDOW(createWinPopupS, "popup_table.png")
BASE_WINDOW(createWinPopupL, "popup_table_with_btn.png")
#undef BASE_WINDOW

ColorLayer* MyView::createMenuBg(const Color& color, Node* table, Menu** menu, const ItemCallback& onClose) {
  ColorLayer* layer = ColorLayer::create(color);
  const Size& size = layer->getContentSize();
  if (table) place(layer, table, {0.5f, 1}, {size.width / 2, size.height});
  Menu* buttons = Menu::create({closeButton(-1, onClose, {size.width - 4, size.height - 4})});
  place(layer, buttons, {0, 0}, {0, 0});
  if (menu) *menu = buttons;
  return layer;
}

// --- Price buttons

namespace {

constexpr float kPriceMargin = 8;

struct PriceNumber {
  const char* font;
  Point anchor;
  Point position;
};

MenuItem* priced(MenuItem* item, const char* glyph, int64_t price, const PriceNumber& number,
                 const Point& anchor, const Point& position, int tag) {
  if (glyph) {
    BitmapLabel* label = MyView::createNumberWithIcon(glyph, price, number.font, true);
    if (label) MyView::fitNumber(label, item->getContentSize().width - 2 * kPriceMargin);
    place(item, label, number.anchor, number.position, 0, 0);
  }
  return place<MenuItem>(nullptr, item, anchor, position, 0, tag);
}

MenuItem* couponButton(const char* normal, const char* selected, int textNo, int64_t coupons,
                       const ItemCallback& callback, const Point& anchor, const Point& position, int tag) {
  MenuItem* item = MyView::createMenuItem({.normal = normal,
                                           .selected = selected,
                                           .text = DataManager::uiText(textNo),
                                           .style = LabelTypeManager::Instance()->labelType11,
                                           .box = {80, 20},
                                           .label = {47, 22},
                                           .tag = tag},
                                          callback);
  return priced(item, "C", coupons, {"fonts/numw_16x20.fnt", kCentre, {47, 46}}, anchor, position, tag);
}

}  // namespace

MenuItem* MyView::createCostButton79(int costType, int64_t cost, const ItemCallback& callback,
                                     const Point& anchor, const Point& position, int tag) {
  MenuItem* item = createMenuItem(
      {.normal = "couponbtn_s.png", .selected = "couponbtn_s_pressed.png", .tag = tag}, callback);
  const Size& size = item->getContentSize();
  const char* glyph = costType == CostType::Gold ? "B" : costType == CostType::Coupons ? "C" : nullptr;
  return priced(item, glyph, cost,
                {"fonts/numw_14x18.fnt", kCentre, {size.width / 2, (size.height - 4) / 2 + 4}}, anchor,
                position, tag);
}

MenuItem* MyView::createCouponButtonL(int64_t coupons, const ItemCallback& callback, const Point& anchor,
                                      const Point& position, int tag) {
  MenuItem* item = createMenuItem(
      {.normal = "couponbtn_l.png", .selected = "couponbtn_l_pressed.png", .tag = tag}, callback);
  const Size& size = item->getContentSize();
  return priced(item, "C", coupons, {"fonts/numw_14x18.fnt", {0, 0.5f}, {8, size.height / 2 + 5}}, anchor,
                position, tag);
}

MenuItem* MyView::createCouponButtonComplete(int64_t coupons, const ItemCallback& callback,
                                             const Point& anchor, const Point& position, int tag) {
  return couponButton("couponbtn_complete.png", "couponbtn_complete_pressed.png", 159, coupons, callback,
                      anchor, position, tag);
}

MenuItem* MyView::createCouponButtonSell(int64_t coupons, const ItemCallback& callback, const Point& anchor,
                                         const Point& position, int tag) {
  return couponButton("couponbtn_sell.png", "couponbtn_sell_pressed.png", 161, coupons, callback, anchor,
                      position, tag);
}
