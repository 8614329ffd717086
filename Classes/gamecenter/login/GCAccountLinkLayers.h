// Link the game account to Facebook or to the platform's game service, or sign out there (flag). They show
// nothing but questions and errors, and always bring the player back to the option menu.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"

// What both links share. `D` is the layer of one service.
class GCAccountLinkLayer : public Layer {
 public:
  void linked();  // the account server has attached the service's account
  void askOverlap(const std::string& nickname);
  void leave();
  bool error();  // of the sign-in
  void requestOverlap(Node*);
  virtual void overLapCancel(Node*) { leave(); }

 protected:
  void certify();
  virtual int confirmType() const = 0;
  virtual std::string confirmId() const = 0;
  virtual void setLinked() = 0;

 private:
  void send(RequestHandlerNode* request);
};

class GCFacebookLoginLayer : public GCAccountLinkLayer {
 public:
  static ::Layer* Layer(bool unlink);
  bool init(bool unlink);
  void facebookLoginOk(int) { certify(); }
  void facebookLogOutOk(int) { leave(); }
  void overLapCancel(Node*) override;

 private:
  int confirmType() const override { return 3; }
  std::string confirmId() const override;
  void setLinked() override;
};

class GCGameCenterLogin : public GCAccountLinkLayer {
 public:
  static ::Layer* Layer(bool unlink);
  bool init(bool unlink);
  void gamecenterLoginOk(int) { certify(); }
  void gamecenterLogOutOk(int) { leave(); }

 private:
  int confirmType() const override;
  std::string confirmId() const override;
  void setLinked() override;
};
