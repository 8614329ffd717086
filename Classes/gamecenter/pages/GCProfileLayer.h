// The first tab of a player's page: the profile.
#pragma once

#include <string>

#include "gamecenter/pages/GCProfileCard.h"
#include "gamecenter/pages/GCTabLayer.h"

class GCProfileLayer : public GCTabLayer {
 public:
  static GCProfileLayer* Layer();
  bool Init();
  void Active() override;
  void Clear() override;
  void ReqProfile();
  void CleanAndReqProfile();

  void Edit(Node* sender);
  void Send(Node* sender);
  void DelFriend(Node* sender);
  void ConfirmDelFriend(Node* sender);

 private:
  void SetInfo(const GCProfileInfo& profile);
  void addButtons();
  void friendDeleted();
  GCProfileInfo profile_;
  Ptr<Node> content_;
  Ptr<GCProfileCard> card_;
  bool needsLoad_ = true;
};
