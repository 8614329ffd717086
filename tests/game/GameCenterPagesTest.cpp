// Tests small pages and popups of the game center.
#include "engine/services/Http.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/pages/GCBBSLayers.h"
#include "gamecenter/pages/GCCustomerCenter.h"
#include "gamecenter/pages/GCMessageDialogLayer.h"
#include "gamecenter/pages/GCPhotoChoiceLayer.h"
#include "gamecenter/pages/GCSendMessageLayer.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "support/StageTest.h"
#include "ui/NodeHelpers.h"

namespace {

class GameCenterPagesTest : public StageTest {
 protected:
  void SetUp() override {
    StageTest::SetUp();
    DimHelper::Init();
  }
  template <class Page>
  Page* shown(Page* page) {
    play->scene()->addChild(page);
    play->wait(0.5f);
    return page;
  }
};

TEST_F(GameCenterPagesTest, AMessageCanBeGivenUp) {
  Ptr<GCSendMessageLayer> page = shown(GCSendMessageLayer::Layer("100002"));
  EXPECT_TRUE(play->sees("0/120")) << play->texts();
  play->type("Hello");
  EXPECT_TRUE(play->sees("5/120")) << play->texts();
  play->back();  // closes the keyboard
  play->wait(0.5f);
  play->back();
  play->wait(0.5f);
  EXPECT_FALSE(page->getParent());
}

TEST_F(GameCenterPagesTest, ALongMessageKeepsItsButton) {
  for (const int words : {1, 100}) {
    std::string text;
    for (int i = 0; i < words; ++i) text += "words ";
    ShowPopup(GCPopup::Popup(text));
    play->wait(0.2f);
    EXPECT_TRUE(play->sees("words")) << words;
    play->tap("OK");
    play->wait(0.2f);
    EXPECT_FALSE(play->sees("words")) << words;
  }
}

TEST_F(GameCenterPagesTest, AConversationOpensAtItsEndAndKeepsItsBeginning) {
  std::vector<GCMessageListInfo> letters(12);
  for (size_t i = 0; i < letters.size(); ++i) letters[i].msg_content = "Letter " + std::to_string(i) + ".";
  auto* page = gcMake<GCMessageDialogLayer>(GCMessagePartner{.id = "admin"}, GCMessageDialogLayer::Closed());
  page->Show(letters);
  shown(page);
  EXPECT_TRUE(play->sees("Letter 11.")) << play->texts();
  for (int i = 0; i < 6; ++i) play->drag({400, 250}, {400, 80}, 0.2f);
  play->wait(1);
  EXPECT_TRUE(play->sees("Letter 0.")) << play->texts();
}

TEST_F(GameCenterPagesTest, APhotoComesFromTheCameraOrTheAlbum) {
  std::string chosen;
  Ptr<GCPhotoChoiceLayer> page = shown(
      GCPhotoChoiceLayer::Layer([&](Node*) { chosen += "camera "; }, [&](Node*) { chosen += "album "; }));
  play->tap("Take a photo");
  play->tap("From album");
  EXPECT_EQ("camera album ", chosen);
  play->tap(DimHelper::Instance().Center() + Point{0, 40});
  play->wait(0.1f);
  EXPECT_TRUE(page->getParent());
  play->tap(Point{20, 20});
  play->wait(0.1f);
  EXPECT_FALSE(page->getParent());
}

TEST_F(GameCenterPagesTest, WhatNoMenuListsCanBeOpened) {
  constexpr int kRequests = 5;
  for (const char* sheet : {"gc_common_1", "gc_gamecenter", "gc_social"}) LoadPVRCCZ(sheet);
  shown(GCBBSMenuLayer::Layer())->Open(kRequests);
  play->wait(0.5f);
  EXPECT_TRUE(play->sees("Open our community page in the browser?")) << play->texts();
  play->tap("No");
  play->wait(0.5f);
  shown(GCGameInquiryLayer::Layer());
  play->tap("+1-202-555-0143");
  play->wait(0.5f);
  EXPECT_TRUE(play->sees("Call our customer service now?")) << play->texts();
}

// When the game's scene closes, `Game::onExit` ends all transfers with `HttpClient::destroy`.
TEST_F(GameCenterPagesTest, AScreenTakesItsTransfersAlong) {
  const auto askForPhoto = [] {
    GCPhoto::Photo("7", "http://127.0.0.1:9/face.png", 50, 0, false, true);
    return HttpClient::instance().getPendingCount();
  };
  EXPECT_EQ(1, askForPhoto());
  GCSend<GCBaseFriendDeleteHandler>(shown(Node::create()), GCMine(), Callback<void()>());
  EXPECT_TRUE(GCLoadingCircle::IsBusy());
  HttpClient::destroy();
  SetUp();
  EXPECT_FALSE(GCLoadingCircle::IsBusy());
  EXPECT_EQ(1, askForPhoto());
}

}  // namespace
