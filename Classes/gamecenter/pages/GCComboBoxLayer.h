// A list from which the player chooses a row. A row's tag is the value that the row stands for.
// The row's callback must close the list.
#pragma once

#include <string>

#include "engine/graphics/Sprite.h"
#include "engine/scene/Layer.h"
#include "gamecenter/widgets/VerticalLayer.h"

class GCComboBoxItem : public MenuItem {
 public:
  bool Init(const ItemCallback& callback);

  bool Init(int value, const std::string& text, float fontSize, const ItemCallback& callback);
};

class GCComboSexItem : public GCComboBoxItem {
 public:
  static GCComboSexItem* Item(int sex, const ItemCallback& callback);
};
class GCComboBirthItem : public GCComboBoxItem {
 public:
  static GCComboBirthItem* Item(int year, const ItemCallback& callback);  // `year` 0 reads "not set"
};
class GCComboPlaceItem : public GCComboBoxItem {
 public:
  static GCComboPlaceItem* Item(int place, const ItemCallback& callback);
};

class GCComboBoxLayer : public Layer {
 public:
  // `rows`: the number of rows that are visible at a time.
  static GCComboBoxLayer* Layer(const std::string& title, int rows, float rowHeight);
  static GCComboBoxLayer* LayerWithSprite(Sprite* title, int rows, float rowHeight);
  bool Init(const std::string& title, int rows, float rowHeight);
  bool InitWithImg(const std::string& titleFrame, int rows, float rowHeight);
  bool InitWithImg(Sprite* title, int rows, float rowHeight);

  void AddItem(GCComboBoxItem* item);
  void CloseLayer();
  void Close(Node* sender);
  bool onTouchBegan(Touch* touch) override { return true; }
  bool onKeyReleased(Key key) override;

 private:
  bool build(Node* title, int rows, float rowHeight);
  Ptr<VerticalLayer> list_;
};
