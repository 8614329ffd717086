// The platform layer: everything that the game reaches through the native interface. Each Java class has a
// file in classes/ that registers its methods. The game waits for the answer to each asynchronous call: give
// exactly one, after the call has returned.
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
  std::string directory;  // where the platform layer keeps its files; ends in a slash
  std::string storage;    // the game's writable directory; ends in a slash
  std::string account;    // the player's name for every sign-in; empty: the player chooses one
  std::string user;       // the name for the very first sign-in; empty: the player chooses one
  std::string photo;      // the file for every photo request; empty: the player chooses one, if `desktop`
  std::string storeKey;   // signs receipts and sign-ins; the server has the same key
  std::function<int64_t()> serverClock = Clock::epochSeconds;
  bool desktop = true;  // may open the computer's browser and file chooser, and show notifications
  std::function<std::string(const std::string& english)> translate;
  int edition = 1;      // 1 Google, 2 the publisher, 3 Kakao
  int dataVersion = 1;  // of the data packages that come with the application
  Machine::Finder natives;
};

class Platform {
 public:
  Platform(EngineHost& engine, PlatformOptions options);

  void attach();               // call this when the window is open
  void update(float elapsed);  // call this before each frame
  void close();                // call this before the engine finishes
  void leave();                // sends the game to the background
  void comeBack();
  bool isAway() const { return isAway_; }

  Machine& machine() { return machine_; }
  Overlay& overlay() { return overlay_; }
  Store& store() { return store_; }
  const PlatformOptions& options() const { return options_; }

  // Calls a function that the game exports, once the game's present call to the platform has returned.
  template <class... Args>
  void answer(const std::string& classPath, const std::string& method, const Args&... args) {
    later([this, classPath, method, args...] { machine_.call(classPath, method, args...); });
  }
  void later(std::function<void()> call);
  std::string say(const std::string& english) const;  // the text in the player's language
  // Translates the question, and asks it. If there is a second button, it must mean no: the command `refuse`
  // chooses it.
  void ask(Question question);

  // Imitates what happens on phones, for scripts and tests. False for an unknown command.
  //   late S        answers come S seconds late
  //   account NAME  this player is signed in with every service
  //   throw METHOD  the method throws an exception instead of doing its work
  //   refuse        the player declines every question
  //   silent        the platform never answers
  //   well          ends late, throw, refuse and silent
  bool command(const std::string& line);
  EngineHost& engine() { return engine_; }

  // The player's name with a service such as "google", if known.
  using Account = std::optional<std::string>;
  // Gives `done` the player's name with the service. If the name is not known, a question with this title
  // asks for it; `done` gets no name when the player cancels.
  void signIn(const std::string& service, const std::string& title, std::function<void(const Account&)> done);
  // Asks for the name even if it is known; a player who cancels keeps it.
  void askForAccount(const std::string& service, const std::string& title,
                     std::function<void(const Account&)> done);
  void signOut(const std::string& service);
  Account account(const std::string& service) const;

  // Opens a web address in the browser; anything else is refused.
  void openAddress(const std::string& address);
  const std::string& getLastAddress() const { return lastAddress_; }

  // Notifications are kept across restarts. Only those that come due while the player is elsewhere are shown.
  // The player can switch off each kind.
  void setNotification(int id, int kind, int64_t epochSeconds, const std::string& text);
  void removeNotification(int id);
  bool hasNotification(int id) const;

  // Data that are kept across restarts, in the file NAME.json. `load` returns an empty object when there is
  // no such file.
  Json::Value load(const std::string& name) const;
  void save(const std::string& name, const Json::Value& value) const;

 private:
  void remember(const std::string& service, const std::string& name);  // who is signed in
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
  bool isWatched() const;
  void tellMissed();
  std::string missedText() const;
  Json::Value notifications_;
  bool isAway_ = false;
  std::vector<std::string> missed_;
  float sinceCheck_ = 0;
  enum class Manner { Normal, Refusing, Silent } manner_ = Manner::Normal;
  float lateness_ = 0;
  std::vector<Late> late_;
};

struct PlatformFriend {
  const char* name;
  bool plays, refusesMessages;
};
inline constexpr PlatformFriend kFriends[] = {
    {"anna", true, false}, {"ben", false, false}, {"clara", false, false}, {"dora", false, true}};

// Each registers the methods of one Java class.
void addHelper(Platform& platform);
void addGoogle(Platform& platform);
void addFacebook(Platform& platform);
void addKakao(Platform& platform);
void addImagePicker(Platform& platform);
void addDevice(Platform& platform);
void addGameBar(Platform& platform);
