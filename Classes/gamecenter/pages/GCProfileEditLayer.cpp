#include "gamecenter/pages/GCProfileEditLayer.h"

#include "app/GameAdaptor.h"
#include "core/Contract.h"
#include "core/GCBase64P.h"
#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "data/Photo.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/scene/Action.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/pages/ImagePicker.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/PlatformCalls.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

struct GCProfileEditLayer::Words {
  const std::string& (*text)(int no);
  const char* titleFrame;
  int title, nickName, place, sex, birth, hint, complete;
};

namespace {

constexpr int kYourNickName = 61, kFirstComment = 80;
constexpr int kTooShort = 66, kNoEmoji = 72, kSureOfNickName = 59, kNoPicture = 126;
constexpr int kSexTitle = 105, kBirthTitle = 102, kPlaceTitle = 103;
constexpr const char* kPlaceSetting = "nation_type";
constexpr int kYears = 100;
constexpr float kRowHeight = 41, kPhotoSide = 126;
const ColorA kWhite, kHint{255, 255, 255, 170};

constexpr float kLeft = -284, kCaptionLeft = -110, kFieldText = 17;
constexpr Point kPhotoAt{-204, 80}, kNickNameAt{135, 143}, kSexAt{135, 101}, kBirthAt{135, 59},
    kPlaceAt{135, 17}, kCommentAt{0, -64}, kDoneAt{226, -149};
constexpr Size kFieldSize{298, 34}, kFieldBox{274, 30}, kCommentSize{544, 66};

const std::string& signUpText(int no) {
  static std::string text;
  return text = gcText(no);
}

Point at(const Point& offset) { return DimHelper::Instance().Center() + offset; }

void writePlace(int place) {
  SettingsStore::instance().setInt(kPlaceSetting, place);
  SettingsStore::instance().flush();
}
int readPlace() { return SettingsStore::instance().getInt(kPlaceSetting, -1); }

Label* addLabel(Node* parent, const std::string& text, float fontSize, const ColorA& color,
                const Point& place, const Size& box) {
  Label* label = Label::create(text, kTextFont, fontSize);
  label->setTextColor(color);
  fitLabel(label, box);
  label->setPosition(place);
  parent->addChild(label);
  return label;
}

void setFitted(Label* label, const std::string& text, float fontSize, const Size& box) {
  label->setFontSize(fontSize);
  label->setString(text);
  fitLabel(label, box);
}

std::string trimmed(const std::string& text) {
  const size_t first = text.find_first_not_of(' ');
  return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

std::string base64(const std::string& bytes) {
  std::string text;
  GCBase64P::base64_encode_default(bytes, text);
  return text;
}

}  // namespace

GCEditProfileInfo::GCEditProfileInfo(const GCProfileInfo& profile)
    : user_id(profile.user_id),
      nickname(profile.nickname),
      sex(profile.user_sex),
      birth(profile.user_age),
      comment(profile.user_state),
      area(profile.user_area),
      user_type(profile.user_type),
      photo_url(profile.user_photo),
      nation_type(profile.nation_type) {}

// --- The form

GCProfileEditLayer* GCProfileEditLayer::Layer(bool accountLink) {
  return gcMake<GCProfileEditLayer>(accountLink);
}
GCProfileEditLayer* GCProfileEditLayer::Layer(const GCEditProfileInfo& profile) {
  return gcMake<GCProfileEditLayer>(profile);
}

bool GCProfileEditLayer::build(const Words& words, const ItemCallback& complete) {
  LoadPVRCCZ("gc_profile");
  LoadPVRCCZ("gc_common_1");
  setTag(kTag);
  table_ = Sprite::createWithFrame("gc_table_newprofile.png");
  photoSprite_ = Sprite::createWithFrame("gc_nophoto_newprofile.png");
  MenuItem* done = SpriteMenuItem("gc_btn_complete", words.text(words.complete),
                                  LabelTypeManager::Instance()->labelType11, complete);
  if (!BaseLayer::init() || !table_ || !photoSprite_ || !done) return false;
  GCPage::shadeBehind(this);
  readPictureFromRight(table_);
  table_->setPosition(at({}));
  addChild(table_);
  setTouchEnabled(true);
  AddTitle(this, words.titleFrame, words.text(words.title), at({0, 196}));
  photoSprite_->setPosition(at(kPhotoAt));
  addChild(photoSprite_, 1);

  const std::pair<int, float> captions[] = {{words.nickName, kNickNameAt.y},
                                            {words.sex, kSexAt.y},
                                            {words.birth, kBirthAt.y},
                                            {words.place, kPlaceAt.y}};
  for (const auto& [text, y] : captions) {
    addLabel(this, words.text(text), 15, kInk, at({kCaptionLeft, y}), {96, 30})->setAnchorPoint(0, 0.5f);
  }
  addLabel(this, words.text(words.hint), 15, kInk, at({kLeft, kDoneAt.y}), {430, 30})
      ->setAnchorPoint(0, 0.5f);

  tapAreas_ = Menu::create();
  addChild(tapAreas_);
  addTapArea(kPhotoAt, {160, 160}, &GCProfileEditLayer::ChangePhoto);
  addTapArea(kPlaceAt, kFieldSize, &GCProfileEditLayer::ChangePlace);
  addTapArea(kSexAt, kFieldSize, &GCProfileEditLayer::ChangeSex);
  addTapArea(kBirthAt, kFieldSize, &GCProfileEditLayer::ChangeBirth);
  addTapArea(kCommentAt, {568, 88}, &GCProfileEditLayer::ChangeComment);
  done->setPosition(at(kDoneAt));
  tapAreas_->addChild(done);

  place_ = addField("", at(kPlaceAt));
  comment_ = addField("", at(kCommentAt));
  comment_->setBox(kCommentSize);
  comment_->setTypedColor(kInk);
  comment_->SetMaxLen(30);
  comment_->SetShortLen(31);
  sexLabel_ = addLabel(this, "", kFieldText, kWhite, at(kSexAt), kFieldBox);
  birthLabel_ = addLabel(this, "", kFieldText, kWhite, at(kBirthAt), kFieldBox);
  return true;
}

void GCProfileEditLayer::addTapArea(const Point& place, const Size& size,
                                    void (GCProfileEditLayer::*change)(Node*)) {
  MenuItem* area = EmptyMenuItem(size, {this, change});
  area->setPosition(at(place));
  tapAreas_->addChild(area);
}

TextFieldTTFEx* GCProfileEditLayer::addField(const std::string& placeholder, const Point& place) {
  TextFieldTTFEx* field = TextFieldTTFEx::textFieldWithPlaceHolderEx(placeholder, kTextFont, kFieldText);
  field->setPlaceholderColor(kHint);
  field->setPosition(place);
  addChild(field);
  return field;
}

bool GCProfileEditLayer::Init(bool accountLink) {
  const Words words{.text = signUpText,
                    .titleFrame = "gc_title_newprofile.png",
                    .title = 58,
                    .nickName = 60,
                    .place = 55,
                    .sex = 105,
                    .birth = 102,
                    .hint = 84,
                    .complete = 97};
  accountLink_ = accountLink;
  if (!build(words, {this, &GCProfileEditLayer::Submit})) return false;
  addTapArea(kNickNameAt, kFieldSize, &GCProfileEditLayer::ChangeNickName);
  nickName_ = addField(gcText(kYourNickName), at(kNickNameAt));
  if (readPlace() < 0) writePlace(kElsewhere);
  place_->setPlaceholder(PlaceString(readPlace()));
  place_->setPlaceholderColor(kWhite);  // not pale like a hint: this placeholder is the player's place
  comment_->setString(gcText(kFirstComment));
  comment_->SetOriString(gcText(kFirstComment));
  SetSex(0);
  SetBirth(0);
  return true;
}

bool GCProfileEditLayer::Init(const GCEditProfileInfo& profile) {
  const Words words{.text = DataManager::gameCenterText,
                    .titleFrame = "gc_profile_edit_title.png",
                    .title = 102,
                    .nickName = 107,
                    .place = 365,
                    .sex = 190,
                    .birth = 295,
                    .hint = 370,
                    .complete = 87};
  if (!build(words, {this, &GCProfileEditLayer::EditSubmit})) return false;
  // Hides the field in the form's picture, since nicknames cannot be changed.
  ColorLayer* plate = ColorLayer::create({255, 244, 220}, kFieldSize.width + 4, kFieldSize.height + 4);
  plate->setPlacedByCorner(false);
  plate->setPosition(at(kNickNameAt));
  addChild(plate);
  nickName_ = addField(gcText(kYourNickName), at(kNickNameAt));
  nickName_->setTypedColor(kInk);
  SetNickName(profile.nickname);
  SetPlace(profile.nation_type);
  comment_->setString(profile.comment);
  comment_->SetOriString(profile.comment);
  SetSex(profile.sex);
  SetBirth(profile.birth);
  setKeypadEnabled(true);
  if (profile.photo) {
    showPhoto(profile.photo);
  } else if (!profile.photo_url.empty()) {
    HttpClientHelper::GetOwnPhoto(profile.photo_url, {this, &GCProfileEditLayer::UpdateKakaoPhoto});
  }
  return true;
}

bool GCProfileEditLayer::onTouchBegan(Touch* touch) {
  return table_->containsWorldPoint(touch->getLocation());
}

bool GCProfileEditLayer::onKeyReleased(Key key) {
  return CloseOnBack(this, key, {this, [this](Node*) { removeFromParent(); }});
}

void GCProfileEditLayer::SetNickName(const std::string& text) {
  if (!text.empty()) nickName_->setString(text);
}

void GCProfileEditLayer::SetSex(int sex) {
  sex_ = sex;
  setFitted(sexLabel_, SexString(sex), kFieldText, kFieldBox);
}

void GCProfileEditLayer::SetBirth(int year) {
  birth_ = year;
  setFitted(birthLabel_, BirthString(year), kFieldText, kFieldBox);
}

void GCProfileEditLayer::SetPlace(int place) {
  setFitted(place_, PlaceString(place), kFieldText, kFieldBox);
  writePlace(place);
}

void GCProfileEditLayer::ChangeNickName(Node* sender) {
  nickName_->SetMaxLen(kLongestNickname);
  nickName_->SetShortLen(11);
  nickName_->attachWithIME();
}

void GCProfileEditLayer::ChangeComment(Node* sender) { comment_->attachWithIME(); }

// --- Lists to choose from

GCComboBoxLayer* GCProfileEditLayer::openList(int title, int rows) {
  closeList();
  GCComboBoxLayer* list = GCComboBoxLayer::Layer(gcText(title), rows, kRowHeight);
  if (!list) return nullptr;
  list_ = list;
  getParent()->addChild(list, getZOrder());
  return list;
}

void GCProfileEditLayer::closeList() {
  if (list_) list_->CloseLayer();
}

void GCProfileEditLayer::ChangeSex(Node* sender) {
  GCComboBoxLayer* list = openList(kSexTitle, 3);
  for (int sex = 0; list && sex <= 2; ++sex) {
    list->AddItem(GCComboSexItem::Item(sex, {this, &GCProfileEditLayer::PickSex}));
  }
}

void GCProfileEditLayer::ChangeBirth(Node* sender) {
  GCComboBoxLayer* list = openList(kBirthTitle, 6);
  const ItemCallback pick{this, &GCProfileEditLayer::PickBirth};
  if (list) list->AddItem(GCComboBirthItem::Item(0, pick));
  const int thisYear = LocalTime(Clock::epochSeconds()).tm_year + 1900;
  for (int age = 1; list && age <= kYears; ++age) list->AddItem(GCComboBirthItem::Item(thisYear - age, pick));
}

void GCProfileEditLayer::ChangePlace(Node* sender) {
  GCComboBoxLayer* list = openList(kPlaceTitle, 6);
  if (!list) return;
  for (const int place : PlacesInOrder()) {
    list->AddItem(GCComboPlaceItem::Item(place, {this, &GCProfileEditLayer::PickPlace}));
  }
}

// An action closes the list of choices, so that the tapped row can first handle its touch to the end.
void GCProfileEditLayer::PickSex(Node* row) {
  runAction(Actions::call({this, &GCProfileEditLayer::closeList}));
  SetSex(row->getTag());
}
void GCProfileEditLayer::PickBirth(Node* row) {
  runAction(Actions::call({this, &GCProfileEditLayer::closeList}));
  SetBirth(row->getTag());
}
void GCProfileEditLayer::PickPlace(Node* row) {
  runAction(Actions::call({this, &GCProfileEditLayer::closeList}));
  SetPlace(row->getTag());
}

// --- The photo

void GCProfileEditLayer::ChangePhoto(Node* sender) { GetPhotoFromAlbum(sender); }

void GCProfileEditLayer::GetPhotoFromAlbum(Node* sender) {
  ImagePicker::Instance().PickFromAlbum({this, &GCProfileEditLayer::PhotoFromOS}, nullptr);
}
void GCProfileEditLayer::GetPhotoFromCamera(Node* sender) {
  ImagePicker::Instance().PickFromCamera({this, &GCProfileEditLayer::PhotoFromOS}, nullptr);
}

void GCProfileEditLayer::PhotoFromOS(const std::string& bytes) {
  if (bytes.empty()) return;
  const std::string photo = PhotoForUpload(bytes);
  if (photo.empty()) return showNotice(kNoPicture);
  photo_ = photo;
  picked_ = true;
  scheduleOnce(&GCProfileEditLayer::UpdatePhotoWithCurrentImg, 0.1f);
}

void GCProfileEditLayer::UpdateKakaoPhoto(const HttpResponse& response) {
  if (picked_) return;
  HttpClientHelper::ParseKakaoPhoto(response, photo_);
  scheduleOnce(&GCProfileEditLayer::UpdatePhotoWithCurrentImg, 0.1f);
}

void GCProfileEditLayer::UpdatePhotoWithCurrentImg(float elapsed) {
  if (photo_.empty()) return;
  const Image* image = Image::create(photo_);
  if (!image) return photo_.clear();
  showPhoto(Texture::create(*image));
}

void GCProfileEditLayer::showPhoto(Texture* texture) {
  Sprite* photo = texture ? Sprite::createWithTexture(texture) : nullptr;
  if (!photo) return;
  FitSprite(photo, kPhotoSide);
  photo->setPosition(photoSprite_->getPosition());
  photoSprite_->removeFromParent();
  photoSprite_ = photo;
  addChild(photo, 1);
  if (photoFrame_) return;
  photoFrame_ = Sprite::createWithFrame("gc_prame_newprofile.png");
  if (!photoFrame_) return;
  photoFrame_->setPosition(photo->getPosition());
  addChild(photoFrame_, 2);
}

// --- Sending

void GCProfileEditLayer::showNotice(int text) { showPopup(GCPopup::Popup(gcText(text))); }

void GCProfileEditLayer::showPopup(GCPopup* popup) {
  if (!popup) return;
  if (popup_) popup_->removeFromParent();
  addChild(popup, 3);
  popup_ = popup;
}

Json::Value GCProfileEditLayer::commonBody() const {
  Json::Value body;
  body["nickname"] = nickName_->getString();
  body["user_area"] = PlaceString(readPlace());
  body["nation_type"] = readPlace();
  body["app_version"] = std::string(getAppVersionNamePLT());
  return body;
}

Json::Value GCProfileEditLayer::signUpBody() const {
  Json::Value body = commonBody();
  body["language_type"] = LanguageUtil::Instance().getCurrentLanguageType();
  body["user_sex"] = sex_;
  body["user_age"] = birth_;
  body["user_state"] = comment_->getString();
  body["pushid"] = SettingsStore::instance().getText("pushid");
  body["push_type"] = GameAdaptor::GetPushType();
  body["market_id"] = GameAdaptor::GetMarketId();
  body["device_id"] = getUUIDPLT();

  owner_.write(body);
  if (accountLink_) {
    body["account_id"] = GCGameCenterInfo::Instance().GetClientAccountID();
    body["server_num"] = GCGameCenterInfo::Instance().GetServerNum();
  }
  body["photo"] = photo_.empty() ? Json::Value(0) : Json::Value(base64(photo_));
  return body;
}

Json::Value GCProfileEditLayer::updateBody() const {
  Json::Value body = commonBody();
  const Json::Value mine = GCMine();
  for (const char* proof : {"user_id", "user_key"}) body[proof] = mine[proof];
  body["sex"] = sex_;
  body["birth"] = birth_;
  body["place"] = place_->getString();
  body["comment"] = comment_->getString();
  if (!photo_.empty()) body["photo"] = base64(photo_);
  return body;
}

void GCProfileEditLayer::send(const Json::Value& body) {
  if (!request_) return;
  GCLoadingCircle::Show();
  request_->SetData(body);
  GameCenterServer::Instance().Request(request_.get());
}

void GCProfileEditLayer::Submit(Node* sender) {
  // The servers refuse a nickname with spaces around it.
  const std::string name = trimmed(nickName_->getString());
  nickName_->setString(name);
  if (Utf8::length(name) <= 1) return showNotice(kTooShort);
  if (cc_contain_pua(name, static_cast<int>(name.size()))) return showNotice(kNoEmoji);
  if (name == agreedNickName_) return send(signUpBody());
  const ItemCallback agree = [=, this](Node* button) {
    nickName_->setString(name);  // the player may have changed it below the question
    NickNameAgree(button);
  };
  showPopup(GCPopup::Popup(fillText(gcText(kSureOfNickName), {name}), agree, nullptr));
}

void GCProfileEditLayer::NickNameAgree(Node* sender) {
  agreedNickName_ = nickName_->getString();
  Submit(sender);
}

void GCProfileEditLayer::EditSubmit(Node* sender) { send(updateBody()); }

void GCProfileEditLayer::onExit() {
  logLine("profileditexit");
  closeList();
  BaseLayer::onExit();
}

// --- The requests

void GCProfileUpdateHandler::OnOk() {
  Ptr<Node> alive = this;
  GCGameCenterInfo::Instance().SetSexState(gcNumber(GetData(), "sex"));
  GCGameCenterInfo::Instance().SetAgeState(gcNumber(GetData(), "birth"));
  getParent()->removeChildByTag(GCProfileEditLayer::kTag);
  removeFromParent();
  GameAdaptor::UpdatePhoto(SocialService::Instance().GameID());
}

void GCProfileEditHandler::OnOk(const GCProfileInfo& profile) {
  Ptr<GCProfileUpdateHandler> update(new GCProfileUpdateHandler);
  getParent()->addChild(update);
  if (GCProfileEditLayer* page = GCProfileEditLayer::Layer(GCEditProfileInfo(profile))) {
    page->SetRequestHandler(update);
    getParent()->addChild(page);
  }
  runAction(Actions::removeSelf());
}
