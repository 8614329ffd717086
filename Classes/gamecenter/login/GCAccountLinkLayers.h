// Layers that link the game account to Facebook or the platform's game service, or sign the player out there.
#pragma once

#include <string>

#include "engine/scene/Layer.h"
#include "gamecenter/requests/GCLoginRequests.h"
#include "platform/SocialService.h"

class GCAccountLinkLayer : public Layer {
 public:
  void linked();
  void failed(int text);  // shows gcText(text), then leaves
  void askOverlap(const std::string& nickname);
  void requestOverlap(Node*);
  virtual void overLapCancel(Node*) = 0;  // signs out, so that the player can choose another account
  bool error();                           // called when the platform reports a failure
  void leave();
  bool onKeyReleased(Key key) override;

 protected:
  void waitForPlatform();  // leaves when the platform does not answer in time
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
  void overLapCancel(Node*) override;
  void onExit() override;

 private:
  PlatformAccount account() const override;
  void setLinked() override;
};
