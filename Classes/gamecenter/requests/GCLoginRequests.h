// The requests of the login and of the account. Many take ids and server addresses from the answer, and
// store them in GCGameCenterInfo. For each result a request calls a virtual method, such as OnOk. The
// classes that override these methods are in gamecenter/login/.
#pragma once

#include <string>
#include <vector>

#include "gamecenter/requests/GCBaseRequest.h"
#include "gamecenter/requests/GCRecords.h"

// Stores the addresses of the game, login and image server.
void storeServers(const Json::Value& answer);

// Request data with the "account_id" that this device stores. Whoever has this id can enter the account.
Json::Value GCMyAccount();

class GCBaseAutoLoginCheckHandler : public GCBaseRequest {
 public:
  GCBaseAutoLoginCheckHandler();
  virtual void OnOk() {}
  virtual void OnServerList(const std::string& notice) {}
  virtual void OnAccountState(int state) {}
  virtual void OnWithdrawal(int reason) {}
  virtual void OnUnknownAccount() {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseContinueLoginCheckHandler : public GCBaseRequest {
 public:
  // NotSignedIn: the platform has not lately confirmed the player's sign-in.
  enum { MayPlay = 1, NoAccount, NoGame, Barred, Withdrawn, NoPlayer, ServerClosed, NotSignedIn };
  GCBaseContinueLoginCheckHandler();
  virtual void OnOk() {}
  virtual void OnServerList(const std::string& notice) {}
  virtual void OnAccountState(int state) {}
  virtual void OnWithdrawal(int reason) {}
  virtual void OnDontCertificationAndServerUser(int code) {}
  virtual void onNotConfirm(int code) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseCertifyUser : public GCBaseRequest {
 public:
  GCBaseCertifyUser();
  virtual void OnOk() {}
  virtual void OnOverlap(const std::string& nickname) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseUserOverlap : public GCBaseRequest {
 public:
  GCBaseUserOverlap();
  virtual void OnOk() {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseLoginHandler : public GCBaseRequest {
 public:
  GCBaseLoginHandler();
  virtual void OnLogin(const GCLoginInfo& info) {}
  virtual void OnNotUser() {}
  virtual void OnNotGameUser(const std::string& userId) {}
  virtual void OnWithdrawal(int reason) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseSignupHandler : public GCBaseRequest {
 public:
  GCBaseSignupHandler();
  virtual void OnOk() {}
  using RequestHandlerNode::OnFail;
  virtual void OnFail(int code) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseNewSignupHandler : public GCBaseRequest {
 public:
  GCBaseNewSignupHandler();
  virtual void OnOk() {}
  using RequestHandlerNode::OnFail;
  virtual void OnFail(int code) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseTermInfoHandler : public GCBaseRequest {
 public:
  GCBaseTermInfoHandler();
  virtual void OnData(const std::vector<std::string>& info, const std::vector<std::string>& use) {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};

class GCBaseWithDrawHandler : public GCOkRequest {
 public:
  GCBaseWithDrawHandler() : GCOkRequest("GCBaseWithDrawHandler", Server::Account, "user_sign_out") {}
};

class GCBaseGameSignupHandler : public GCOkRequest {
 public:
  GCBaseGameSignupHandler() : GCOkRequest("GCBaseGameSignupHandler", Server::Game, "signup") {}
};
