#include "gamecenter/widgets/GCErrorPopups.h"

#include "app/SceneManager.h"
#include "core/GCTextDb.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "platform/Kakao.h"

GCPopup* NoServerPopup() {
  return TryAgainPopup(gcText(kGCTryAgain), [](Node*) {
    const bool isRelogin = GCGameCenterInfo::Instance().SkipNotice();
    SceneManager::changeScene(isRelogin ? SceneState::Relogin : SceneState::Login);
  });
}

void GCKakaoPopup::PopupNotAuthError() { show(gcText(36), Kind::NotAuthorised); }
void GCKakaoPopup::PopupUnregisterUser() { show(gcText(40), Kind::Unregistered); }
void GCKakaoPopup::PopupUnkown(int code) { show(gcText(kGCNetworkError) + "(" + std::to_string(code) + ")"); }
void GCKakaoPopup::PopupNotFound() { show(gcText(2)); }
void GCKakaoPopup::PopupWithdraw() { show(gcText(116)); }
void GCKakaoPopup::PopupMaintenance() { show(gcText(37)); }
void GCKakaoPopup::PopupMessage(const std::string& message) { show(message); }

void GCKakaoPopup::show(const std::string& message, Kind kind) {
  Ptr<GCKakaoPopup> popup(new GCKakaoPopup);
  popup->message_ = message;
  popup->kind_ = kind;
  AddGlobalPopup(popup);
  popup->scheduleOnce(&GCKakaoPopup::DeleyInit, 0.1f);
}

void GCKakaoPopup::DeleyInit(float) { Init(message_, ItemCallback(this, &GCKakaoPopup::Close)); }

void GCKakaoPopup::Close(Node*) {
  if (kind_ != Kind::Plain) Kakao::Instance().Clear();
  const auto* page = dynamic_cast<SignInPage*>(GCGameCenterInfo::Instance().GetMasterLayer());
  if (!page || !page->isChoosing()) QuitGame();
}
