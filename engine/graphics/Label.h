// Nodes that show texts.
#pragma once

#include <memory>
#include <string>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextPainter.h"
#include "engine/scene/Node.h"

// A text in any language of the game. With the box (0, 0) the label has the text's size and wraps no lines;
// with (w, 0) lines wrap at w; with (w, h) the text is laid out inside that fixed box.
class Label : public Node {
 public:
  // `font` is a file ("client_fonts/NotoSans-Regular.ttf") or a family. Null when the file cannot be read.
  static Label* create(const std::string& text, const std::string& font, float fontSize, const Size& box = {},
                       HAlign horizontal = HAlign::Left, VAlign vertical = VAlign::Top);
  Label();
  ~Label() override;
  bool init(const std::string& text, const std::string& font, float fontSize, const Size& box = {},
            HAlign horizontal = HAlign::Left, VAlign vertical = VAlign::Top);

  virtual void setString(const std::string& text);
  virtual const std::string& getString() const { return text_; }
  void setFontSize(float size);
  float getFontSize() const { return style_.fontSize; }
  void setFontName(const std::string& font);
  const std::string& getFontName() const { return style_.font; }
  void setBox(const Size& box);
  const Size& getBox() const { return style_.box; }
  void setAlignment(HAlign horizontal, VAlign vertical);
  HAlign getHorizontalAlignment() const { return style_.horizontal; }

  void setTextColor(const ColorA& color);  // white unless set; setColor tints this colour
  const ColorA& getTextColor() const { return style_.color; }
  void enableOutline(const ColorA& color, int size);
  void enableShadow(const ColorA& color, const Size& offset, int blur);

  void draw(Renderer& renderer, const Transform& world) override;

  static Size measure(const std::string& text, const std::string& font, float fontSize, float wrapWidth = 0);

 private:
  void changed();
  std::string text_;
  TextStyle style_;
  Ptr<TextPicture> picture_;
  float pixels_ = 0, drawnAt_ = 0;  // pixels per point: in `picture_`, and when the label was last drawn
};

// A text in the glyphs of a number font (a ".fnt" file with a picture). Signs without a glyph are left out.
class BitmapLabel : public Node {
 public:
  // Null when the font cannot be read.
  static BitmapLabel* create(const std::string& font, const std::string& text);
  BitmapLabel();
  ~BitmapLabel() override;
  bool init(const std::string& font, const std::string& text);
  void setString(const std::string& text);
  const std::string& getString() const { return text_; }
  void draw(Renderer& renderer, const Transform& world) override;

 private:
  struct Font;
  std::shared_ptr<const Font> font_;
  std::string text_;
};
