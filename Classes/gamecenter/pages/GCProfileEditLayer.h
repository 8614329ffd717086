// The form in which a player enters the public profile: photo, nickname, sex, birth year, place, a comment.
// It feeds the request its opener gives it; that request's success removes the page, by its tag.
#pragma once

#include <json/json.h>

#include <string>

#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/services/Http.h"
#include "engine/ui/Menu.h"
#include "gamecenter/requests/GCPageRequests.h"
#include "ui/BaseLayer.h"

class GCComboBoxLayer;
class TextFieldTTFEx;

struct GCEditProfileInfo {
  GCEditProfileInfo() = default;
  explicit GCEditProfileInfo(const GCProfileInfo& profile);
  std::string user_id, nickname;
  int sex = 0, birth = 0;
  std::string comment;
  Ptr<Texture> photo;  // when it is shown elsewhere already
  std::string area;
  int user_type = 0;
  std::string photo_url;
  int nation_type = 0;
};

class GCProfileEditLayer : public BaseLayer {
 public:
  static constexpr int kTag = 20012;
  // Sign-up; `accountLink`: of an account that exists, on a new server.
  static GCProfileEditLayer* Layer(bool accountLink = false);
  static GCProfileEditLayer* Layer(const GCEditProfileInfo& profile);
  bool Init(bool accountLink);
  bool Init(const GCEditProfileInfo& profile);
  void SetRequestHandler(RequestHandlerNode* request) { request_ = request; }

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
  void SetPhotoImg(const std::string& bytes) { photo_ = bytes; }

  void PhotoFromOS(const std::string& bytes);
  void PhotoFail();
  void UpdatePhotoWithCurrentImg(float elapsed);
  void UpdateKakaoPhoto(const HttpResponse& response);

  void Submit(Node* sender);  // sign up
  void NickNameAgree(Node* sender);
  void EditSubmit(Node* sender);  // change the profile
  void Close(Node* sender);
  void CloseLayer();
  void onExit() override;

 private:
  struct Words;
  bool build(const Words& words, bool canChangeNickName, const ItemCallback& complete);
  TextFieldTTFEx* addField(const std::string& placeholder, const Point& place);
  void showPhoto(Texture* texture);
  void openList(const std::string& title, int rows);
  void closeList();
  void say(int text);
  Json::Value signUpBody() const;
  Json::Value updateBody() const;
  void send(const Json::Value& body);

  std::string photo_;    // encoded, as it is uploaded
  bool picked_ = false;  // by the player; a download no longer replaces it
  WeakPtr<GCComboBoxLayer> list_;
  Ptr<TextFieldTTFEx> nickName_, place_, comment_;
  Ptr<Sprite> photoSprite_, photoFrame_;
  Ptr<Label> sexLabel_, birthLabel_;
  int sex_ = 0, birth_ = 0;
  WeakPtr<RequestHandlerNode> request_;
  bool accountLink_ = false, nickNameAgreed_ = false;
};

// Asks for the player's profile, then opens the page to change it.
class GCProfileEditHandler : public GCBaseProfileHandler {
 public:
  void OnOk(const GCProfileInfo& profile) override;
};
