#include "gamecenter/widgets/GCLanguageChange.h"

#include "app/GameAdaptor.h"
#include "core/Contract.h"
#include "core/LanguageUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/User.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 393, kQuestion = 401;
constexpr float kRowHeight = 49;
}  // namespace

GCLanguageChange* GCLanguageChange::Layer() { return make<GCLanguageChange>(); }

bool GCLanguageChange::init() {
  // "Select Language" is in English for players who cannot read the current language.
  if (!build("image/language.plist", DataManager::gameCenterText(kTitle), "Select Language", kRowHeight)) {
    return false;
  }
  for (const LanguageData& language : DataManager::Instance().getLanguageDataMap()) {
    MenuItem* row = SpriteMenuItem("btn_language", nullptr);
    if (!row) return false;
    row->setUserNumber(language.getNo());
    Label* name = Label::create(language.getText(), kCaptionFont, 20);
    name->enableOutline(kInk, 2);
    name->setPosition(173, 24.5f);
    row->addChild(name);
    addRetainItem(row);
  }
  reloadRows();
  return true;
}

void GCLanguageChange::ask(MenuItem* row) {
  const int language = row->getUserNumber();
  const LanguageData* data = DataManager::Instance().getLanguageData(language);
  if (!data) return;
  askFirst(fillText(DataManager::gameCenterText(kQuestion), {data->getText() + " "}),
           [this, language] { requestLanguage(language); });
}

void GCLanguageChange::requestLanguage(int language) {
  const GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  language_ = language;
  Json::Value request;
  request["user_id"] = info.GetClientUserID();
  request["user_key"] = LoginUser::Instance().getUserKey();
  request["language_type"] = std::to_string(language);
  HttpClientHelper::SendUntilAnswered(info.GetLoginAddress() + "option_update.php", request,
                                      {this, &GCLanguageChange::responseLanguage});
  setBusy(true);
}

void GCLanguageChange::responseLanguage(const HttpResponse& response) {
  deselect();
  setBusy(false);
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer) ||
      Value::integer(answer, "result") != Result::Ok) {
    return OnError();
  }
  LanguageUtil::Instance().changeCurrentLanguage(language_);
  GameAdaptor::ReLogin();
}

void GCLanguageChange::menuCallback(Node* sender) {
  Ptr<Node> alive = this;
  GameAdaptor::ReturnGame(false);
  removeFromParent();
}

void GCLanguageChange::onExit() {
  logLine("languagechangeexit");
  GCListPage::onExit();
}

bool GCLanguageChange::onKeyReleased(Key key) {
  if (key == Key::Back) logLine("keyback clicked GCLanguageChange");
  return GCListPage::onKeyReleased(key);
}
