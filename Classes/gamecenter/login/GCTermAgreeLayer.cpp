#include "gamecenter/login/GCTermAgreeLayer.h"

#include "app/AdBrixController.h"
#include "core/GCTextDb.h"
#include "engine/graphics/Sprite.h"
#include "engine/services/SettingsStore.h"
#include "engine/ui/ScrollView.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 101, kAgreeUse = 99, kAgreeInfo = 100;
constexpr const char* kUseSetting = "gc_agree_use";
constexpr const char* kInfoSetting = "gc_agree_info";
constexpr Size kColumn{260, 220};

ToggleItem* toggle(const std::string& name, int text, const ItemCallback& callback) {
  return ToggleItemOf((name + "_pressed.png").c_str(), (name + ".png").c_str(), gcText(text),
                      LabelTypeManager::Instance()->labelType15, callback, false, {212, 44}, {163, 29});
}
}  // namespace

GCTermAgreeLayer* GCTermAgreeLayer::Layer(const Terms& information, const Terms& use) {
  return gcMake<GCTermAgreeLayer>(information, use);
}

bool GCTermAgreeLayer::Init(const Terms& information, const Terms& use) {
  LoadPVRCCZ("gc_term");
  LoadPVRCCZ("gc_common_1");
  if (!Layer::init()) return false;
  addChild(ColorLayer::create({0, 0, 0, kGCDim}));
  const Point centre = DimHelper::Instance().Center();
  if (!AddSprite(this, "gc_table_article.png", centre - Point{0, 15})) return false;
  AddTitle(this, "gc_title_popup.png", gcText(kTitle), centre + Point{0, 194});

  addTerms(use, centre + Point{-280, -115});
  addTerms(information, centre + Point{20, -115});
  useToggle_ = toggle("gc_btn_agree_01", kAgreeUse, {this, &GCTermAgreeLayer::ToggleUseTerm});
  infoToggle_ = toggle("gc_btn_agree_02", kAgreeInfo, {this, &GCTermAgreeLayer::ToggleInfoTerm});
  Menu* menu = Menu::create({useToggle_, infoToggle_});
  menu->alignHorizontally(20);
  menu->setPosition(centre - Point{0, 170});
  addChild(menu);
  return true;
}

void GCTermAgreeLayer::addTerms(const Terms& terms, const Point& place) {
  std::vector<Label*> labels;
  float height = 0;
  for (const std::string& paragraph : terms) {
    Label* label = Label::create(paragraph, kTextFont, 14, {kColumn.width, 0});
    label->setTextColor(kInk);
    label->setAnchorPoint(0, 0);
    height += label->getContentSize().height;
    labels.push_back(label);
  }
  ScrollView* view = ScrollView::create(kColumn);
  view->setDirection(ScrollDirection::Vertical);
  view->setPosition(place);
  view->setScrolledSize({kColumn.width, height});
  view->setContentOffset({0, kColumn.height - height});
  float top = height;
  for (Label* label : labels) {
    top -= label->getContentSize().height;
    label->setPosition(0, top);
    view->addChild(label);
  }
  addChild(view);
}

void GCTermAgreeLayer::ToggleUseTerm(Node* sender) { agree(kUseSetting, useToggle_); }
void GCTermAgreeLayer::ToggleInfoTerm(Node* sender) { agree(kInfoSetting, infoToggle_); }

void GCTermAgreeLayer::agree(const char* setting, const ToggleItem* toggle) {
  SettingsStore& settings = SettingsStore::instance();
  settings.setBool(setting, toggle->getSelectedIndex() == 1);
  settings.flush();
  if (!settings.getBool(kUseSetting) || !settings.getBool(kInfoSetting)) return;
  useToggle_->setEnabled(false);
  infoToggle_->setEnabled(false);
  scheduleOnce(&GCTermAgreeLayer::MoveNext, 0.5f);
}

void GCTermAgreeLayer::MoveNext(float elapsed) {
  Ptr<Node> alive = this;
  if (auto* page = dynamic_cast<GCLoginCenter*>(getParent())) {
    AdBrixController::agreeCompleteTime();
    page->checkClientAccountID();
  }
  removeFromParent();
}
