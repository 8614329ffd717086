// Popups with a longer text and one button, two of them with a choice not to see them again. They take no
// part in the back key and block nothing below.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

// What they share: the confirm button calls back, then the popup goes.
class GCConfirmPopup : public ColorLayer {
 public:
  virtual void Ok(Node* sender);

 protected:
  MenuItem* confirmButton(const std::string& text);
  ItemCallback ok_;
};

// A notice whose text scrolls when it is long.
class GCTextNoticePopup : public GCConfirmPopup {
 public:
  static GCTextNoticePopup* Popup(const std::string& text, const ItemCallback& ok);
  bool Init(const std::string& text, const ItemCallback& ok);
};

// The same with a box "not again today"; the day begins at four in the morning. When the player has ticked
// it, the notice confirms itself at once, with no sender, and goes.
class GCCheckBoxNoticePopup : public GCConfirmPopup {
 public:
  static GCCheckBoxNoticePopup* Popup(const std::string& text, const std::string& settingKey,
                                      const ItemCallback& ok);
  bool Init(const std::string& text, const std::string& settingKey, const ItemCallback& ok);
  void ClickCheckBox(Node* sender);

 private:
  std::string key_;
};

// A hint with a box "not again". It always shows: whoever opens it reads the key first.
class GCFlagPopup : public GCConfirmPopup {
 public:
  static GCFlagPopup* Popup(const std::string& text, const std::string& settingKey, const ItemCallback& ok);
  bool Init(const std::string& text, const std::string& settingKey, const ItemCallback& ok);
  void Click(Node* sender);
  void Ok(Node* sender) override;

 private:
  bool hide_ = false;
  std::string key_;
};
