#include "gamecenter/pages/GCTransLanguage.h"

#include <cmath>
#include <utility>

#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "core/Languages.h"
#include "engine/base/Value.h"
#include "engine/scene/Action.h"
#include "engine/scene/Director.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/pages/GCComboBoxLayer.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPopup.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kLanguage = 120, kOriginal = 122, kTranslation = 123, kAgain = 124,
              kFailed = 125;  // text numbers
constexpr const char* kSource = "trans_source_language";
constexpr const char* kTarget = "trans_target_language";
constexpr int kDepth = 20151128;
constexpr float kMargin = 9;

int sourceCode() { return SettingsStore::instance().getInt(kSource, 1); }
int targetCode() {
  const int language = LanguageUtil::Instance().getCurrentLanguageType();
  return SettingsStore::instance().getInt(kTarget, GCTransLanguage::getLanguageCode(language));
}

std::string nameOf(int code) {
  const GCTransLanguageData* language = GCTextDb::getInstance().getTransLanguageCode(code);
  return language ? language->language : "";
}
// Returns a language's short name, such as "en".
std::string codeTextOf(int code, const char* fallback) {
  const GCTransLanguageData* language = GCTextDb::getInstance().getTransLanguageCode(code);
  return language && !language->languageCodeText.empty() ? language->languageCodeText : fallback;
}
}  // namespace

MenuItem* TranslateButton(const ItemCallback& callback) {
  LoadPVRCCZ("gc_trans_language");
  return SpriteMenuItem("gc_btn_translate", gcText(kTranslateText), LabelTypeManager::Instance()->labelType4,
                        callback);
}
void AddTranslateButton(Node* page, const Point& place, const ItemCallback& callback) {
  if (MenuItem* button = TranslateButton(callback)) AddMenu(page, {button}, place);
}

int GCTransLanguage::getLanguageCode(int languageType) { return languageOf(languageType).serviceNumber; }

GCTransLanguage* GCTransLanguage::create(const std::string& text) {
  GCTransLanguage* popup = gcMake<GCTransLanguage>(text);
  if (popup) popup->requestTransLanguage();
  return popup;
}

void GCTransLanguage::Show(const std::string& text) {
  Scene* scene = Director::instance().getRunningScene();
  if (!scene || text.empty()) return;
  if (GCTransLanguage* popup = create(text)) scene->addChild(popup, kDepth);
}

bool GCTransLanguage::Init(const std::string& text) {
  LoadPVRCCZ("gc_trans_language");
  if (!buildWindow(gcText(kTranslateText))) return false;
  text_ = text;
  source_ = addBoard(kOriginal, 62);
  source_.show(text);
  translation_ = addBoard(kTranslation, -82);
  sourceButton_ = addLanguageButton(131, sourceCode(), &GCTransLanguage::clickSourceLanguage);
  targetButton_ = addLanguageButton(-13, targetCode(), &GCTransLanguage::clickTargetLanguage);
  AddMenu(this,
          {SpriteMenuItem("btn_write_board_trans", gcText(kAgain), LabelTypeManager::Instance()->labelType15,
                          {this, &GCTransLanguage::clickTrans})},
          FromCentre(0, -165));
  return true;
}

GCTransLanguage::Board GCTransLanguage::addBoard(int caption, float y) {
  AddText(this, gcText(caption), 16, kInk, FromCentre(-277, y + 69), 0, 300);
  const Sprite* ground = AddSprite(this, "gc_subtable_board_write.png", FromCentre(0, y));
  const Size size = ground ? ground->getContentSize() : Size{554, 98};
  const Size view{size.width - 2 * kMargin, size.height - 2 * kMargin};
  Board board{ScrollView::create(view), Label::create("", kTextFont, 18, {view.width, 0})};
  board.view->setDirection(ScrollDirection::Vertical);
  board.view->setPosition(FromCentre(-view.width / 2, y - view.height / 2));
  board.text->setTextColor(kInk);
  board.text->setAnchorPoint(0, 0);
  board.view->addChild(board.text);
  addChild(board.view);
  return board;
}

void GCTransLanguage::Board::show(const std::string& words) {
  text->setString(words);
  view->setScrolledSize(text->getContentSize());
  view->setContentOffset({0, std::trunc(view->getViewSize().height - text->getContentSize().height)});
}

MenuItem* GCTransLanguage::addLanguageButton(float y, int code, void (GCTransLanguage::*click)(Node*)) {
  MenuItem* button =
      SpriteMenuItem("btn_language_trans", nameOf(code), LabelTypeManager::Instance()->labelType4,
                     {this, click}, false, {170, 30});
  AddMenu(this, {button}, FromCentre(164, y));
  return button;
}

// --- Requests

void GCTransLanguage::requestTransLanguage() {
  if (std::exchange(busy_, true)) return;
  GCLoadingCircle::Show();
  Json::Value request;
  request["source"] = codeTextOf(sourceCode(), "");
  request["target"] = codeTextOf(targetCode(), "en");
  request["q"].append(text_);
  HttpClientHelper::SendTranslate(request, {this, &GCTransLanguage::responseTransLanguage});
}

void GCTransLanguage::responseTransLanguage(const HttpResponse& response) {
  endBusy();
  Json::Value answer;
  if (!HttpClientHelper::ParseTranslateData(response, answer))
    return ShowPopup(GCPopup::Popup(gcText(kFailed)));
  const Json::Value& all = Value::member(Value::member(answer, "data"), "translations");
  translation_.show(htmlEntitiesDecode(Value::text(Value::element(all, 0), "translatedText")));
}

void GCTransLanguage::endBusy() {
  if (std::exchange(busy_, false)) GCLoadingCircle::Hide();
}

void GCTransLanguage::onExit() {
  endBusy();
  GCPage::onExit();
}

// --- The languages

void GCTransLanguage::clickSourceLanguage(Node* sender) {
  openList({this, &GCTransLanguage::selectSourceLanguage});
}
void GCTransLanguage::clickTargetLanguage(Node* sender) {
  openList({this, &GCTransLanguage::selectTargetLanguage});
}

void GCTransLanguage::openList(const ItemCallback& select) {
  closeList();
  GCComboBoxLayer* list = GCComboBoxLayer::Layer(gcText(kLanguage), 6, 41);
  if (!list) return;
  list_ = list;
  addChild(list, 1);
  for (const auto& [no, language] : GCTextDb::getInstance().getTransLanguages()) {
    list->AddItem(gcMake<GCComboBoxItem>(language.languageCode, language.language, 16.0f, select));
  }
}

void GCTransLanguage::closeList() {
  if (list_) list_->removeFromParent();
}

// An action closes the list of languages, so that the tapped row can first handle its touch to the end.
void GCTransLanguage::selectSourceLanguage(Node* row) {
  SettingsStore::instance().setInt(kSource, row->getTag());
  setLabelSpriteName(sourceButton_, nameOf(row->getTag()));
  runAction(Actions::call({this, &GCTransLanguage::closeList}));
}

void GCTransLanguage::selectTargetLanguage(Node* row) {
  SettingsStore::instance().setInt(kTarget, row->getTag());
  setLabelSpriteName(targetButton_, nameOf(row->getTag()));
  runAction(Actions::call({this, &GCTransLanguage::closeList}));
  requestTransLanguage();
}
