#include "engine/ui/Menu.h"

#include <algorithm>

#include "engine/services/Audio.h"
#include "engine/ui/ScrollView.h"

MenuItem* MenuItem::create(Node* normal, Node* selected, Node* disabled, const ItemCallback& callback) {
  return make<MenuItem>(normal, selected, disabled, callback);
}

MenuItem::MenuItem() { setAnchorPoint(0.5f, 0.5f); }

bool MenuItem::init(Node* normal, Node* selected, Node* disabled, const ItemCallback& callback) {
  if (!Node::init()) return false;
  callback_ = callback;
  setNormalImage(normal);
  setSelectedImage(selected);
  setDisabledImage(disabled);
  return true;
}

void MenuItem::setNormalImage(Node* image) {
  exchange(normal_, image);
  if (image) setContentSize(image->getContentSize());
}

void MenuItem::setSelectedImage(Node* image) { exchange(selected_, image); }

void MenuItem::setDisabledImage(Node* image) { exchange(disabled_, image); }

void MenuItem::exchange(Ptr<Node>& slot, Node* image) {
  if (slot == image) return;
  Ptr<Node> old = slot;
  slot = image;
  if (old && !isPicture(old)) removeChild(old);
  if (image && image->getParent() != this) {
    // A new picture goes behind the marks and captions that the item already has.
    const auto& children = getChildren();
    bool carries = std::any_of(children.begin(), children.end(), [this](Node* c) { return !isPicture(c); });
    image->setAnchorPoint(0, 0);
    image->setPosition(0, 0);
    addChild(image, carries ? -1 : 0);
  }
  showState();
}

void MenuItem::showState() {
  Node* shown = normal_;
  if (!enabled_) {
    if (disabled_) shown = disabled_;
  } else if (selectedNow_ && selected_) {
    shown = selected_;
  }
  for (Node* picture : {normal_.get(), selected_.get(), disabled_.get()}) {
    if (picture) picture->setVisible(picture == shown);
  }
}

void MenuItem::setEnabled(bool enabled) {
  enabled_ = enabled;
  showState();
}

void MenuItem::select() {
  selectedNow_ = true;
  showState();
}

void MenuItem::unselect() {
  selectedNow_ = false;
  showState();
}

void MenuItem::activate() {
  if (enabled_) callBack();
}

void MenuItem::callBack() {
  if (!callback_) return;
  Ptr<Node> alive = this;
  const int sounds = Audio::instance().getEffectCount();
  callback_(this);
  if (Audio::instance().getEffectCount() == sounds) click();
}

ToggleItem* ToggleItem::create(const std::vector<MenuItem*>& items, const ItemCallback& callback) {
  return make<ToggleItem>(items, callback);
}

bool ToggleItem::init(const std::vector<MenuItem*>& items, const ItemCallback& callback) {
  if (!MenuItem::init(nullptr, nullptr, nullptr, callback)) return false;
  for (MenuItem* item : items) {
    if (!item) continue;
    items_.push_back(item);
    addChild(item);
  }
  showState();
  return true;
}

MenuItem* ToggleItem::getSelectedItem() const { return items_.empty() ? nullptr : items_[index_].get(); }

void ToggleItem::setSelectedIndex(int index) {
  if (index < 0 || index >= static_cast<int>(items_.size())) return;
  index_ = index;
  showState();
}

void ToggleItem::showState() {
  MenuItem* shown = getSelectedItem();
  if (!shown) return;
  const Size& size = shown->getContentSize();
  setContentSize(size);
  for (MenuItem* item : items_) {
    item->setVisible(item == shown);
    item->setEnabled(isEnabled());
    if (item == shown && isSelected()) {
      item->select();
    } else {
      item->unselect();
    }
  }
  shown->setAnchorPoint(0.5f, 0.5f);
  shown->setPosition(size.width / 2, size.height / 2);
}

void ToggleItem::activate() {
  if (!isEnabled()) return;
  if (!items_.empty()) setSelectedIndex((index_ + 1) % static_cast<int>(items_.size()));
  Input::instance().noteChange();
  callBack();
}

Menu* Menu::create() { return create({}); }

Menu* Menu::create(const std::vector<MenuItem*>& items) {
  Menu* menu = make<Menu>();
  if (!menu) return nullptr;
  for (MenuItem* item : items) {
    if (item) menu->addChild(item);
  }
  return menu;
}

Menu::Menu() = default;

Menu::~Menu() {
  if (listener_) Input::instance().remove(listener_);
}

bool Menu::init() {
  if (!Node::init()) return false;
  listener_ = TouchListener::create(this);
  listener_->began = [this](Touch* touch) { return press(touch); };
  listener_->moved = [this](Touch* touch) { follow(touch); };
  listener_->ended = [this](Touch* touch) { lift(touch); };
  listener_->cancelled = [this](Touch* touch) {
    if (touch == touch_) letGo();
  };
  Input::instance().add(listener_);
  return true;
}

void Menu::setEnabled(bool enabled) {
  enabled_ = enabled;
  if (!enabled) letGo();
}

void Menu::onExit() {
  letGo();
  Node::onExit();
}

MenuItem* Menu::itemAt(const Point& world) const {
  const auto& children = getChildren();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    auto* item = dynamic_cast<MenuItem*>(child->get());
    if (item && item->isVisible() && item->isEnabled() && item->containsWorldPoint(world)) return item;
  }
  return nullptr;
}

bool Menu::press(Touch* touch) {
  if (!enabled_) return false;
  MenuItem* item = itemAt(touch->getLocation());
  // While a scroll view around this menu glides fast, a touch stops the view and presses no item.
  if (!item || ScrollView::isGlidingAround(this)) return false;
  if (touch_) return true;
  touch_ = touch;
  pressed_ = item;
  item->select();
  return true;
}

void Menu::follow(Touch* touch) {
  if (touch != touch_ || ScrollView::claimDrag(this, touch)) return;
  Ptr<MenuItem> item = pressed_.get();
  if (!item) return;
  bool inside = item->containsWorldPoint(touch->getLocation());
  if (inside == item->isSelected()) return;
  if (inside) {
    item->select();
  } else {
    item->unselect();
  }
}

void Menu::lift(Touch* touch) {
  if (touch != touch_) return;
  Ptr<Node> alive = this;
  Ptr<MenuItem> item = pressed_.get();
  letGo();
  if (item && item->getParent() == this && item->isVisible() &&
      item->containsWorldPoint(touch->getLocation()))
    item->activate();
}

void Menu::letGo() {
  touch_ = nullptr;
  Ptr<MenuItem> item = pressed_.get();
  pressed_ = nullptr;
  if (item) item->unselect();
}

void Menu::alignVertically(float gap) { align(gap, true); }

void Menu::alignHorizontally(float gap) { align(gap, false); }

void Menu::align(float gap, bool vertical) {
  std::vector<Node*> items(getChildren().begin(), getChildren().end());
  auto extent = [vertical](Node* item) {
    const Size& size = item->getContentSize();
    return vertical ? size.height * item->getScaleY() : size.width * item->getScaleX();
  };
  float total = -gap;
  for (Node* item : items) total += extent(item) + gap;
  // How far to the right of the menu's position, or below it, the next item begins.
  float start = -total / 2;
  for (Node* item : items) {
    float middle = start + extent(item) / 2;
    start += extent(item) + gap;
    const Size& size = item->getContentSize();
    const Point& anchor = item->getAnchorPoint();
    Point center = vertical ? Point{0, -middle} : Point{middle, 0};
    item->setPosition(center.x + (anchor.x - 0.5f) * size.width * item->getScaleX(),
                      center.y + (anchor.y - 0.5f) * size.height * item->getScaleY());
  }
}
