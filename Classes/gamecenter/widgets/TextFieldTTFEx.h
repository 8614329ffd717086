// A text field whose text the player edits on a large sheet, the pad.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"
#include "engine/ui/TextField.h"

class TextFieldTTFEx : public TextField, public TextFieldDelegate, public EditBoxDelegate {
 public:
  static TextFieldTTFEx* textFieldWithPlaceHolderEx(const std::string& placeholder, const std::string& font,
                                                    float fontSize);
  bool initWithPlaceHolderEx(const std::string& placeholder, const std::string& font, float fontSize);

  void SetMaxLen(int characters);
  void SetShortLen(int characters) { shortLen_ = characters; }
  void SetOriString(const std::string& text) { text_ = text; }
  const std::string& OriString() const { return text_; }  // the whole text, not only its visible beginning
  // When the player has finished or cancelled the editing, `done` or `cancelled` is called with this field.
  void SetOnCompleteDelegate(const ItemCallback& done, const ItemCallback& cancelled);

  bool attachWithIME();  // opens the pad
  bool isPadOpen() const { return padOpen_; }

  void setString(const std::string& text) override;
  void UpdateCurrLength(int length);
  bool ContainPUA(const std::string& text, int length) const;

  void InputPad(float elapsed);
  void Confirm(Node* sender);
  void Cancel(Node* sender);
  bool DoneInput();  // true: the pad stays open, since the text is blank
  void onExit() override;

  void editBoxBegan(EditBox* box) override;
  void editBoxChanged(EditBox* box, const std::string& text) override { setString(text); }
  void editBoxEnded(EditBox* box, EditEnd how) override;
  void editBoxReturn(EditBox* box) override { box->open(); }

  bool onTextFieldAttach(TextField* field) override;
  bool onTextFieldInsert(TextField* field, const std::string& text) override;
  bool onTextFieldDelete(TextField* field, const std::string& text) override;
  bool onTextFieldDetach(TextField* field) override;

 private:
  // How the field looks while the pad is closed.
  struct Look {
    Point position;
    Size box;
    HAlign alignment = HAlign::Left;
    int z = 0;
    ColorA color;
    float fontSize = 0;
    std::string placeholder;
  };
  void addControls(const Rect& pad, float margin);
  void closePad();
  void fitPad();

  Look look_;
  std::string text_, textBefore_;
  Ptr<Node> pad_, controls_;
  Ptr<Label> counter_;
  Ptr<EditBox> editBox_;
  WeakPtr<Node> message_;
  Point counterEnd_;
  float padFontSize_ = 0;
  ItemCallback done_, cancelledCallback_;
  int maxLen_ = 0, shortLen_ = 0;
  bool cancelled_ = false, closedByButton_ = false, padOpen_ = false;
};

// The buttons "Done" and "Cancel" beside the pad.
class GCInputConfirmMenu : public ColorLayer {
 public:
  static GCInputConfirmMenu* Menu(const ItemCallback& complete, const ItemCallback& cancel);
  bool Init(const ItemCallback& complete, const ItemCallback& cancel);
};

// Lets the back key cancel the editing of a field.
class GCTextFieldLayer : public Layer {
 public:
  static GCTextFieldLayer* create(TextFieldTTFEx* field);
  bool onKeyReleased(Key key) override;

 private:
  WeakPtr<TextFieldTTFEx> field_;
};
