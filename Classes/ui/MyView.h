// Makes the common parts of screens: labels, numbers, sprites, menu items, windows and price buttons. Adds
// the new node to `parent`, unless that is null. The caller puts menu items into a menu.
#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"
#include "engine/ui/Menu.h"
#include "engine/ui/ScrollView.h"
#include "ui/LabelSprite.h"

// The look of a button. Set only the fields that you need:
//   MyView::createMenuItem({.frame = "popup_btn_ok", .text = "Go", .tag = 1}, {this, &Shop::onGo})
struct ButtonLook {
  // "x" stands for "x.png", pressed "x_p.png" or "x_pressed.png", disabled "x_d.png" or "x_inactive.png".
  const char* frame = nullptr;
  const char *normal = nullptr, *selected = nullptr, *disabled = nullptr;  // whole names, instead of `frame`
  std::string text;
  cFontDefinition* style = nullptr;  // null means labelType1
  bool imageless = false;            // no picture, only the text in the colour of `style`
  Size box;                          // the text shrinks to fit into it; (0, 0) is the whole picture
  Point label;                       // the text's position; (0, 0) is the middle
  int tag = -1;
};

inline const ButtonLook kCloseLook{.normal = "share_btn_close.png",
                                   .selected = "share_btn_close_pressed.png"};

constexpr Point kCentre{0.5f, 0.5f};  // an anchor
constexpr Color kTitleColor{251, 214, 110};

class MyView {
 public:
  // --- Texts

  // One line of dark text, which shrinks to fit into `room`, if given.
  static Label* createSLabel(Node* parent, const std::string& text, const std::string& font, float fontSize,
                             const Point& anchor, const Point& position, const Size& room = {});
  static Label* createSLabel(Node* parent, const std::string& text, const Point& anchor,
                             const Point& position);
  // Cuts off the end of a long nickname.
  static Label* createNickname(Node* parent, const std::string& nickname, float fontSize, const Point& anchor,
                               const Point& position, float width);
  static Label* createMLabel(Node* parent, const std::string& text, const Size& box, HAlign alignment,
                             const std::string& font, float fontSize, const Point& anchor,
                             const Point& position, const Size& room = {});
  static Label* createMLabel(Node* parent, const std::string& text, const Size& box, HAlign alignment,
                             const Point& anchor, const Point& position);
  static BitmapLabel* createBMSLabel(Node* parent, const std::string& text, const std::string& font,
                                     const Point& anchor, const Point& position);

  // --- Numbers in the number fonts

  // `font` is a path such as "fonts/numw_14x18.fnt". White fonts: numw_14x18, numw_16x20, numw_22x30, and
  // numwb_14x18 with a thick outline. Dark fonts: numb_10x14, numb_13x20, numb_object. Gold: numy_18x26.
  //
  // Besides digits and , - / % . + $ a text can have these signs:
  //   * is shown as ×, ^ as a small gap, N as the word for level, and d h m s as the units of time.
  //   Other letters are shown as pictures: A clock, B gold, C coupon, E cash, F experience, G pollution,
  //   H purification, I popularity, J stove, K buffet, M crew, O ordering, P eating.
  static BitmapLabel* createNumber(int64_t value, const std::string& font, bool separators);
  static BitmapLabel* createNumberPercent(int value, const std::string& font);
  static BitmapLabel* createNumberFraction(int64_t first, int64_t second, const std::string& font,
                                           bool separators);
  static BitmapLabel* createNumberWithIcon(const char* glyph, int64_t value, const std::string& font,
                                           bool separators);
  static BitmapLabel* createTime(int64_t seconds, const std::string& font);
  static BitmapLabel* createTimeWithIcon(int64_t seconds, const std::string& font);
  static BitmapLabel* createNumberWithIconGold(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconCoupon(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconCash(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconLevel(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconPlus(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconMinus(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconMulti(int64_t value, const std::string& font);
  static BitmapLabel* createNumberWithIconXp(int64_t value, const std::string& font);

  // The `update` functions return the label's new width.
  static int updateNumber(BitmapLabel* label, int value, bool separators);
  static int updateNumber(BitmapLabel* label, int64_t value, bool separators);
  static int updateNumber(BitmapLabel* label, double value, bool unused);  // two decimals
  static int updateNumber(BitmapLabel* label, const char* format, ...) __attribute__((format(printf, 2, 3)));
  // With `separators`, ignores `format` and shows only the value.
  template <class B, class = std::enable_if_t<std::is_same_v<B, bool>>>
  static int updateNumber(BitmapLabel* label, const char* format, int value, B separators) {
    return separators ? updateNumber(label, value, true) : updateNumber(label, format, value);
  }
  static void fitNumber(BitmapLabel* label, float width);  // shrinks a label that is wider than `width`
  static int updateNumberPercent(BitmapLabel* label, int value);
  static int updateNumberFraction(BitmapLabel* label, int64_t first, int64_t second, bool separators);
  static int updateNumberWithIcon(BitmapLabel* label, const char* glyph, int64_t value, bool separators);
  static int updateTime(BitmapLabel* label, int64_t seconds);
  static int updateTimeWithIcon(BitmapLabel* label, int64_t seconds);
  static int updateNumberWithIconGold(BitmapLabel* label, int64_t value);
  static int updateNumberWithCoupon(BitmapLabel* label, int64_t value);
  static int updateNumberWithCash(BitmapLabel* label, int64_t value);
  static int updateNumberWithLevel(BitmapLabel* label, int64_t value);
  static int updateNumberWithPlus(BitmapLabel* label, int64_t value);
  static int updateNumberWithMinus(BitmapLabel* label, int64_t value);
  static int updateNumberWithMulti(BitmapLabel* label, int64_t value);
  static int updateNumberWithXp(BitmapLabel* label, int64_t value);

  static BitmapLabel* createNumber(Node* parent, int64_t value, const std::string& font, const Point& anchor,
                                   const Point& position, bool separators);
  static BitmapLabel* createNumber(Node* parent, const std::string& font, const Point& anchor,
                                   const Point& position, const char* format, ...)
      __attribute__((format(printf, 5, 6)));
  static BitmapLabel* createNumber(Node* parent, const std::string& font, const char* format, int value,
                                   const Point& anchor, const Point& position, bool separators);

  // --- Sprites from loaded sheets; null when no sheet has the frame

  static Sprite* createSharedSprite(Node* parent, const char* frame, const Point& position);
  static Sprite* createSharedSprite(Node* parent, const char* frame, const Point& anchor,
                                    const Point& position, int z = 0, int tag = -1);
  static LabelSprite* createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                         const char* font, float fontSize, const Point& position);
  static LabelSprite* createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                         const char* font, float fontSize, const Point& anchor,
                                         const Point& position, int z = 0, int tag = -1);
  static LabelSprite* createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                         cFontDefinition* style, const Point& position);
  static LabelSprite* createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                         cFontDefinition* style, const Point& anchor, const Point& position,
                                         int z = 0, int tag = -1);

  // --- Helpers

  // Puts the node's centre at `position`.
  static void addChildNode(Node* parent, Node* node, const Point& position);
  static void addChildNode(Node* parent, Node* node, const Point& anchor, const Point& position);
  static void AddSpriteFramesWithFile(const std::string& plist);
  static Point getRelativePosition(Node* from, const Point& point, Node* to);
  static Rect GetRectFromNode(Node* node);  // the node's box in its parent; the anchor must be the centre
  static Rect GetViewRect(ScrollView* view);
  // With `pixelPrecise`, the touch must hit a visible pixel.
  static bool containsTouch(Node* sprite, Touch* touch, bool pixelPrecise);

  // --- Menu items

  static MenuItem* createMenuItem(const ButtonLook& look, const ItemCallback& callback = nullptr);
  // These overloads take the fields of ButtonLook as parameters. `base` is the field `frame`.
  static MenuItem* createMenuItem(const char* normal, const char* selected, const ItemCallback& callback,
                                  int tag = -1) {
    return createMenuItem({.normal = normal, .selected = selected, .tag = tag}, callback);
  }
  static MenuItem* createMenuItem(const char* base, const std::string& text, cFontDefinition* style,
                                  const ItemCallback& callback, bool imageless = false, const Size& box = {},
                                  const Point& label = {}) {
    return createMenuItem(
        {.frame = base, .text = text, .style = style, .imageless = imageless, .box = box, .label = label},
        callback);
  }
  static MenuItem* createMenuItem(const char* normal, const char* selected, const std::string& text,
                                  cFontDefinition* style, const ItemCallback& callback,
                                  bool imageless = false, const Size& box = {}, const Point& label = {}) {
    return createMenuItem(normal, selected, nullptr, text, style, callback, -1, imageless, box, label);
  }
  static MenuItem* createMenuItem(const char* normal, const char* selected, const char* disabled,
                                  const std::string& text, cFontDefinition* style,
                                  const ItemCallback& callback, int tag, bool imageless = false,
                                  const Size& box = {}, const Point& label = {}) {
    return createMenuItem({.normal = normal,
                           .selected = selected,
                           .disabled = disabled,
                           .text = text,
                           .style = style,
                           .imageless = imageless,
                           .box = box,
                           .label = label,
                           .tag = tag},
                          callback);
  }
  // An invisible button.
  static MenuItem* createEmptyItem(const Size& size, const ItemCallback& callback);

  // These change the text on a button. setLabelSpriteRotation turns the button's picture, too.
  static void setLabelSpriteStroke(MenuItem* item, const Color& color, float size);
  static void setLabelSpriteShadow(MenuItem* item, const Size& offset, float opacity, float blur);
  static void setLabelSpriteFontColor(MenuItem* item, const Color& color);
  static void setLabelSpriteRotation(MenuItem* item, float degrees);
  static void setLabelAncorPoint(MenuItem* item, const Point& anchor);
  static void setLabelSpritePosition(MenuItem* item, const Point& position);
  static void setLabelSpriteString(MenuItem* item, const std::string& text);
  static void levelCaptions(const std::vector<MenuItem*>& row);  // makes all texts as small as the smallest

  // The selected index is 0 when the box is unchecked, 1 when it is checked.
  static ToggleItem* createCheckBox(const ItemCallback& callback);
  // Starts with the picture `second`. Each tap changes to the other picture.
  static ToggleItem* createCheckBox(const char* first, const char* second, const std::string& text,
                                    cFontDefinition* style, const ItemCallback& callback,
                                    bool imageless = false, const Size& box = {}, const Point& label = {});

  // --- Windows

  // `closeItem` may be null. Otherwise it receives a close button, which the caller puts into a menu.
  static Sprite* createBaseWin(Node* parent, const char* frame, const Point& position, MenuItem** closeItem,
                               int tag = -1, const ItemCallback& onClose = nullptr);
  static Sprite* createWinYellow(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinDarkYellow(Node* parent, MenuItem** closeItem, int tag,
                                     const ItemCallback& onClose);
  static Sprite* createWinBlue(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinViolet(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinPopupS(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinPopupL(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  // A layer as large as the screen, with the picture `table` at its top and a close button.
  static ColorLayer* createMenuBg(const Color& color, Node* table, Menu** menu, const ItemCallback& onClose);

  // --- Price buttons

  static MenuItem* createCostButton79(int costType, int64_t cost, const ItemCallback& callback,
                                      const Point& anchor = {0.5f, 0.5f}, const Point& position = {},
                                      int tag = -1);
  static MenuItem* createCouponButtonL(int64_t coupons, const ItemCallback& callback,
                                       const Point& anchor = {0.5f, 0.5f}, const Point& position = {},
                                       int tag = -1);
  static MenuItem* createCouponButtonComplete(int64_t coupons, const ItemCallback& callback,
                                              const Point& anchor = {0.5f, 0.5f}, const Point& position = {},
                                              int tag = -1);
  static MenuItem* createCouponButtonSell(int64_t coupons, const ItemCallback& callback,
                                          const Point& anchor = {0.5f, 0.5f}, const Point& position = {},
                                          int tag = -1);
};
