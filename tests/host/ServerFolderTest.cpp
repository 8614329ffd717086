#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "host/ServerFolder.h"

namespace {

TEST(ServerFolder, IsAnotherForEachServerAndHeldByOneProgram) {
  std::string data = testing::TempDir() + "folder-XXXXXX";
  data = std::string(mkdtemp(data.data())) + "/";
  std::set<std::string> all;
  for (const char* address :
       {"", "http://friend.example:4000/", "http://friend.example:4001/", "http://[::2]/"}) {
    const std::string folder = findServerFolder(data, address);
    EXPECT_TRUE(folder.starts_with(data) && all.insert(folder).second) << folder;
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(holdFolder(folder));
    EXPECT_FALSE(holdFolder(folder));
  }
  EXPECT_TRUE(all.contains(data));
  EXPECT_TRUE(all.contains(findServerFolder(data, "http://Friend.example:4000/")));
  std::filesystem::remove_all(data);
}

}  // namespace
