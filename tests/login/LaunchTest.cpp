// Tests the launch, and the program's way to the background and back.
#include "Road.h"
#include "core/SoundManager.h"
#include "engine/scene/Director.h"

namespace {

TEST(Launch, TheWholeHeightShowsAndTheWidthFollowsTheScreen) {
  const struct {
    int width, height;
    float points;
  } screens[] = {{1280, 720, 853.33f}, {1024, 768, 640}, {2400, 1080, 900}};
  for (const auto& screen : screens) {
    marrowgateStart(nullptr);
    LaunchOptions options = Play::defaults();
    options.width = screen.width;
    options.height = screen.height;
    Play play(options);
    EXPECT_NEAR(play.engine().designSize().width, screen.points, 0.01f);
    EXPECT_EQ(play.engine().designSize().height, 480);
  }
}

TEST_F(Road, TheBackgroundStopsTheProgramAndChangesNothing) {
  signUp("Rosi");
  open();
  const WeakPtr<Node> logo(play().scene());
  play().engine().background();
  play().wait(10);
  EXPECT_TRUE(logo.get() && logo.get() == play().scene());
  play().engine().foreground();
  EXPECT_TRUE(play().until([&] { return !logo.get(); }, 5));
  play().wait(1);
  EXPECT_TRUE(SoundManager::Instance().isMusicPlaying()) << "the login page has its tune";
}

}  // namespace
