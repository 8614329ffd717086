#include "gamecenter/pages/GCSendMessageLayer.h"

#include "app/GameAdaptor.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/requests/GCCommonHandlers.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCPopup.h"

namespace {

// Whatever comes of it, the page says it and ends.
class SendRequest : public GCCommonWriteHandler {
 public:
  void OnOk() override { say(kGCSent); }
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override { say(textOf(code)); }
  void OnError() override { say(kGCNetworkError); }

 private:
  void say(int text) { static_cast<GCSendMessageLayer*>(getParent())->Say(text); }
};
}  // namespace

GCSendMessageLayer* GCSendMessageLayer::Layer(const std::string& userId) {
  return gcMake<GCSendMessageLayer>(userId);
}

bool GCSendMessageLayer::Init(const std::string& userId) {
  userId_ = userId;
  setTouchEnabled(true);
  return Layer::init();
}

void GCSendMessageLayer::onEnter() {
  Layer::onEnter();
  WriteTo(this, kLongestMessage, new SendRequest, GCMine({{"buddy_id", userId_}}),
          {this, &GCSendMessageLayer::Close});
}

void GCSendMessageLayer::Say(int text) {
  addChild(GCPopup::Message(gcText(text), {this, [this](Node*) { Close(); }}));
}

void GCSendMessageLayer::Close() {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}
