// Plays the whole program from its start: the game, its platform layer and the local server in one process.
// When a test opens the program again, the game and the server still have their files.
#pragma once

#include <dlfcn.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "core/Sqlite.h"
#include "engine/base/Clock.h"
#include "engine/services/SettingsStore.h"
#include "host/platform/Platform.h"
#include "platform/SocialService.h"
#include "server/Client.h"
#include "server/LocalServer.h"
#include "support/Play.h"

extern "C" void marrowgateStart(JNIEnv*);

class Road : public testing::Test {
 protected:
  Road() {
    std::filesystem::remove_all(directory_);
    serving_.dataDirectory = directory_ + "server";
    serving_.contentDirectory = CONTENT_DIR "../content.server";
    serving_.clock = [] { return Clock::epochSeconds(); };
    serving_.storeKey = "key";
    EXPECT_TRUE(server_.start(serving_));
    setenv("MARROWGATE_SERVER", server_.address().c_str(), 1);
    serving_.port = server_.port();
  }
  ~Road() override {
    close();
    server_.stop();
    std::filesystem::remove_all(directory_);
  }

  // Starts the program; if it is already running, ends it first. `account` and `edition` are explained in
  // PlatformOptions; `manner` is a command for Platform::command.
  void open(const std::string& account = "rosa", int edition = 1, const std::string& manner = "well") {
    close();
    PlatformOptions options;
    options.directory = directory_ + "platform/";
    options.storage = storage_;
    options.account = account;
    options.edition = edition;
    options.storeKey = "key";
    options.desktop = false;
    options.natives = [](const std::string& name) { return dlsym(RTLD_DEFAULT, name.c_str()); };
    platform_ = std::make_unique<Platform>(*engineEntry(), options);
    platform_->command(manner);
    marrowgateStart(platform_->machine().environment());
    LaunchOptions launch = Play::defaults();
    launch.width = 640;
    launch.height = 360;
    launch.writablePath = directory_;
    launch.machine = platform_->machine().machine();
    play_ = std::make_unique<Play>(launch);
    platform_->attach();
  }
  void close() {
    if (platform_) platform_->close();
    play_.reset();
    platform_.reset();
  }

  // Deletes the game's settings on the device and stores a language.
  void forget(int language) {
    close();
    std::filesystem::remove(directory_ + "settings.json");
    SettingsStore& settings = SettingsStore::instance();
    settings.open(directory_ + "settings.json");
    settings.setInt("LANGUAGE_KEY", language);
    settings.flush();
  }

  static Json::Value profile(const std::string& nickname) {
    Json::Value fields = json(
        "{'language_type':2,'user_sex':1,'user_age':1990,'user_area':'0','user_state':'','pushid':'',"
        "'push_type':0,'market_id':1,'app_version':'1.0.0','nation_type':190,'confirm_type':0,'confirm_id':0,"
        "'photo':0}");
    fields["nickname"] = nickname;
    return fields;
  }

  // Signs a player up at the server, and stores the account on the device.
  void signUp(const std::string& nickname) {
    const Json::Value player = send("user_sign_up.php", profile(nickname));
    ASSERT_EQ("1", player["result"].asString());
    Json::Value user;
    user["user_id"] = player["user_id"];
    send("signup.php", user);
    SettingsStore& settings = SettingsStore::instance();
    settings.open(directory_ + "settings.json");
    settings.setText("client_account_id", player["account_id"].asString());
    settings.setText("client_user_id", player["user_id"].asString());
    settings.setText("play_server", player["server_num"].asString());
    settings.flush();
  }

  // Links a platform's account to a game account, by default to the one stored on the device.
  void tie(ConfirmType platform, const std::string& id, std::string account = "") {
    if (account.empty()) account = SettingsStore::instance().getText("client_account_id");
    Json::Value link = json("{'market_id':1}");
    link["confirm_type"] = platform;
    link["confirm_id"] = id;
    link["confirm_proof"] = proveSignIn("key", platform, id, Clock::epochSeconds());
    link["account_id"] = account;
    EXPECT_EQ("1", send("user_overlap_confirm.php", link)["result"].asString());
  }

  // Signs a player up, links the game account to a platform's account, and deletes the game's settings on the
  // device. Returns the player's number.
  std::string leaveTiedGame(const std::string& nickname, ConfirmType platform, const std::string& id) {
    constexpr int kEnglish = 2;
    forget(kEnglish);
    signUp(nickname);
    tie(platform, id);
    const std::string player = SettingsStore::instance().getText("client_user_id");
    forget(kEnglish);
    return player;
  }

  Json::Value send(const std::string& endpoint, const Json::Value& request) {
    const std::string body = frame(writeJson(request));
    return unpack(fetch(server_.address() + endpoint, &body));
  }

  // Runs an SQL statement in the server's database.
  void write(const std::string& line) {
    sqlite3* database = nullptr;
    sqlite3_open((directory_ + "server/server.db").c_str(), &database);
    sqlite3_busy_timeout(database, 5000);
    EXPECT_EQ(SQLITE_OK, sqlite3_exec(database, line.c_str(), nullptr, nullptr, nullptr)) << line;
    sqlite3_close(database);
  }

  // Downloads the data, skips the intro and waits for the loading page.
  void goToTitle() {
    ASSERT_TRUE(play().untilSees("New content is ready")) << play().texts();
    play().tap("Yes");
    ASSERT_TRUE(play().untilSees("SKIP")) << play().texts();
    play().tap("SKIP");
    ASSERT_TRUE(play().untilSees("TIP")) << play().texts();
  }

  Play& play() { return *play_; }
  Platform& platform() { return *platform_; }
  LocalServer& server() { return server_; }

  const std::string directory_ = testing::TempDir() + "road." + std::to_string(getpid()) + "/";
  std::string storage_ = directory_;  // where the game checks the free space

 private:
  LocalServer::Options serving_;
  LocalServer server_;
  std::unique_ptr<Platform> platform_;
  std::unique_ptr<Play> play_;
};
