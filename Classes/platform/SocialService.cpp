#include "platform/SocialService.h"

#include "core/GCTextDb.h"
#include "core/PlatformIds.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/GooglePlus.h"
#include "platform/Kakao.h"
#include "platform/PlatformCalls.h"
#include "platform/Zeph.h"

const std::string& ISocialService::none() {
  static const std::string text;
  return text;
}
const std::vector<SocialUserInfo>& ISocialService::nobody() {
  static const std::vector<SocialUserInfo> list;
  return list;
}

void PlatformAccount::write(Json::Value& request) const {
  request["confirm_type"] = type;
  request["confirm_id"] = type == kConfirmNone ? Json::Value(0) : Json::Value(id);
  if (type != kConfirmNone) request["confirm_proof"] = getSignInProofPLT(type, id);
}

SocialService& SocialService::Instance() {
  static SocialService service(std::make_unique<GooglePlusService>());
  return service;
}

void SocialService::open() {
  if (isPublisherEdition()) {
    service_ = std::make_unique<ZephService>();
  } else if (isKakaoEdition()) {
    service_ = std::make_unique<KakaoService>();
  } else {
    service_ = std::make_unique<GooglePlusService>();
  }
  service_->Init();
}

const std::string& SocialService::GameID() const { return GCGameCenterInfo::Instance().GetClientUserID(); }

PlatformAccount SocialService::account() const {
  const std::string& id = service_->SocialID();
  if (isGoogleGameCenter()) return {kConfirmGoogle, id};
  return {kConfirmGameService, isPublisherEdition() && !id.empty() ? kPublishersId + id : id};
}

bool SocialService::isGoogleGameCenter() const {
  return dynamic_cast<GooglePlusService*>(service_.get()) != nullptr;
}

bool SocialService::tellNoPage() {
  constexpr int kNoPage = 136;
  showToastPLT(gcText(kNoPage));
  return true;
}
