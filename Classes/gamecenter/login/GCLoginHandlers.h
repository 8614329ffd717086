// Requests of the login page. Each tells the page the result.
#pragma once

#include "gamecenter/requests/GCLoginRequests.h"

class GCLoginCenter;

constexpr int kGCSignInAgain = 36;  // "Your sign-in has expired. Please sign in again."

class GCAutoLoginCheckHandler : public GCBaseAutoLoginCheckHandler {
 public:
  explicit GCAutoLoginCheckHandler(GCLoginCenter* page) : page_(page) {}
  void OnError() override;
  void OnOk() override;
  void OnServerList(const std::string& notice) override;
  void OnAccountState(int state) override;
  void OnWithdrawal(int reason) override;
  void OnUnknownAccount() override;

 private:
  GCLoginCenter* page_;
};

class GCContinueLoginCheckHandler : public GCBaseContinueLoginCheckHandler {
 public:
  explicit GCContinueLoginCheckHandler(GCLoginCenter* page) : page_(page) {}
  void OnError() override;
  void OnOk() override;
  void OnServerList(const std::string& notice) override;
  void OnAccountState(int state) override;
  void OnWithdrawal(int reason) override;
  void onNotConfirm(int code) override;

 private:
  GCLoginCenter* page_;
};

template <class Base>
class GCSignupRequest : public Base {
 public:
  explicit GCSignupRequest(GCLoginCenter* page) : page_(page) {}
  void OnError() override;
  void OnOk() override;
  using Base::OnFail;
  void OnFail(int code) override;

 private:
  GCLoginCenter* page_;
};
using GCSignupHandler = GCSignupRequest<GCBaseSignupHandler>;
// For a player who has moved to another game server and has no game there.
using GCNewSignupHandler = GCSignupRequest<GCBaseNewSignupHandler>;

class GCTermInfoHandler : public GCBaseTermInfoHandler {
 public:
  void OnData(const std::vector<std::string>& info, const std::vector<std::string>& use) override;
};

class GCGameSignupHandler : public GCBaseGameSignupHandler {
 public:
  explicit GCGameSignupHandler(GCLoginCenter* page) : page_(page) {}
  void OnOk() override;

 private:
  GCLoginCenter* page_;
};
