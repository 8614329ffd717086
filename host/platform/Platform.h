// The platform layer: everything that the game reaches through the native interface. Each Java class has a
// file in classes/ that registers its methods. These files share the functions below.
//
// Every asynchronous call gets exactly one answer, on the main thread, between frames.
#pragma once

#include <json/json.h>

#include <functional>
#include <optional>
#include <string>

#include "engine/Entry.h"
#include "engine/base/Clock.h"
#include "host/platform/Machine.h"
#include "host/platform/Overlay.h"
#include "host/platform/Store.h"

struct PlatformOptions {
  std::string directory;  // the layer's own files; ends in a slash
  std::string storage;    // the game's writable directory, whose free space counts
  std::string account;    // the player's name for every sign-in; empty: asks the player
  std::string photo;      // the file for every request for a photo; empty: asks the player
  std::string storeKey;   // signs receipts and sign-ins; the server has the same key
  std::function<int64_t()> serverClock = Clock::epochSeconds;
  bool desktop = true;  // may open the browser, choosers and notifications of the machine
  std::function<std::string(const std::string& english)> translate;
  int edition = 1;  // 1 Google, 2 the publisher, 3 Kakao
  Machine::Finder natives;
};

class Platform {
 public:
  Platform(EngineHost& engine, PlatformOptions options);

  // Call it when the window is open. From then on the overlay is shown.
  void attach();
  void update(float elapsed);  // before each frame
  void close();                // before the engine finishes
  void leave();                // the game goes to the background
  void comeBack();
  bool isAway() const { return isAway_; }

  Machine& machine() { return machine_; }
  Overlay& overlay() { return overlay_; }
  Store& store() { return store_; }
  const PlatformOptions& options() const { return options_; }

  // Calls a function that the game exports, in the next frame or as late as a script wants it.
  template <class... Args>
  void answer(const std::string& classPath, const std::string& method, const Args&... args) {
    later([this, classPath, method, args...] { machine_.call(classPath, method, args...); });
  }
  void later(std::function<void()> call);
  std::string say(const std::string& english) const;  // the text in the player's language
  // Asks the player, who agrees with the first button. Title, text and buttons are translated.
  void ask(Question question);

  // Runs a command of a script or test, which imitates what happens on phones. False for an unknown one.
  //   late S        answers come S seconds late
  //   account NAME  this player is signed in with every service from now on, after a restart too
  //   throw METHOD  the method throws an exception instead of doing its work
  //   refuse        the player declines every question: a sign-in, a purchase, a story to post
  //   silent        the platform never answers
  //   well          ends late, throw, refuse and silent
  bool command(const std::string& line);
  EngineHost& engine() { return engine_; }  // outlives the platform layer

  // The player's name with a service ("google", "facebook" ...): the one given at the start, or the
  // remembered one, or what the player enters now; none when the player declines.
  using Account = std::optional<std::string>;
  void signIn(const std::string& service, const std::string& title, std::function<void(const Account&)> done);
  void signOut(const std::string& service);
  Account account(const std::string& service) const;

  // Opens a web address in the browser; anything else is refused.
  void openAddress(const std::string& address);
  const std::string& getLastAddress() const { return lastAddress_; }

  // Notifications are kept across restarts and shown only while the game is in the background, all together
  // as one. The player can switch off each kind, and all of them at night.
  void setNotification(int id, int kind, int64_t epochSeconds, const std::string& text);
  void removeNotification(int id);
  bool hasNotification(int id) const;

  // Data that outlast the program, each name a file that only the player can read.
  Json::Value load(const std::string& name) const;
  void save(const std::string& name, const Json::Value& value) const;

 private:
  std::string fileOf(const std::string& name) const { return options_.directory + name + ".json"; }

  struct Late {
    float left;  // seconds
    std::function<void()> call;
  };
  EngineHost& engine_;
  PlatformOptions options_;
  Machine machine_;
  Overlay overlay_;
  Store store_;
  std::string lastAddress_;
  void checkNotifications();
  std::string missedText() const;
  Json::Value notifications_;
  bool isAway_ = false, isTold_ = false;  // isTold_: the desktop has shown the notifications
  std::vector<std::string> missed_;       // texts of notifications since the player has left
  float sinceCheck_ = 0;
  enum class Manner { Normal, Refusing, Silent } manner_ = Manner::Normal;
  float lateness_ = 0;
  std::vector<Late> late_;
};

// The player's friends with every service.
struct PlatformFriend {
  const char* name;
  bool plays;
};
inline constexpr PlatformFriend kFriends[] = {{"anna", true}, {"ben", false}, {"clara", false}};

// Each registers the methods of one Java class.
void addHelper(Platform& platform);
void addGoogle(Platform& platform);
void addFacebook(Platform& platform);
void addKakao(Platform& platform);
void addImagePicker(Platform& platform);
void addDevice(Platform& platform);
void addGameBar(Platform& platform);
