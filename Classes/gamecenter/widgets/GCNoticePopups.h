// Popups with a text and one button, some with a box to tick. The page behind them can still be touched.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "engine/ui/Menu.h"

// The base of the popups in this file: the button calls `ok`, then the popup closes.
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

// A notice with a box "don't show again today". If the player has already ticked it today, nothing shows, and
// `ok` is called at once.
class GCCheckBoxNoticePopup : public GCConfirmPopup {
 public:
  static GCCheckBoxNoticePopup* Popup(const std::string& text, const std::string& settingKey,
                                      const ItemCallback& ok);
  bool Init(const std::string& text, const std::string& settingKey, const ItemCallback& ok);
  void ClickCheckBox(Node* sender);

 private:
  std::string key_;
};

// A hint with a box "don't show again". Open it only while the setting `settingKey` is false.
class GCFlagPopup : public GCConfirmPopup {
 public:
  static GCFlagPopup* Popup(const std::string& text, const std::string& settingKey, const ItemCallback& ok);
  bool Init(const std::string& text, const std::string& settingKey, const ItemCallback& ok);
  void Click(Node* sender);
  void Ok(Node* sender) override;
  bool onKeyReleased(Key key) override;

 private:
  bool hide_ = false;
  std::string key_;
};
