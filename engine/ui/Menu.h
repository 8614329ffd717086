// Buttons: menu items show pictures, menus give them touches.
#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"

using ItemCallback = Callback<void(Node*)>;

// Up to three pictures, each any node, each optional: normal, selected (while the finger is on it) and
// disabled; a missing one leaves the normal one. The item takes the size of its normal picture. Without a
// menu it is a plain picture without touches.
class MenuItem : public Node {
 public:
  static MenuItem* create(Node* normal, Node* selected, Node* disabled, const ItemCallback& callback);
  MenuItem();
  bool init(Node* normal, Node* selected, Node* disabled, const ItemCallback& callback);

  Node* getNormalImage() const { return normal_; }
  Node* getSelectedImage() const { return selected_; }
  Node* getDisabledImage() const { return disabled_; }
  void setNormalImage(Node* image);
  void setSelectedImage(Node* image);
  void setDisabledImage(Node* image);

  virtual void setEnabled(bool enabled);  // off: no touches, disabled picture
  bool isEnabled() const { return enabled_; }
  virtual void select();    // shows pressed
  virtual void unselect();  // shows normal
  bool isSelected() const { return selectedNow_; }
  virtual void activate();  // calls back with the item, when enabled
  void setCallback(const ItemCallback& callback) { callback_ = callback; }

 protected:
  virtual void showState();
  void callBack();

 private:
  void exchange(Ptr<Node>& slot, Node* image);
  bool isPicture(const Node* node) const { return node == normal_ || node == selected_ || node == disabled_; }
  Ptr<Node> normal_, selected_, disabled_;
  ItemCallback callback_;
  bool enabled_ = true;
  bool selectedNow_ = false;
};

// Shows one of its sub-items, the first at the start. A tap moves on to the next one, then calls the toggle's
// own callback with the toggle; the sub-items' callbacks are not called.
class ToggleItem : public MenuItem {
 public:
  static ToggleItem* create(const std::vector<MenuItem*>& items, const ItemCallback& callback);
  bool init(const std::vector<MenuItem*>& items, const ItemCallback& callback);
  int getSelectedIndex() const { return index_; }
  void setSelectedIndex(int index);  // without a callback
  MenuItem* getSelectedItem() const;
  const std::vector<Ptr<MenuItem>>& getItems() const { return items_; }
  void activate() override;

 protected:
  void showState() override;

 private:
  std::vector<Ptr<MenuItem>> items_;
  int index_ = 0;
};

// Holds items at their own positions and adds no offset of its own. Takes a touch only when it hits an
// enabled, visible item; the touch may slide off the item and back, and calls back when it ends inside.
class Menu : public Node {
 public:
  static Menu* create();
  static Menu* create(const std::vector<MenuItem*>& items);
  Menu();
  ~Menu() override;
  bool init() override;

  void setEnabled(bool enabled);  // off: no touches, look unchanged
  bool isEnabled() const { return enabled_; }
  void setTouchEnabled(bool enabled) { setEnabled(enabled); }

  // Lays the items out around the menu's point, in order of adding, first on top or left; hidden ones keep
  // their place.
  void alignVertically(float gap);
  void alignHorizontally(float gap);

  void onExit() override;

 private:
  MenuItem* itemAt(const Point& world) const;
  void align(float gap, bool vertical);
  bool press(Touch* touch);
  void follow(Touch* touch);
  void lift(Touch* touch);
  void letGo();
  Ptr<TouchListener> listener_;
  Ptr<Touch> touch_;  // the finger that presses; others are taken without effect
  WeakPtr<MenuItem> pressed_;
  bool enabled_ = true;
};
