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

// The look of a button. New code sets only the fields that it needs:
//   MyView::createMenuItem({.frame = "popup_btn_ok", .text = "Go", .tag = 1}, {this, &Shop::onGo})
struct ButtonLook {
  // With `frame` "x", the pictures are "x.png", pressed "x_p.png" or "x_pressed.png", disabled "x_d.png" or
  // "x_inactive.png", if a loaded sheet has them. The next three fields are whole names instead; null means
  // no such picture.
  const char* frame = nullptr;
  const char *normal = nullptr, *selected = nullptr, *disabled = nullptr;
  // The text on a picture is white with an outline. Only the text of an imageless button has the colour of
  // its style.
  std::string text;
  cFontDefinition* style = nullptr;  // labelType1 unless there is a font
  const char* font = nullptr;
  float fontSize = 0;
  bool imageless = false;
  Size box;     // the text shrinks to fit into this box (ignored with `font`), or else into the picture
  Point label;  // the text's position; (0, 0) is the middle
  int tag = -1;
};

inline const ButtonLook kCloseLook{.normal = "share_btn_close.png",
                                   .selected = "share_btn_close_pressed.png"};

constexpr Point kCentre{0.5f, 0.5f};  // an anchor
constexpr Color kTitleColor{251, 214, 110};

class MyView {
 public:
  // --- Texts

  // One black line of text. If `room` is given, the font shrinks until the text fits into it.
  static Label* createSLabel(Node* parent, const std::string& text, const std::string& font, float fontSize,
                             const Point& anchor, const Point& position, const Size& room = {});
  static Label* createSLabel(Node* parent, const std::string& text, const Point& anchor,
                             const Point& position);
  // The first letters of a nickname, to be shown below a photo.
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

  // "fonts/numw_14x18.fnt", numw_16x20, numw_22x30 (white), numwb_14x18 (white, thick rim), numb_10x14,
  // numb_13x20, numb_object (dark), numy_18x26 (gold). Their signs: digits , - / % . + * $, the units of
  // time, ^ (a small gap), N (the word for level), and the pictures A clock, B gold, C coupon, E cash, F
  // experience, G pollution, H purification, I popularity.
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

  // These return the label's new width, so that its neighbours can be placed.
  static int updateNumber(BitmapLabel* label, int value, bool separators);
  static int updateNumber(BitmapLabel* label, int64_t value, bool separators);
  static int updateNumber(BitmapLabel* label, double value, bool unused);  // two decimals
  static int updateNumber(BitmapLabel* label, const char* format, ...) __attribute__((format(printf, 2, 3)));
  // With separators shows only the value, otherwise the format filled with the value.
  template <class B, class = std::enable_if_t<std::is_same_v<B, bool>>>
  static int updateNumber(BitmapLabel* label, const char* format, int value, B separators) {
    return separators ? updateNumber(label, value, true) : updateNumber(label, format, value);
  }
  static void fitNumber(BitmapLabel* label, float width);  // shrinks a label that is wider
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
  // With a style, the default tag is 55.
  static LabelSprite* createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                         cFontDefinition* style, const Point& position);
  static LabelSprite* createSharedSprite(Node* parent, const char* frame, const std::string& text,
                                         cFontDefinition* style, const Point& anchor, const Point& position,
                                         int z = 0, int tag = -1);

  // --- Helpers

  static void addChildNode(Node* parent, Node* node, const Point& position);  // places the node's centre
  static void addChildNode(Node* parent, Node* node, const Point& anchor, const Point& position);
  static void AddSpriteFramesWithFile(const std::string& plist);
  static Point getRelativePosition(Node* from, const Point& point, Node* to);
  static Rect GetRectFromNode(Node* node);  // in the parent; only for an anchor at the centre
  static Rect GetViewRect(ScrollView* view);
  // Whether the touch hits the sprite's box, or with `pixelPrecise` a pixel of it that can be seen.
  static bool containsTouch(Node* sprite, Touch* touch, bool pixelPrecise);

  // --- Menu items

  static MenuItem* createMenuItem(const ButtonLook& look, const ItemCallback& callback = nullptr);
  // The same with the fields as parameters.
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
  // An invisible button of this size.
  static MenuItem* createEmptyItem(const Size& size, const ItemCallback& callback);

  // These change all pictures of an item. The pictures must be label sprites.
  static void setLabelSpriteStroke(MenuItem* item, const Color& color, float size);
  static void setLabelSpriteShadow(MenuItem* item, const Size& offset, float opacity, float blur);
  static void setLabelSpriteFontColor(MenuItem* item, const Color& color);
  static void setLabelSpriteRotation(MenuItem* item, float degrees);
  static void setLabelAncorPoint(MenuItem* item, const Point& anchor);
  static void setLabelSpritePosition(MenuItem* item, const Point& position);
  static void setLabelSpriteString(MenuItem* item, const std::string& text);
  static void levelCaptions(const std::vector<MenuItem*>& row);  // gives all texts the smallest font size

  // Index 0 unchecked, 1 checked.
  static ToggleItem* createCheckBox(const ItemCallback& callback);
  // Shows the second picture first.
  static ToggleItem* createCheckBox(const char* first, const char* second, const std::string& text,
                                    cFontDefinition* style, const ItemCallback& callback,
                                    bool imageless = false, const Size& box = {}, const Point& label = {});

  // --- Windows

  // Makes a close button if `closeItem` is given; the caller puts it into a menu. The next windows, from
  // createWinYellow on, stand in the middle of their parent.
  static Sprite* createBaseWin(Node* parent, const char* frame, const Point& position, MenuItem** closeItem,
                               int tag = -1, const ItemCallback& onClose = nullptr);
  static Sprite* createWinYellow(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinDarkYellow(Node* parent, MenuItem** closeItem, int tag,
                                     const ItemCallback& onClose);
  static Sprite* createWinBlue(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinViolet(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinPopupS(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  static Sprite* createWinPopupL(Node* parent, MenuItem** closeItem, int tag, const ItemCallback& onClose);
  // A full-window layer with a table picture at its top and a close button.
  static ColorLayer* createMenuBg(const Color& color, Node* table, Menu** menu, const ItemCallback& onClose);

  // --- Price buttons; the number on the button has the tag 0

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
