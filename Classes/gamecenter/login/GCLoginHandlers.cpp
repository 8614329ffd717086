#include "gamecenter/login/GCLoginHandlers.h"

#include "core/GCTextDb.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/pages/GCProfileEditLayer.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/SocialService.h"

namespace {

constexpr int kNoAccountText = 9, kNoGameText = 14;

void showMessage(const std::string& text, const ItemCallback& next) {
  ShowPopup(GCPopup::Message(text, next));
}

void chooseServer(GCLoginCenter* page, const std::string& notice) {
  if (notice.empty()) return page->serverList(nullptr);
  showMessage(notice, {page, &GCLoginCenter::serverList});
}

}  // namespace

void GCAutoLoginCheckHandler::OnError() { page_->GCLoginError(); }
void GCAutoLoginCheckHandler::OnServerList(const std::string& notice) { chooseServer(page_, notice); }
void GCAutoLoginCheckHandler::OnAccountState(int state) { page_->GCAccountState(state); }
void GCAutoLoginCheckHandler::OnWithdrawal(int reason) { page_->GCWithdrawal(reason); }

// The unknown account stays in the settings until the player signs in or begins a new game, since the
// operator may have started the server with the wrong data.
void GCAutoLoginCheckHandler::OnUnknownAccount() {
  showMessage(gcText(kGCSignInAgain), {page_, &GCLoginCenter::chooseAgain});
}

void GCAutoLoginCheckHandler::OnOk() { page_->signInKnownPlayer(); }

void GCContinueLoginCheckHandler::OnError() { page_->GCLoginError(); }
void GCContinueLoginCheckHandler::OnServerList(const std::string& notice) { chooseServer(page_, notice); }
void GCContinueLoginCheckHandler::OnAccountState(int state) { page_->GCAccountState(state); }
void GCContinueLoginCheckHandler::OnWithdrawal(int reason) { page_->GCWithdrawal(reason); }

void GCContinueLoginCheckHandler::OnOk() { page_->CheckDataVersion(); }

void GCContinueLoginCheckHandler::onNotConfirm(int code) {
  if (code == NotSignedIn) return showMessage(gcText(kGCSignInAgain), {page_, &GCLoginCenter::signInRefused});
  if (code != NoAccount && code != NoGame) return page_->GCLoginError();
  showMessage(gcText(code == NoAccount ? kNoAccountText : kNoGameText), {page_, &GCLoginCenter::OnNewGame});
}

template <class Base>
void GCSignupRequest<Base>::OnError() {
  page_->GCSignupError();
}

template <class Base>
void GCSignupRequest<Base>::OnFail(int code) {
  page_->GCSignupFail(code);
}

template <class Base>
void GCSignupRequest<Base>::OnOk() {
  page_->removeChildByTag(GCProfileEditLayer::kTag);
  ServerMove::end();
  page_->GameSignup();
}

template class GCSignupRequest<GCBaseSignupHandler>;
template class GCSignupRequest<GCBaseNewSignupHandler>;

void GCTermInfoHandler::OnData(const std::vector<std::string>& info, const std::vector<std::string>& use) {
  if (auto* page = dynamic_cast<GCLoginCenter*>(getParent())) page->ShowTerm(info, use);
}

void GCGameSignupHandler::OnOk() { page_->CheckDataVersion(); }
