// Text fields: a label that can be typed into, and an edit box with a background.
#pragma once

#include <string>

#include "engine/base/WeakInterface.h"
#include "engine/graphics/Label.h"
#include "engine/input/Input.h"
#include "engine/scene/Layer.h"

class TextField;

// A method returns true to refuse the change that it is told about. onTextFieldDetach can refuse only a call
// of detachInput; when the input closes for another reason, the result does not count.
class TextFieldDelegate {
 public:
  virtual ~TextFieldDelegate() = default;
  virtual bool onTextFieldAttach(TextField* field) { return false; }
  virtual bool onTextFieldDetach(TextField* field) { return false; }
  virtual bool onTextFieldInsert(TextField* field, const std::string& text) { return false; }
  virtual bool onTextFieldDelete(TextField* field, const std::string& text) { return false; }
};

// A label that takes typed text while it is attached to the input.
class TextField : public Label, public TextInputTarget {
 public:
  static TextField* create(const std::string& placeholder, const std::string& font, float fontSize,
                           const Size& box = {}, HAlign horizontal = HAlign::Left);
  ~TextField() override;
  bool init(const std::string& placeholder, const std::string& font, float fontSize, const Size& box,
            HAlign horizontal);

  virtual bool attachInput();  // opens the text input; false when the delegate refuses
  virtual bool detachInput();  // false when the delegate refuses
  bool isAttached() const;
  void setString(const std::string& text) override;
  const std::string& getString() const override { return typed_; }
  void setPlaceholder(const std::string& text);
  const std::string& getPlaceholder() const { return placeholder_; }
  void setPlaceholderColor(const ColorA& color);
  void setTypedColor(const ColorA& color);
  const ColorA& getTypedColor() const { return typedColor_; }
  void setDelegate(TextFieldDelegate* delegate) { delegate_ = delegate; }
  void onExit() override;

  void onTextInserted(const std::string& text) override;
  void onTextComposed(const std::string& text) override;
  void onTextDeleted() override;
  void onTextKey(Key key) override;
  void onTextClosed() override;

 private:
  void showText();
  std::string typed_, draft_, placeholder_;  // draft: text that an input method is still composing
  ColorA placeholderColor_{127, 127, 127, 255}, typedColor_;
  WeakInterface<TextFieldDelegate> delegate_;
  bool asked_ = false;  // the delegate has already agreed to end the input
};

class EditBox;

enum class EditEnd { Lost, Return };

class EditBoxDelegate {
 public:
  virtual ~EditBoxDelegate() = default;
  virtual void editBoxBegan(EditBox* box) {}
  virtual void editBoxChanged(EditBox* box, const std::string& text) {}  // the whole text
  virtual void editBoxEnded(EditBox* box, EditEnd how) {}
  virtual void editBoxReturn(EditBox* box) {}
};

// A text on a background; a tap opens the text input.
class EditBox : public Node, public TextInputTarget {
 public:
  static EditBox* create(const Size& size, Node* background);
  EditBox();
  ~EditBox() override;
  bool init(const Size& size, Node* background);

  void setText(const std::string& text);
  const std::string& getText() const { return text_; }
  void setPlaceholder(const std::string& text);
  void setPlaceholderColor(const ColorA& color);
  void setFontSize(float size);
  void setFontColor(const ColorA& color);
  void setMaxLength(int characters);  // limits typed text, but not `setText`; 0: no limit
  void setDelegate(EditBoxDelegate* delegate) { delegate_ = delegate; }
  void setEnabled(bool enabled);
  bool isEnabled() const { return enabled_; }
  void open();
  void close();
  bool isOpen() const;

  void onExit() override;
  void onTextInserted(const std::string& text) override;
  void onTextComposed(const std::string& text) override;
  void onTextDeleted() override;
  void onTextKey(Key key) override;
  void onTextClosed() override;
  void visit(Renderer& renderer, const Transform& parent) override;

 private:
  void showText();
  void drawCaret(Renderer& renderer, const Transform& world);
  void report();
  std::string fitting(const std::string& text) const;
  std::string text_, draft_, placeholder_;
  Ptr<Label> label_, hint_;
  EditEnd end_ = EditEnd::Lost;
  Ptr<TouchListener> listener_;
  WeakInterface<EditBoxDelegate> delegate_;
  int maxLength_ = 0;
  bool enabled_ = true;
};
