#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "engine/services/Files.h"
#include "engine/services/Native.h"
#include "host/platform/Platform.h"
#include "server/StoreReceipt.h"
#include "support/Play.h"

namespace {

std::vector<std::string> answers;

template <class... Texts>
void record(const char* method, JNIEnv* env, Texts... texts) {
  std::string line = method;
  ((line += " " + Native::toText(env, texts)), ...);
  answers.push_back(line);
}

const std::map<std::string, void*> kNatives = {
    {"Java_gamecenter_jni_GoogleSignJNI_nativeOnComplete",
     reinterpret_cast<void*>(+[](JNIEnv* env, jclass, jstring answer) { record("google", env, answer); })},
    {"Java_gamecenter_jni_ImagePickerJNI_nativeOnComplete",
     reinterpret_cast<void*>(+[](JNIEnv* env, jclass, jbyteArray image) {
       answers.push_back("image " + Native::toBytes(env, image));
     })},
    {"Java_gamecenter_jni_ImagePickerJNI_nativeOnFail",
     reinterpret_cast<void*>(+[](JNIEnv*, jclass) { answers.push_back("no image"); })},
    {"Java_lib_tarvane_mg3_videz_jni_InAppPurchaseJNI_nativeOnFailPurchase",
     reinterpret_cast<void*>(+[](JNIEnv*, jclass) { answers.push_back("not bought"); })},
    {"Java_lib_tarvane_mg3_videz_jni_InAppPurchaseJNI_nativeOnCompletePurchase",
     reinterpret_cast<void*>(+[](JNIEnv* env, jclass, jstring item, jstring product, jstring phone,
                                 jstring order, jstring data, jstring signature) {
       record("bought", env, item, product, phone, order);
       answers.push_back(Native::toText(env, data));
       answers.push_back(Native::toText(env, signature));
     })},
};

constexpr const char* kHelper = "lib/tarvane/mg3/videz/MG3Helper";
constexpr const char* kGoogle = "gamecenter/jni/GoogleSignJNI";
constexpr const char* kDevice = "gamecenter/jni/DeviceInfoJNI";

class PlatformTest : public testing::Test {
 protected:
  PlatformTest() {
    answers.clear();
    restart();
  }
  ~PlatformTest() override {
    platform_->close();
    Native::setMachine(nullptr);
  }

  void restart(const std::string& account = "", const std::string& photo = "") {
    if (platform_) platform_->close();
    PlatformOptions options;
    options.directory = Files::instance().getWritablePath() + "platform/";
    options.storage = Files::instance().getWritablePath();
    options.account = account;
    options.photo = photo;
    options.storeKey = "key";
    options.desktop = false;
    options.natives = [](const std::string& name) {
      auto entry = kNatives.find(name);
      return entry == kNatives.end() ? nullptr : entry->second;
    };
    platform_ = std::make_unique<Platform>(play_.engine(), options);
    platform_->attach();
    Native::setMachine(platform_->machine().machine());
  }

  void frames(float seconds = 0.05f) {
    for (float time = 0; time < seconds; time += 0.05f) {
      platform_->update(0.05f);
      play_.frame(0.05f);
    }
  }

  // A question that has just come or gone takes no press yet.
  bool press(const std::string& text, float after = 0.4f) {
    frames(after);
    for (const SceneItem& item : platform_->overlay().items()) {
      if (item.text == text && item.touchable) {
        return click({item.box.minX() + item.box.size.width / 2, item.box.minY() + item.box.size.height / 2});
      }
    }
    ADD_FAILURE() << "no " << text;
    return false;
  }
  bool click(const Point& point) {
    int width = 0, height = 0;
    SDL_GetWindowSize(play_.engine().window(), &width, &height);
    float scale = static_cast<float>(height) / 480;
    bool taken = true;
    for (Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
      SDL_Event event{};
      event.type = type;
      event.button.button = SDL_BUTTON_LEFT;
      event.button.x = static_cast<int>(point.x * scale);
      event.button.y = static_cast<int>((480 - point.y) * scale);
      taken = platform_->overlay().handleEvent(event) && taken;
    }
    frames();
    return taken;
  }
  void type(const std::string& text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    strncpy(event.text.text, text.c_str(), sizeof event.text.text - 1);
    platform_->overlay().handleEvent(event);
  }
  std::string key(int code) {
    for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
      SDL_Event event{};
      event.type = type;
      event.key.keysym.sym = code;
      platform_->overlay().handleEvent(event);
    }
    frames();
    return answers.empty() ? "" : answers.back();
  }

  Play play_;
  std::unique_ptr<Platform> platform_;
};

}  // namespace

// The game looks up the platform's methods by name when it runs: the compiler doesn't notice a missing one.
TEST_F(PlatformTest, HasEveryMethodOfTheGame) {
  const struct {
    const char* classPath;
    std::vector<const char*> methods;
  } wanted[] = {
      {kHelper,
       {"getNetworkState ()I",
        "getPhoneNumber ()[B",
        "getUUID ()[B",
        "getSignInProof (ILjava/lang/String;)Ljava/lang/String;",
        "getAppVersionName ()[B",
        "getDataVersion ()I",
        "getMarketId ()I",
        "getSocialType ()I",
        "getPushType ()I",
        "getFreeMemory ()J",
        "getTotalMemory ()J",
        "startProgressWheel ()V",
        "endProgressWheel ()V",
        "startProgressBar ()V",
        "endProgressBar ()V",
        "setProgressBarValue (I)V",
        "showToast (Ljava/lang/String;)V",
        "showEndDialog ()V",
        "openURL (Ljava/lang/String;)V",
        "showLiveOpsPopUp ()V",
        "setSleepMode (I)V",
        "traceUserSetId (Ljava/lang/String;)V",
        "traceUserFirstTime (Ljava/lang/String;)V",
        "traceUserRetention (Ljava/lang/String;)V",
        "traceUserBuy (Ljava/lang/String;)V",
        "purchase (II)V",
        "requestCompletePurchase (Ljava/lang/String;)V",
        "isConsumeAsyncEnd ()Z",
        "getUncompletePurchaseList ()[B"}},
      {"gamecenter/jni/KakaoJNI",
       {"login ()V", "friends ()V", "logout ()V", "unregister ()V",
        "sendMessege (Ljava/lang/String;Ljava/lang/String;)V",
        "setTokens (Ljava/lang/String;Ljava/lang/String;)V"}},
      {kGoogle, {"signIn ()V", "signOut ()V"}},
      {"gamecenter/jni/FacebookJNI",
       {"login ()V", "logout ()V", "postStory ()V", "checkSession ()V", "friendList ()V"}},
      {"gamecenter/jni/ImagePickerJNI",
       {"pickFromAlbum ()V", "pickFromCamera ()V", "sendImg (Ljava/lang/String;Ljava/lang/String;I)V"}},
      {kDevice,
       {"networkState ()I", "keyboardHeight ()I", "openUrl (Ljava/lang/String;)V",
        "call (Ljava/lang/String;)V", "setLocalPush (IIJLjava/lang/String;)V", "unsetLocalPush (I)V",
        "isLocalPush (I)Z", "getAvailableInternalMemorySize ()J"}},
      {"com/quorvane/QVPlayInterface",
       {"initHubStripLib (Ljava/lang/String;Ljava/lang/String;Z)V",
        "initHubStripLibWithAuth (Ljava/lang/String;Ljava/lang/String;ZLjava/lang/String;)V",
        "lockButton (Z)V", "hideButton (Z)V", "setupButtonPosition (II)V",
        "getAuthorizedString ()Ljava/lang/String;", "getFriendData ()[Ljava/lang/String;",
        "getUserData ()[Ljava/lang/String;", "getGamePts ()Z", "consumeGamePts (Ljava/lang/String;I)Z",
        "customPurchase (Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;"
        "Ljava/lang/String;Ljava/lang/String;)V",
        "attachButtonToCurrentActivity ()V"}},
  };
  std::vector<std::string> present = platform_->machine().methods();
  size_t count = 0;
  for (const auto& [classPath, methods] : wanted) {
    for (const char* method : methods) {
      std::string name = std::string(classPath) + " " + method;
      EXPECT_EQ(std::count(present.begin(), present.end(), name), 1) << name;
      ++count;
    }
  }
  EXPECT_EQ(present.size(), count);
}

TEST_F(PlatformTest, ValuesComeThroughTheNativeInterface) {
  using Native::Call;
  std::string id = *Call(kHelper, "getUUID", "()[B").runBytes();
  EXPECT_FALSE(id.empty());
  EXPECT_EQ(Call(kHelper, "getPhoneNumber", "()[B").runBytes(), "");
  EXPECT_EQ(Call(kHelper, "getMarketId", "()J").runInt(-7), -7) << "another signature is another method";
  EXPECT_EQ(Call("no/such/Class", "getMarketId", "()I").runInt(-7), -7);
  EXPECT_GT(Call(kDevice, "getAvailableInternalMemorySize", "()J").runLong(), 1 << 20);
  EXPECT_EQ(Call("com/quorvane/QVPlayInterface", "getFriendData", "()[Ljava/lang/String;").runTexts()->size(),
            3u + 4 * std::size(kFriends));
  Call(kDevice, "setLocalPush", "(IIJLjava/lang/String;)V")
      .arg(5)
      .arg(0)
      .arg(Clock::epochSeconds() + 100)
      .arg("Grown!")
      .run();
  restart();
  EXPECT_EQ(Call(kHelper, "getUUID", "()[B").runBytes(), id);
  EXPECT_TRUE(Call(kDevice, "isLocalPush", "(I)Z").arg(5).runBool());
  EXPECT_FALSE(Call(kDevice, "isLocalPush", "(I)Z").arg(6).runBool());
  frames(110);
  EXPECT_FALSE(Call(kDevice, "isLocalPush", "(I)Z").arg(5).runBool());
  EXPECT_EQ(platform_->machine().getReferenceCount(), 0);
}

// Without PlatformOptions::desktop, notifications that came due in the background are shown in the window
// when the player returns.
TEST_F(PlatformTest, NotificationsShowOnlyInTheBackgroundAndAsOne) {
  const auto shown = [this] {
    std::string texts;
    for (const SceneItem& item : platform_->overlay().items()) texts += item.text;
    return texts;
  };
  const auto passWith = [this](std::initializer_list<const char*> texts) {
    int id = 0;
    for (const char* text : texts) platform_->setNotification(++id, 0, Clock::epochSeconds(), text);
    frames(1.1f);
  };
  passWith({"Corn is ready"});
  EXPECT_EQ(shown(), "");
  platform_->leave();
  passWith({"Rice is ready"});
  passWith({"Soup is ready", "Pie is ready"});
  EXPECT_EQ(shown(), "");
  platform_->comeBack();
  EXPECT_EQ(shown(), "Pie is ready (+2)");
}

TEST_F(PlatformTest, MethodsMayThrowAndAnswerLate) {
  using Native::Call;
  platform_->machine().add("test/Echo", "echo", [](const std::string& text) { return text + "!"; });
  for (const char* text : {"Grüße", "김치 🍚🇰🇷", ""}) {
    Call echo("test/Echo", "echo", "(Ljava/lang/String;)Ljava/lang/String;");
    EXPECT_EQ(echo.arg(text).runText(), text + std::string("!"));
  }

  ASSERT_TRUE(platform_->command("throw getMarketId"));
  for (int i = 0; i < 2; ++i) {
    Call call(kHelper, "getMarketId", "()I");
    EXPECT_EQ(call.runInt(-7), -7);
    EXPECT_FALSE(call);
  }
  ASSERT_TRUE(platform_->command("well"));
  EXPECT_NE(Call(kHelper, "getMarketId", "()I").runInt(-7), -7);

  restart("anna");
  ASSERT_TRUE(platform_->command("late 2"));
  Call(kGoogle, "signIn", "()V").run();
  frames(1.5f);
  EXPECT_TRUE(answers.empty());
  frames(1);
  EXPECT_EQ(answers.size(), 1u);
  EXPECT_FALSE(platform_->command("dance"));
  ASSERT_TRUE(platform_->command("account ben"));
  restart("anna");
  Call(kGoogle, "signIn", "()V").run();
  frames();
  EXPECT_NE(answers.back().find("ben"), std::string::npos) << answers.back();
}

TEST_F(PlatformTest, SignInAsksOnceAndRemembers) {
  auto signIn = [] { Native::Call(kGoogle, "signIn", "()V").run(); };
  signIn();
  EXPECT_EQ(key(SDLK_ESCAPE), "google {\"dataString\":\"\",\"googleType\":3,\"status\":0}");
  signIn();
  for (int i = 0; i < 40; ++i) key(SDLK_BACKSPACE);
  type("Änna");
  key(SDLK_BACKSPACE);
  type("e\n");  // the line break, as at the end of a pasted text, must neither stay in the name nor press OK
  EXPECT_EQ(answers.size(), 1u);
  press("OK");
  EXPECT_EQ(answers.back(), "google {\"dataString\":\"Änne\",\"googleType\":1,\"status\":0}");
  restart();
  signIn();
  EXPECT_EQ(answers.size(), 2u) << "never from inside the call";
  frames();
  EXPECT_EQ(answers.size(), 3u);
  EXPECT_EQ(answers[2], answers[1]);
  Native::Call(kGoogle, "signOut", "()V").run();
  frames();
  signIn();
  frames();
  EXPECT_EQ(answers.size(), 4u) << "asks again";
}

TEST_F(PlatformTest, PurchasesStayUntilTheyAreFinished) {
  auto unfinished = [] {
    return Native::Call(kHelper, "getUncompletePurchaseList", "()[B").runBytes().value();
  };
  auto buy = [] { Native::Call(kHelper, "purchase", "(II)V").arg(205).arg(3).run(); };
  buy();
  press("Cancel");
  EXPECT_EQ(answers, std::vector<std::string>{"not bought"});
  EXPECT_EQ(unfinished(), "");
  buy();
  press("Buy");
  ASSERT_EQ(answers.size(), 4u);
  restart();
  Json::Value list;
  ASSERT_TRUE(Value::parse(unfinished(), list));
  ASSERT_EQ(list["list"].size(), 1u);
  const Json::Value& order = list["list"][0];
  std::string number = Value::text(order, "order_id"), product = Value::text(order, "pid");
  EXPECT_EQ(answers[1], "bought 205 " + product + "  " + number);
  EXPECT_EQ(Value::text(order, "data"), answers[2]);
  EXPECT_TRUE(checkReceipt("key", {answers[2], answers[3]}, 205, number, product));
  EXPECT_FALSE(checkReceipt("another key", {answers[2], answers[3]}, 205, number, product));
  Native::Call(kHelper, "requestCompletePurchase", "(Ljava/lang/String;)V").arg(number).run();
  EXPECT_TRUE(Native::Call(kHelper, "isConsumeAsyncEnd", "()Z").runBool());
  EXPECT_EQ(unfinished(), "");
}

TEST_F(PlatformTest, TheWheelTakesAllInput) {
  auto show = [](bool on) {
    Native::Call(kHelper, on ? "startProgressWheel" : "endProgressWheel", "()V").run();
  };
  EXPECT_FALSE(click({100, 100}));
  show(true);
  frames(1);
  EXPECT_TRUE(click({100, 100}));
  messageBox("Lost", "Connection");
  press("OK");
  EXPECT_TRUE(click({100, 100}));
  show(false);
  show(false);  // hiding a hidden wheel does nothing
  EXPECT_FALSE(click({100, 100}));
}

TEST_F(PlatformTest, ThePartThatGetsAPressAlsoGetsItsEnd) {
  SDL_Event event{};
  event.type = SDL_MOUSEBUTTONDOWN;
  EXPECT_FALSE(platform_->overlay().handleEvent(event));
  platform_->overlay().showWheel(true);
  event.type = SDL_MOUSEBUTTONUP;
  EXPECT_FALSE(platform_->overlay().handleEvent(event)) << "the game waits for the end of the touch";
  EXPECT_TRUE(platform_->overlay().handleEvent(event));
  platform_->overlay().showWheel(false);

  // If a message opens while Enter is held down, releasing the key does not close the message.
  event = {};
  event.key.keysym.sym = SDLK_RETURN;
  for (Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
    event.type = type;
    platform_->overlay().handleEvent(event);
    if (type == SDL_KEYDOWN) messageBox("Wrong name", "Sign-in");
  }
  EXPECT_TRUE(platform_->overlay().isModal());
  press("OK");
  EXPECT_FALSE(platform_->overlay().isModal());
}

TEST_F(PlatformTest, ADoubleClickDoesNotAnswerWhatHasJustCome) {
  messageBox("Wrong name", "Sign-in");
  press("OK", 0.2f);
  EXPECT_TRUE(platform_->overlay().isModal());
  press("OK");
  EXPECT_FALSE(platform_->overlay().isModal());
}

TEST_F(PlatformTest, PhotosComeFromTheGivenFile) {
  auto pick = [this] {
    Native::Call("gamecenter/jni/ImagePickerJNI", "pickFromAlbum", "()V").run();
    frames();
    return answers.back();
  };
  EXPECT_EQ(pick(), "no image");
  std::string file = Files::instance().getWritablePath() + "photo.png";
  restart("", file);
  EXPECT_EQ(pick(), "no image");
  Files::instance().write(file, "bytes");
  EXPECT_EQ(pick(), "image bytes");
}

TEST_F(PlatformTest, OnlyWebAddressesAreOpened) {
  auto open = [this](const std::string& address) {
    Native::Call(kDevice, "openUrl", "(Ljava/lang/String;)V").arg(address).run();
    return platform_->getLastAddress();
  };
  EXPECT_EQ(open("https://example.com/a?b=$(c)"), "https://example.com/a?b=$(c)");
  for (const char* address : {"file:///etc/passwd", "--help", "javascript:alert(1)", "", "https://a b"}) {
    EXPECT_EQ(open(address), "https://example.com/a?b=$(c)") << address;
  }
}
