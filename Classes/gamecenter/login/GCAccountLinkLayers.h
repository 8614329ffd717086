// Link the game account to Facebook or to the platform's game service, or sign out there. Invisible but for
// their questions; every end brings the player back to the option menu.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"
#include "platform/SocialService.h"

class GCAccountLinkLayer : public Layer {
 public:
  void linked();  // the account server has attached the service's id
  void failed();
  void askOverlap(const std::string& nickname);
  void requestOverlap(Node*);
  virtual void overLapCancel(Node*) { leave(); }
  bool error();  // of the sign-in
  void leave();
  bool onKeyReleased(Key key) override;  // the back key gives up a platform that does not answer

 protected:
  void waitForPlatform();  // not for ever
  void certify();

 private:
  void giveUp(float) { leave(); }
  void send(Ptr<RequestHandlerNode> request);
  virtual PlatformAccount account() const = 0;
  virtual void setLinked() = 0;
};

class GCFacebookLoginLayer : public GCAccountLinkLayer {
 public:
  static ::Layer* Layer(bool unlink);
  bool init(bool unlink);
  void facebookLoginOk(int) { certify(); }
  void facebookLogOutOk(int) { leave(); }
  void overLapCancel(Node*) override;

 private:
  PlatformAccount account() const override;
  void setLinked() override;
};

class GCGameCenterLogin : public GCAccountLinkLayer {
 public:
  static ::Layer* Layer(bool unlink);
  bool init(bool unlink);
  void gamecenterLoginOk(int) { certify(); }
  void gamecenterLogOutOk(int) { leave(); }
  void onExit() override;

 private:
  PlatformAccount account() const override;
  void setLinked() override;
};
