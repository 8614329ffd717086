#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/services/Files.h"
#include "host/ServerFolder.h"

namespace {

class ServerFolderTest : public testing::Test {
 protected:
  ServerFolderTest() {
    std::string name = testing::TempDir() + "folder-XXXXXX";
    data_ = std::string(mkdtemp(name.data())) + "/";
  }
  ~ServerFolderTest() override { std::filesystem::remove_all(data_); }

  std::string at(const std::string& address, const std::string& key = "") const {
    return findServerFolder(data_, address, key);
  }
  std::string data_;
};

TEST_F(ServerFolderTest, NoServerSeesWhatWasPlayedOnAnother) {
  EXPECT_EQ(at(""), data_);
  const std::string friends = at("http://friend.example:4000/", "key");
  const std::string others[] = {
      at("http://stranger.example:4000/", "key"),
      at("http://friend.example:4000/", "another key"),
      at("http://friend.example:4000/"),
      at("http://friend.example:4000@third.example/", "key"),
      at("http://[::1]:4000/"),
      at("http://[::2]:4000/"),
      at("http://../"),
  };
  std::set<std::string> all = {data_, friends};
  for (const std::string& other : others) {
    all.insert(std::filesystem::path(other).lexically_normal());
    EXPECT_EQ(other.rfind(data_, 0), 0u) << other;
  }
  EXPECT_EQ(all.size(), 2 + std::size(others));

  EXPECT_EQ(at("http://Friend.example:5000/", "key"), friends) << "started again";
  EXPECT_EQ(at(""), data_) << "home again";
}

TEST_F(ServerFolderTest, DirectoriesOfEarlierVersionsGoOn) {
  const std::string anna = data_ + "anna/", rosa = data_ + "rosa/";
  Files::instance().write(anna + "settings.json", "{}");
  Files::instance().write(rosa + "settings.json", "{}");
  Files::instance().write(rosa + "server/server.db", "has played at home");
  const std::string address = "http://friend.example:4000/";
  EXPECT_EQ(findServerFolder(anna, address, "key"), anna);
  EXPECT_NE(findServerFolder(anna, "", ""), anna);
  EXPECT_NE(findServerFolder(rosa, address, "key"), rosa);
  EXPECT_EQ(findServerFolder(rosa, "", ""), rosa);
}

}  // namespace
