#include "gamecenter/pages/GCComboBoxLayer.h"

#include "core/GCTextUtil.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/TouchCloseLayer.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kSeam = 0.5f, kRowLine = 2;
constexpr float kBelowTitle = 24;  // keeps six rows clear of the title of the window below

Label* textLabel(const std::string& text, float fontSize) {
  Label* label = Label::create(text, kTextFont, fontSize);
  label->setTextColor(kInk);
  return label;
}
}  // namespace

// --- Rows

bool GCComboBoxItem::Init(const ItemCallback& callback) {
  Sprite* normal = Sprite::createWithFrame("gc_popup_table_01_identify.png");
  return normal && MenuItem::init(normal, Sprite::createWithFrame("gc_popup_selectbar_identify.png"), nullptr,
                                  callback);
}

bool GCComboBoxItem::Init(int value, const std::string& text, float fontSize, const ItemCallback& callback) {
  if (!Init(callback)) return false;
  setTag(value);
  const Size& size = getContentSize();
  Label* label = textLabel(text, fontSize);
  fitLabel(label, {size.width - 10, size.height});
  label->setPosition(size.width / 2, size.height / 2);
  addChild(label, 1);
  return true;
}

GCComboSexItem* GCComboSexItem::Item(int sex, const ItemCallback& callback) {
  return gcMake<GCComboSexItem>(sex, SexString(sex), 16, callback);
}
GCComboBirthItem* GCComboBirthItem::Item(int year, const ItemCallback& callback) {
  return gcMake<GCComboBirthItem>(year, BirthString(year), 16, callback);
}
GCComboPlaceItem* GCComboPlaceItem::Item(int place, const ItemCallback& callback) {
  return gcMake<GCComboPlaceItem>(place, PlaceString(place), 14, callback);
}

// --- The list

GCComboBoxLayer* GCComboBoxLayer::Layer(const std::string& title, int rows, float rowHeight) {
  return gcMake<GCComboBoxLayer>(title, rows, rowHeight);
}

GCComboBoxLayer* GCComboBoxLayer::LayerWithSprite(Sprite* title, int rows, float rowHeight) {
  Ptr<GCComboBoxLayer> layer(new GCComboBoxLayer);
  if (!layer->InitWithImg(title, rows, rowHeight)) return nullptr;
  keepForFrame(layer);
  return layer;
}

bool GCComboBoxLayer::Init(const std::string& title, int rows, float rowHeight) {
  Label* label = Label::create(title, kCaptionFont, 22);
  label->setTextColor(kTitleColor);
  fitLabel(label, {186, 30});
  label->enableOutline(kInk, 2);
  return build(label, rows, rowHeight);
}

bool GCComboBoxLayer::InitWithImg(const std::string& titleFrame, int rows, float rowHeight) {
  LoadPVRCCZ("gc_profile");
  return build(Sprite::createWithFrame(titleFrame), rows, rowHeight);
}

bool GCComboBoxLayer::InitWithImg(Sprite* title, int rows, float rowHeight) {
  return build(title, rows, rowHeight);
}

bool GCComboBoxLayer::build(Node* title, int rows, float rowHeight) {
  LoadPVRCCZ("gc_profile");
  LoadPVRCCZ("gc_common_1");
  Sprite* ribbon = Sprite::createWithFrame("gc_title_popup.png");
  Sprite* top = Sprite::createWithFrame("gc_popup_table_00_identify.png");
  Sprite* bottom = Sprite::createWithFrame("gc_popup_table_02_identify.png");
  if (!::Layer::init() || !ribbon || !top || !bottom || !title) return false;
  addChild(ColorLayer::create({0, 0, 0, kGCDim}));
  const DimHelper& screen = DimHelper::Instance();
  const Point centre = screen.Center() - Point{0, kBelowTitle};
  const float length = static_cast<float>(rows) * rowHeight, width = top->getContentSize().width;
  const Rect window{centre.x - width / 2, centre.y - length / 2, width, length};

  ColorLayer* ground = ColorLayer::create({255, 255, 255, 255}, width - 4, length);
  ground->setPosition(window.minX() + 2, window.minY());
  addChild(ground);
  list_ = VerticalLayer::Layer();
  list_->SetVisibleRect(window);
  list_->SetStartPos({centre.x, window.maxY() - rowHeight / 2});
  list_->Enable();
  addChild(list_);

  AlignBot(top, Point{centre.x, window.maxY()}, -kSeam);
  AlignTop(bottom, Point{centre.x, window.minY()}, kRowLine);  // covers the line below the last row
  ribbon->setPosition(centre.x, window.maxY() + top->getContentSize().height);
  title->setPosition(ribbon->getPosition());
  for (Node* part : std::initializer_list<Node*>{top, bottom, ribbon, title}) addChild(part);

  const Rect panel{window.minX(), window.minY() - bottom->getContentSize().height, width,
                   length + top->getContentSize().height + bottom->getContentSize().height +
                       ribbon->getContentSize().height / 2};
  addChild(TouchCloseLayer::Layer(screen.ViewRect(), panel, {this, &GCComboBoxLayer::CloseLayer}));
  setTouchEnabled(true);
  setKeypadEnabled(true);
  return true;
}

void GCComboBoxLayer::AddItem(GCComboBoxItem* item) {
  if (!item) return;
  list_->Add(item);
  list_->TryBoundAction();
}

void GCComboBoxLayer::CloseLayer() {
  setKeypadEnabled(false);
  removeFromParent();
}

void GCComboBoxLayer::Close(Node* sender) { CloseLayer(); }

bool GCComboBoxLayer::onKeyReleased(Key key) {
  return CloseOnBack(this, key, {this, &GCComboBoxLayer::Close});
}
