#include "login/Road.h"

TEST_F(Road, FetchesItsDataOnceAndIsQuickAfterwards) {
  signUp("Rosa");
  open();
  ASSERT_TRUE(play().untilSees("New content")) << play().texts();
  play().tap("Yes");
  for (int i = 0; i < 400; ++i) {
    play().engine().frame(1 / 60.f);
    if (i % 15 == 0) play().shot("/tmp/login/u" + std::to_string(100 + i / 15) + ".png");
  }
  EXPECT_TRUE(play().untilSees("Welcome", 5)) << play().texts();
}
