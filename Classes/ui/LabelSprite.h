// Text styles, pictures with a text, and functions that fit a text into a box.
#pragma once

#include <string>

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"

constexpr Color kInk{58, 40, 18};   // of texts and outlines
constexpr Color kRust{156, 57, 2};  // of hints

class cFontDefinition : public Node {
 public:
  static cFontDefinition* create();

  std::string fontName;
  int fontSize = 0;
  HAlign horizontalAlignment = HAlign::Center;
  VAlign verticalAlignment = VAlign::Top;
  Size box;
  Color fillColor;
  bool shadowEnabled = false;
  Size shadowOffset;
  float shadowBlur = 0;
  float shadowOpacity = 0;
  bool strokeEnabled = false;
  Color strokeColor = kInk;
  uint8_t strokeAlpha = 255;
  float strokeSize = 0;
  float rotation = 0;
};

// The game's text styles. Their sizes and colours are in LabelSprite.cpp.
class LabelTypeManager : public Node {
 public:
  static LabelTypeManager* Instance();

  cFontDefinition *labelType0, *labelType1, *labelType2, *labelType3, *labelType4, *labelType5, *labelType6,
      *labelType7, *labelType8, *labelType9, *labelType10, *labelType11, *labelType12, *labelType13,
      *labelType14, *labelType15;

 private:
  LabelTypeManager();
};

extern const char* const kTextFont;     // for running text
extern const char* const kCaptionFont;  // for buttons and titles

// Shrinks the font until the text fits into `box`, or until the font size is 9.
void fitLabel(Label* label, const Size& box);
// Like fitLabel. If the text does not fit into `box` even in the smallest font, cuts off the end of the text.
void cutLabel(Label* label, const Size& box);
// Makes the lines of a text about equally long.
void balanceLines(Label* label);

// A picture with a text. The font shrinks until the text fits into `box`, or without `box` into the picture.
// With `imageless` there is only the text.
class LabelSprite : public Sprite {
 public:
  static LabelSprite* create(const std::string& imageFile, const std::string& text, const std::string& font,
                             float fontSize, bool imageless = false, const Size& box = {},
                             HAlign horizontal = HAlign::Center, VAlign vertical = VAlign::Top);
  static LabelSprite* createWithSpriteFrame(SpriteFrame* frame, const std::string& text,
                                            const std::string& font, float fontSize, bool imageless = false,
                                            const Size& box = {}, HAlign horizontal = HAlign::Center,
                                            VAlign vertical = VAlign::Top);
  static LabelSprite* createWithSpriteFrame(SpriteFrame* frame, const std::string& text,
                                            cFontDefinition* style, bool imageless = false,
                                            const Size& box = {});
  // Without `imageless`, returns null if no loaded sheet has the frame.
  static LabelSprite* createWithSpriteFrameName(const char* frame, const std::string& text,
                                                const std::string& font, float fontSize,
                                                bool imageless = false, const Size& box = {},
                                                HAlign horizontal = HAlign::Center,
                                                VAlign vertical = VAlign::Top);
  static LabelSprite* createWithSpriteFrameName(const char* frame, const std::string& text,
                                                cFontDefinition* style, bool imageless = false,
                                                const Size& box = {});

  // Shrinks the font until the text fits. Call this after setString, setFontSize or setFontName.
  void regulateFontSize();
  void setDefinition(cFontDefinition* style);  // takes only size, colour and rotation from `style`
  void setFontSize(float size) { label_->setFontSize(size); }
  void setFontName(const std::string& font) { label_->setFontName(font); }
  void setFontFillColor(const Color& color) { label_->setTextColor(color); }
  void setFontColor(const Color& color) { label_->setColor(color); }
  void setString(const std::string& text) { label_->setString(text); }
  const std::string& getString() const { return label_->getString(); }
  void setLabelPosition(const Point& position);  // {0, 0} leaves the text where it is
  void setLabelRotation(float degrees);
  void setLabelAnchorPoint(const Point& anchor) { label_->setAnchorPoint(anchor); }
  void enableShadow(const Size& offset, float opacity, float blur);
  void enableStroke(const Color& color, float size);
  Label* getLabel() const { return label_; }

 private:
  static LabelSprite* finish(Ptr<LabelSprite> sprite, const std::string& text, const std::string& font,
                             float fontSize, bool imageless, const Size& box, HAlign horizontal,
                             VAlign vertical, cFontDefinition* style);
  bool setLabelTTF(const std::string& text, const std::string& font, float fontSize, const Size& box,
                   HAlign horizontal, VAlign vertical, cFontDefinition* style);
  void followLabel();
  Size box_;
  Ptr<Label> label_;
  bool imageless_ = false;
};
