// The publisher's game bar: a floating button with its own account and shop.
#include "engine/base/Value.h"
#include "host/platform/Platform.h"

namespace {

constexpr const char* kClass = "com/quorvane/QVPlayInterface";
constexpr const char* kService = "publisher";

int points(Platform& platform) { return Value::integer(platform.load("gamebar"), "points", 100); }

std::string accountName(Platform& platform) { return platform.account(kService).value_or("guest"); }

constexpr const char* kTitle = "Game bar";

void tellAccount(Platform& platform, const std::string& name) {
  platform.machine().call(kClass, "nativeLoginHandler", name, name);
}

void start(Platform& platform) {
  platform.signIn(kService, kTitle, [&platform](const Platform::Account& account) {
    tellAccount(platform, account.value_or(""));
  });
}

void showMenu(Platform& platform) {
  platform.machine().call(kClass, "nativeOnMenuShowupHandler");
  Question question;
  question.title = kTitle;
  question.text =
      accountName(platform) + "\n" + platform.say("Points:") + " " + std::to_string(points(platform));
  question.buttons = {platform.account(kService) ? "Change account" : "Sign in", "OK"};
  question.answer = [&platform](int button, const std::string&) {
    platform.machine().call(kClass, "nativeOnMenuClosedHandler");
    if (button != 0) return;
    platform.askForAccount(kService, kTitle, [&platform](const Platform::Account& account) {
      if (account || !platform.account(kService)) tellAccount(platform, account.value_or(""));
    });
  };
  platform.ask(std::move(question));
}

bool consume(Platform& platform, const std::string& receipt, int amount) {
  int left = points(platform) - amount;
  bool enough = amount >= 0 && left >= 0;
  if (enough) {
    Json::Value bar = platform.load("gamebar");
    bar["points"] = left;
    platform.save("gamebar", bar);
  }
  platform.answer(kClass, "nativeConsumeGamePtsHandler", enough, receipt);
  return enough;
}

void purchase(Platform& platform, const std::string& product, const std::string& name,
              const std::string& currency, const std::string& price, const std::string& payload) {
  if (product.empty())
    return platform.answer(kClass, "nativeCustomPurchaseHandler", false, std::string(), product, payload);
  Question question;
  question.title = kTitle;
  question.text =
      name + ": " + currency + price + "\n" + platform.say("This store is a stand-in: nothing is charged.");
  question.buttons = {"Buy", "Cancel"};
  question.answer = [&platform, product, price, payload](int button, const std::string&) {
    bool bought = button == 0;
    std::string trade = bought ? platform.store().trade(price, payload) : std::string();
    platform.machine().call(kClass, "nativeCustomPurchaseHandler", bought, trade, product, payload);
  };
  platform.ask(std::move(question));
}

}  // namespace

void addGameBar(Platform& platform) {
  Machine& machine = platform.machine();
  struct Bar {
    Point offset{-32, 0};
    bool hidden = true;
  };
  auto bar = std::make_shared<Bar>();
  auto show = [&platform, bar] {
    if (bar->hidden) return platform.overlay().hideButton();
    const float kAboveMenu = 195;  // and above the charms
    platform.overlay().showButton(Point{platform.engine().designSize().width, kAboveMenu} + bar->offset,
                                  [&platform] { showMenu(platform); });
  };

  machine.add(kClass, "initHubStripLib", [&platform](std::string, std::string, bool) { start(platform); });
  machine.add(kClass, "initHubStripLibWithAuth",
              [&platform](std::string, std::string, bool, std::string) { start(platform); });
  machine.add(kClass, "lockButton", [](bool) {});
  machine.add(kClass, "hideButton", [bar, show](bool hidden) {
    bar->hidden = hidden;
    show();
  });
  machine.add(kClass, "setupButtonPosition", [bar, show](int x, int y) {
    bar->offset = {-static_cast<float>(x) - 22, static_cast<float>(y)};
    show();
  });
  machine.add(kClass, "attachButtonToCurrentActivity", [bar, show] {
    bar->hidden = false;
    show();
  });
  machine.add(kClass, "getAuthorizedString", [&platform] { return accountName(platform); });
  machine.add(kClass, "getUserData", [&platform] {
    return Texts{accountName(platform), accountName(platform)};
  });
  machine.add(kClass, "getFriendData", [] {
    Texts texts(3);  // the game skips three texts, and then reads four for each friend
    for (const auto& [name, plays, refusesMessages] : kFriends) {
      texts.insert(texts.end(), {name, name, "", plays ? "1" : "0"});
    }
    return texts;
  });
  machine.add(kClass, "getGamePts", [&platform] {
    platform.answer(kClass, "nativeQueryGamePtsHandler", true, points(platform));
    return true;
  });
  machine.add(kClass, "consumeGamePts",
              [&platform](std::string receipt, int amount) { return consume(platform, receipt, amount); });
  machine.add(
      kClass, "customPurchase",
      [&platform](std::string, std::string product, std::string name, std::string price, std::string currency,
                  std::string payload) { purchase(platform, product, name, currency, price, payload); });
}
