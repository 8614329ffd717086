// Buttons: a MenuItem shows the button, and the Menu around it handles the touches.
#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"

using ItemCallback = Callback<void(Node*)>;

// Has up to three nodes as pictures: normal, selected (while the finger is on the item) and disabled. When
// the selected or the disabled picture is missing, the normal one is shown. The item takes the size of its
// normal picture. It gets touches only as a child of a Menu.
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
  virtual void select();    // shows the item as pressed
  virtual void unselect();  // shows the item as not pressed
  bool isSelected() const { return selectedNow_; }
  virtual void activate();  // when enabled, calls the callback with the item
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

// Shows one of its sub-items, the first at the start. A tap shows the next sub-item, then calls the
// toggle's own callback with the toggle. The callbacks of the sub-items are not called.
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

// Takes only touches that begin on one of its enabled, visible items. The finger may slide off the item and
// back. The item's callback is called when the touch ends on the item.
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

  // Lays the items out around the menu's position, the first one at the top or left. Hidden items take up
  // room, too.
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
  Ptr<Touch> touch_;  // the finger that presses; other fingers have no effect
  WeakPtr<MenuItem> pressed_;
  bool enabled_ = true;
};
