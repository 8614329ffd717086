// The form for the player's public profile. Whoever opens the form must call SetRequestHandler with the
// request that sends the profile.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/graphics/Sprite.h"
#include "engine/services/Http.h"
#include "engine/ui/Menu.h"
#include "gamecenter/pages/GCComboBoxLayer.h"
#include "gamecenter/requests/GCPageRequests.h"
#include "gamecenter/widgets/TextFieldTTFEx.h"
#include "platform/SocialService.h"
#include "ui/BaseLayer.h"

struct GCEditProfileInfo {
  GCEditProfileInfo() = default;
  explicit GCEditProfileInfo(const GCProfileInfo& profile);
  std::string user_id, nickname;
  int sex = 0, birth = 0;
  std::string comment;
  Ptr<Texture> photo;  // null: the photo is loaded from `photo_url`
  std::string area;
  int user_type = 0;
  std::string photo_url;
  int nation_type = 0;
};

class GCPopup;

class GCProfileEditLayer : public BaseLayer {
 public:
  static constexpr int kTag = 20012;
  // The form to sign up a new player. `accountLink`: the player's account exists, but has no game on this
  // server yet.
  static GCProfileEditLayer* Layer(bool accountLink = false);
  static GCProfileEditLayer* Layer(const GCEditProfileInfo& profile);
  bool Init(bool accountLink);
  bool Init(const GCEditProfileInfo& profile);
  void SetRequestHandler(RequestHandlerNode* request) { request_ = request; }
  // `owner`: the platform account with which a new player signs up.
  void SetOwner(const PlatformAccount& owner) { owner_ = owner; }

  void ChangePhoto(Node* sender);
  void GetPhotoFromAlbum(Node* sender);
  void GetPhotoFromCamera(Node* sender);
  void ChangeNickName(Node* sender);
  void ChangeComment(Node* sender);
  void ChangeSex(Node* sender);
  void ChangeBirth(Node* sender);
  void ChangePlace(Node* sender);
  void PickSex(Node* row);
  void PickBirth(Node* row);
  void PickPlace(Node* row);
  void SetSex(int sex);
  void SetBirth(int year);
  void SetPlace(int place);
  void SetNickName(const std::string& text);

  void PhotoFromOS(const std::string& bytes);
  void UpdatePhotoWithCurrentImg(float elapsed);
  void UpdateKakaoPhoto(const HttpResponse& response);

  void Submit(Node* sender);  // signs a new player up
  void NickNameAgree(Node* sender);
  void EditSubmit(Node* sender);  // sends the changed profile
  void onExit() override;
  bool onTouchBegan(Touch* touch) override;
  bool onKeyReleased(Key key) override;

 private:
  struct Words;
  bool build(const Words& words, const ItemCallback& complete);
  void addTapArea(const Point& place, const Size& size, void (GCProfileEditLayer::*change)(Node*));
  TextFieldTTFEx* addField(const std::string& placeholder, const Point& place);
  void showPhoto(Texture* texture);
  GCComboBoxLayer* openList(int title, int rows);
  void closeList();
  void showNotice(int text);
  void showPopup(GCPopup* popup);
  Json::Value commonBody() const;
  Json::Value signUpBody() const;
  Json::Value updateBody() const;
  void send(const Json::Value& body);

  std::string photo_;    // the bytes of the picture file to upload; empty: none
  bool picked_ = false;  // the player has chosen a new photo in this form
  WeakPtr<GCComboBoxLayer> list_;
  WeakPtr<Node> popup_;
  Ptr<Menu> tapAreas_;
  Ptr<TextFieldTTFEx> nickName_, place_, comment_;
  Ptr<Sprite> table_, photoSprite_, photoFrame_;
  Ptr<Label> sexLabel_, birthLabel_;
  int sex_ = 0, birth_ = 0;
  WeakPtr<RequestHandlerNode> request_;
  PlatformAccount owner_;
  bool accountLink_ = false;
  std::string agreedNickName_;
};

// Sends the changed profile and closes the form.
class GCProfileUpdateHandler : public GCBaseProfileUpdateHandler {
 public:
  void OnOk() override;
};

// Requests the player's profile, then opens the form to change it.
class GCProfileEditHandler : public GCBaseProfileHandler {
 public:
  void OnOk(const GCProfileInfo& profile) override;
};
