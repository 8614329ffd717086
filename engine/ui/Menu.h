// Buttons: a MenuItem shows the button, and the Menu around it handles the touches.
#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"

using ItemCallback = Callback<void(Node*)>;

// A child of a Menu, with pictures for its states: normal, selected (while the finger is on the item) and
// disabled. The last two may be null.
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

  virtual void setEnabled(bool enabled);
  bool isEnabled() const { return enabled_; }
  virtual void select();  // shows the item as pressed
  virtual void unselect();
  bool isSelected() const { return selectedNow_; }
  virtual void activate();  // calls the callback, unless the item is disabled
  void setCallback(const ItemCallback& callback) { callback_ = callback; }

  static inline Callback<void()> click;  // called after a callback that has played no sound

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

// Shows one of its sub-items, the first at the start. A tap shows the next sub-item and calls the toggle's
// own callback.
class ToggleItem : public MenuItem {
 public:
  static ToggleItem* create(const std::vector<MenuItem*>& items, const ItemCallback& callback);
  bool init(const std::vector<MenuItem*>& items, const ItemCallback& callback);
  int getSelectedIndex() const { return index_; }
  void setSelectedIndex(int index);  // does not call the callback
  MenuItem* getSelectedItem() const;
  const std::vector<Ptr<MenuItem>>& getItems() const { return items_; }
  void activate() override;

 protected:
  void showState() override;

 private:
  std::vector<Ptr<MenuItem>> items_;
  int index_ = 0;
};

// Calls an item's callback when a touch begins and ends on the item.
class Menu : public Node {
 public:
  static Menu* create();
  static Menu* create(const std::vector<MenuItem*>& items);
  Menu();
  ~Menu() override;
  bool init() override;

  void setEnabled(bool enabled);  // does not show the items as disabled
  bool isEnabled() const { return enabled_; }
  void setTouchEnabled(bool enabled) { setEnabled(enabled); }

  // Lays the items out around the menu's position, the first one at the top or left.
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
  Ptr<Touch> touch_;
  WeakPtr<MenuItem> pressed_;
  bool enabled_ = true;
};
