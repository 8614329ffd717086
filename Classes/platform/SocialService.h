// Access to the social platform that the player signs in with.
#pragma once

#include <json/value.h>

#include <memory>
#include <string>
#include <vector>

#include "core/Contract.h"
#include "platform/Bridge.h"

class Layer;

struct SocialUserInfo {
  std::string user_id;
  std::string game_user_id;  // the user's id in the game; not part of a platform's answer
  std::string nickname, profile_image_url;
  bool message_blocked = false;
  std::string hashed_talk_user_id;
};

// What a platform can do. By default, a request calls `failure`. GuestLogin and Friends, which have no such
// parameter, call `result` with 0.
class ISocialService {
 public:
  virtual ~ISocialService() = default;
  virtual void Init() {}
  virtual bool HasToken() { return false; }
  virtual bool IsGuest() { return false; }
  virtual const std::string& SocialID() = 0;
  virtual const std::string& SocialNickName() { return none(); }
  virtual const std::string& SocialImgUrl() { return none(); }
  virtual void EmptySocialID() {}
  virtual const std::vector<SocialUserInfo>& AppFriendList() { return nobody(); }
  virtual const std::vector<SocialUserInfo>& FriendList() { return nobody(); }
  // `noChooser`: the player is not asked to choose between a new and an old game.
  virtual void Login(const SocialResult& result, const SocialFailure& failure, bool noChooser) { failure(); }
  // Shows or hides the platform's own sign-in button.
  virtual void OfferSignIn(bool offered) {}
  virtual void GuestLogin(const SocialResult& result) { result(0); }
  virtual void Friends(const SocialResult& result) { result(0); }
  virtual void Logout(const SocialResult& result, const SocialFailure& failure) { failure(); }
  virtual void Unregister(const SocialResult& result, const SocialFailure& failure) { failure(); }
  virtual void SendMessage(const std::string& receiver, const std::string& text, const SocialResult& result,
                           const SocialFailure& failure) {
    failure();
  }
  virtual void Share(const SocialResult& result, const SocialFailure& failure) { failure(); }
  virtual Layer* CreateLoginLayer() { return nullptr; }
  virtual void subMitScore(int score, const SocialResult& result, const SocialFailure& failure) { failure(); }
  virtual void showLeaderBoard(const SocialResult& result, const SocialFailure& failure) { failure(); }
  virtual void unAchievement(int number, const SocialResult& result, const SocialFailure& failure) {
    failure();
  }
  virtual void achievementShow(const SocialResult& result, const SocialFailure& failure) { failure(); }

 protected:
  static const std::string& none();
  static const std::vector<SocialUserInfo>& nobody();
};

// An account at a platform, as the account server identifies it.
struct PlatformAccount {
  ConfirmType type = kConfirmNone;
  std::string id;
  void write(Json::Value& request) const;
};

class SocialService {
 public:
  static SocialService& Instance();
  void open();  // call this at launch: selects this edition's platform
  explicit SocialService(std::unique_ptr<ISocialService> service) : service_(std::move(service)) {}

  void SetGameID(const std::string& id) { gameId_ = id; }  // has no effect, not even on GameID
  const std::string& GameID() const;                       // the user id that game-center requests send
  bool isGoogleGameCenter() const;
  PlatformAccount account() const;  // has no id while nobody is signed in

  void Init() { service_->Init(); }
  bool HasToken() { return service_->HasToken(); }
  bool IsGuest() { return service_->IsGuest(); }
  const std::string& SocialID() { return service_->SocialID(); }
  const std::string& SocialNickName() { return service_->SocialNickName(); }
  const std::string& SocialImgUrl() { return service_->SocialImgUrl(); }
  void EmptySocialID() { service_->EmptySocialID(); }
  const std::vector<SocialUserInfo>& AppFriendList() { return service_->AppFriendList(); }
  const std::vector<SocialUserInfo>& FriendList() { return service_->FriendList(); }
  void Login(const SocialResult& result, const SocialFailure& failure = nullptr, bool noChooser = false) {
    service_->Login(result, failure, noChooser);
  }
  void OfferSignIn(bool offered) { service_->OfferSignIn(offered); }
  void GuestLogin(const SocialResult& result) { service_->GuestLogin(result); }
  void Friends(const SocialResult& result) { service_->Friends(result); }
  // By default, a failure shows no message.
  void Logout(const SocialResult& result, const SocialFailure& failure = [] { return true; }) {
    service_->Logout(result, failure);
  }
  void Unregister(const SocialResult& result, const SocialFailure& failure = nullptr) {
    service_->Unregister(result, failure);
  }
  void SendMessage(const std::string& receiver, const std::string& text, const SocialResult& result,
                   const SocialFailure& failure = nullptr) {
    service_->SendMessage(receiver, text, result, failure);
  }
  void Share(const SocialResult& result, const SocialFailure& failure = nullptr) {
    service_->Share(result, failure);
  }
  Layer* CreateLoginLayer() { return service_->CreateLoginLayer(); }
  void subMitScore(int score, const SocialResult& result = nullptr, const SocialFailure& failure = nullptr) {
    service_->subMitScore(score, result, failure);
  }
  void showLeaderBoard(const SocialResult& result = nullptr, const SocialFailure& failure = tellNoPage) {
    service_->showLeaderBoard(result, failure);
  }
  void unAchievement(int number, const SocialResult& result = nullptr,
                     const SocialFailure& failure = nullptr) {
    service_->unAchievement(number, result, failure);
  }
  void achievementShow(const SocialResult& result = nullptr, const SocialFailure& failure = tellNoPage) {
    service_->achievementShow(result, failure);
  }

 private:
  static bool tellNoPage();  // tells the player that the platform has no such page
  std::unique_ptr<ISocialService> service_;
  std::string gameId_;
};
