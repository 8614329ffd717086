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

class SendRequest : public GCCommonWriteHandler {
 public:
  void OnOk() override { showResult(kGCSent); }
  using RequestHandlerNode::OnFail;
  void OnFail(int code) override { showResult(textOf(code)); }
  void OnError() override { showResult(kGCNetworkError); }

 private:
  void showResult(int text) { static_cast<GCSendMessageLayer*>(getParent())->ShowResult(text); }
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

void GCSendMessageLayer::ShowResult(int text) {
  addChild(GCPopup::Message(gcText(text), {this, [this](Node*) { Close(); }}));
}

void GCSendMessageLayer::Close() {
  removeFromParent();
  GameAdaptor::ReturnGame(false);
}
