#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/base/Value.h"
#include "engine/services/Files.h"
#include "host/ServerFolder.h"
#include "server/Database.h"

namespace {

namespace fs = std::filesystem;

class ServerFolderTest : public testing::Test {
 protected:
  ServerFolderTest() {
    std::string name = testing::TempDir() + "folder-XXXXXX";
    data_ = std::string(mkdtemp(name.data())) + "/";
  }
  ~ServerFolderTest() override { fs::remove_all(data_); }

  // As the program does; what it says on the terminal is in said_.
  std::string open(const std::string& address) {
    testing::internal::CaptureStderr();
    const std::string folder = findServerFolder(data_, address);
    said_ = testing::internal::GetCapturedStderr();
    fs::create_directories(folder);
    return folder;
  }
  void play(const std::string& folder, const std::string& who) {
    Files::instance().write(folder + "settings.json", "{\"client_account_id\":\"" + who + "\"}");
  }
  std::string whoPlays(const std::string& address) {
    std::string text;
    Json::Value settings;
    Files::instance().read(open(address) + "settings.json", text);
    Value::parse(text, settings);
    return Value::text(settings, "client_account_id");
  }
  bool isHeard(const std::string& address, const std::string& key) {
    const std::string folder = open(address);
    testing::internal::CaptureStderr();
    const bool is = isKeyOf(folder, key);
    said_ = testing::internal::GetCapturedStderr();
    EXPECT_EQ(is, said_.empty()) << said_;
    return is;
  }
  std::string data_, said_;
};

TEST_F(ServerFolderTest, NoServerSeesWhatWasPlayedOnAnother) {
  const std::string addresses[] = {
      "",
      "http://friend.example:4000/",
      "http://friend.example:4001/",
      "http://friend.example/",
      "https://friend.example/",
      "http://friend.example:4000@third.example/",
      "http://127.0.0.1:4000/",
      "http://[::2]:4000/",
      "http://../",
  };
  std::set<fs::path> all;
  for (const std::string& address : addresses) {
    const fs::path folder = fs::canonical(open(address));
    EXPECT_EQ(folder.string().rfind(fs::canonical(data_), 0), 0u) << folder;
    EXPECT_TRUE(all.insert(folder).second) << address;
  }
  EXPECT_EQ(open(""), data_);
}

TEST_F(ServerFolderTest, AServerIsTheSameHoweverItsAddressIsWritten) {
  EXPECT_EQ(open("http://Friend.example/"), open("http://friend.example:80"));
  const std::string here = open("http://127.0.0.1:4000/");
  EXPECT_EQ(open("http://localhost:4000/"), here);
  EXPECT_EQ(open("http://[::1]:4000/"), here);
}

// The player does what the terminal says, within the folder that it names.
void bringOver(const std::string& said, const std::string& from) {
  const size_t place = said.find('/'), command = said.find("mv -Tb OLD ");
  ASSERT_NE(command, std::string::npos) << said;
  std::string line = said.substr(command);
  line.replace(line.find("OLD"), 3, from);
  ASSERT_EQ(0, system(("cd " + said.substr(place, said.find(':', place) - place) + " && " + line).c_str()));
}

TEST_F(ServerFolderTest, AGameFollowsItsServerWhenThePlayerSaysSo) {
  const std::string moved = "http://friend.example:5000/";
  play(open("http://friend.example:4000/"), "Marie");
  EXPECT_EQ(said_, "");
  open("http://mistyped.example/");
  for (int start = 0; start < 2; ++start) {
    Files::instance().write(open(moved) + "settings.json", "{}");
    EXPECT_NE(said_, "") << "also when the server was not up yet";
    EXPECT_EQ(said_.find("mistyped"), said_.npos) << said_;
  }
  bringOver(said_, "friend.example:4000");
  EXPECT_EQ(whoPlays(moved), "Marie");
  EXPECT_EQ(said_, "");
}

// They do not tell where their game was played, unless it was on the program's own server.
TEST_F(ServerFolderTest, DirectoriesOfEarlierVersionsGoToNoStranger) {
  const std::string friends = "http://friend.example:4000/";
  play(data_, "Marie");
  for (const std::string& address : {std::string("http://stranger.example:4000/"), std::string(), friends})
    EXPECT_FALSE(fs::exists(open(address) + "settings.json")) << address;
  bringOver(said_, "earlier-game");
  EXPECT_TRUE(fs::equivalent(open(friends), data_));
  EXPECT_FALSE(fs::equivalent(open(""), data_));
  EXPECT_TRUE(isHeard(friends, "key"));
  EXPECT_FALSE(isHeard("http://stranger.example:4000/", "key"));

  Files::instance().write(data_ + "server/server.db", "has played at home");
  EXPECT_EQ(open(""), data_);
}

// They used one file for all servers.
TEST_F(ServerFolderTest, WhoHadPlayedAtHomeFirstKeepsTheGameAtAFriends) {
  const std::string friends = "http://friend.example:4000/";
  fs::create_directory(data_ + "server");
  Database books;
  ASSERT_TRUE(books.open(data_ + "server/server.db"));
  play(data_, "Marie");
  EXPECT_EQ(open(""), data_);
  play(data_, "at home");
  open(friends);
  bringOver(said_, "earlier-game");
  EXPECT_EQ(whoPlays(friends), "Marie");
  EXPECT_EQ(whoPlays(""), "at home");
}

TEST_F(ServerFolderTest, BooksThatCannotBeReadSendNoGameAway) {
  play(data_, "at home");
  Files::instance().write(data_ + "server/server.db", "of another version");
  for (const char* address : {"", "http://friend.example:4000/"}) open(address);
  EXPECT_EQ(said_, "");
  EXPECT_EQ(whoPlays(""), "at home");
}

// The one before named folders by machine and key.
TEST_F(ServerFolderTest, NoGameOfTheVersionBeforeIsOutOfReach) {
  const std::string own = data_ + "elsewhere/own/", third = "third.example without key";
  play(data_, "Marie");
  play(data_ + "own/", "at home");
  play(data_ + "elsewhere/" + third + "/", "at the third's");
  Files::instance().write(data_ + "server.txt", "friend.example without key");
  EXPECT_EQ(open(""), own);
  EXPECT_EQ(whoPlays(""), "at home");
  open("http://third.example:4000/");
  EXPECT_EQ(said_.find("'own'"), said_.npos);
  bringOver(said_, "'" + third + "'");
  EXPECT_TRUE(fs::exists(open("http://third.example:4000/") + "settings.json"));
  open("http://friend.example:4000/");
  bringOver(said_, "'earlier-game'");
  EXPECT_TRUE(fs::equivalent(open("http://friend.example:4000/"), data_));
  EXPECT_FALSE(fs::exists(data_ + "elsewhere/earlier-game"));
}

TEST_F(ServerFolderTest, AKeySignsForOneServer) {
  const std::string friends = "http://friend.example:4000/", moved = "http://friend.example:5000/";
  EXPECT_TRUE(isHeard("http://mistyped.example/", "key"));
  EXPECT_TRUE(isHeard(friends, "key"));
  play(open(friends), "Anna");
  for (const char* stranger : {"http://stranger.example:4000/", "http://mistyped.example/"})
    EXPECT_FALSE(isHeard(stranger, "key")) << stranger;
  fs::rename(open(friends) + "settings.json", open(friends) + "settings.json.kept");
  Files::instance().write(open(friends) + "settings.json", "");
  EXPECT_FALSE(isHeard("http://stranger.example:4000/", "key")) << "after a power cut";
  EXPECT_TRUE(isHeard("http://stranger.example:4000/", "the stranger's key"));
  EXPECT_TRUE(isHeard(friends, "key"));

  open(moved);
  bringOver(said_, "friend.example:4000");
  EXPECT_TRUE(isHeard(moved, "key")) << "it comes along with the game";

  EXPECT_FALSE(isHeard("http://another.name:5000/", "key"));
  EXPECT_EQ(0, system(said_.substr(said_.find("cp '")).c_str()));
  EXPECT_TRUE(isHeard("http://another.name:5000/", "key"));
  EXPECT_TRUE(isHeard(moved, "key"));
}

// It takes the place of the folder that the key has come with.
TEST_F(ServerFolderTest, AKeyGoesOnSigningForAnEarlierGame) {
  const std::string friends = "http://friend.example:4000/";
  play(data_, "Anna");
  EXPECT_TRUE(isHeard(friends, "key"));
  play(open(friends), "signed in there meanwhile");
  fs::rename(data_ + "elsewhere/friend.example:4000",
             data_ + "elsewhere/friend.example:4000~");  // as `mv -b`
  fs::rename(data_ + "elsewhere/earlier-game", data_ + "elsewhere/friend.example:4000");
  EXPECT_TRUE(isHeard(friends, "key"));
  EXPECT_FALSE(isHeard("http://stranger.example:4000/", "key"));
}

TEST_F(ServerFolderTest, IsHeldByOneProgram) {
  EXPECT_TRUE(holdFolder(open("http://friend.example/")));
  EXPECT_FALSE(holdFolder(open("http://friend.example/")));
  EXPECT_TRUE(holdFolder(open("http://friend.example:4000/")));
}

}  // namespace
