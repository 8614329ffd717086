// Tests how data packages are downloaded and unpacked, and which package is downloaded next.
#include <gtest/gtest.h>
#include <httplib.h>
#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

#include "gamecenter/login/CustomAssetManager.h"
#include "gamecenter/login/DataVersionManager.h"
#include "server/LocalServer.h"
#include "support/Play.h"

namespace fs = std::filesystem;

namespace {

struct Entry {
  std::string name, bytes;
};

std::string read(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

void write(const fs::path& path, const std::string& bytes) {
  fs::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << bytes;
}

void pack(const fs::path& path, const std::vector<Entry>& entries) {
  zipFile zip = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
  for (const Entry& entry : entries) {
    const zip_fileinfo info{};
    zipOpenNewFileInZip64(zip, entry.name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, 0, 0, 0);
    zipWriteInFileInZip(zip, entry.bytes.data(), static_cast<unsigned>(entry.bytes.size()));
    zipCloseFileInZip(zip);
  }
  zipClose(zip, nullptr);
}

class Package : public testing::Test, public CustomAssetManagerDelegateProtocol {
 protected:
  enum { kWhole = -1, kNothing = -2 };

  Package() {
    LocalServer::Options options;
    options.dataDirectory = root_ / "server";
    options.contentDirectory = root_;
    fs::create_directories(root_ / "packages");
    for (const char* database : {"datadb", "languagedb", "rulesdb"})
      fs::create_symlink(fs::path(CONTENT_DIR "../content.server") / database, root_ / database);
    write(root_ / "store/old.txt", "old");
    EXPECT_TRUE(server_.start(options));
    CustomAssetManager::pause = std::chrono::milliseconds(10);
    manager_.setDelegate(this);
    manager_.setStoragePath(root_ / "store");
  }
  ~Package() override {
    server_.stop();
    fs::remove_all(root_);
  }

  // Returns kWhole after a success, otherwise the error code.
  int fetch(const std::string& url) {
    outcome_ = kNothing;
    progress_.clear();
    manager_.setPackageUrl(url);
    manager_.update();
    EXPECT_TRUE(play_.until([this] { return outcome_ != kNothing; }));
    play_.wait(0.2f);  // `end` fails the test if the download reports a second result
    return outcome_;
  }
  int fetch(const std::vector<Entry>& entries) {
    pack(archive(), entries);
    return fetch(address());
  }
  fs::path archive() const { return root_ / "packages/data.zip"; }
  std::string address() const { return server_.address() + "packages/data.zip"; }

  void onError(CustomAssetManager::ErrorCode code) override { end(code); }
  void onProgress(int percent) override { progress_.push_back(percent); }
  void onSuccess() override { end(kWhole); }
  void end(int outcome) {
    EXPECT_EQ(kNothing, outcome_);
    outcome_ = outcome;
  }

  Play play_;
  const fs::path root_ = fs::path(testing::TempDir()) / ("package." + std::to_string(getpid()));
  LocalServer server_;
  CustomAssetManager manager_{"", ""};
  int outcome_ = kNothing;
  std::vector<int> progress_;
};

TEST_F(Package, IsUnpackedWithItsDirectories) {
  EXPECT_EQ(kWhole,
            fetch({{"a/", ""}, {"a/one", "1"}, {"a/b/", ""}, {"a/b/two", std::string(100'000, '2')}}));
  EXPECT_EQ("1", read(root_ / "store/a/one"));
  EXPECT_EQ(std::string(100'000, '2'), read(root_ / "store/a/b/two"));
  EXPECT_FALSE(fs::exists(root_ / "store/temp_file.zip"));
  ASSERT_GE(progress_.size(), 4u);
  EXPECT_EQ((std::vector<int>{62, 75, 87, 100}), std::vector<int>(progress_.end() - 4, progress_.end()));
  EXPECT_EQ(kWhole, fetch(std::vector<Entry>{{"one", "1"}}));
  EXPECT_EQ(100, progress_.back());
}

TEST_F(Package, CannotLeaveItsDirectory) {
  const std::string names[] = {"../out",       "a/../../out",        "/" + (root_ / "out").string(),
                               "..\\out",      "temp_file.zip",      "./temp_file.zip",
                               "missing/file", std::string(512, 'x')};
  for (const std::string& name : names) {
    EXPECT_EQ(CustomAssetManager::kUncompress, fetch({{"a/", ""}, {name, "bad"}})) << name;
    EXPECT_FALSE(fs::exists(root_ / "out")) << name;
  }
}

TEST_F(Package, DamagedOneLeavesOldFilesWhole) {
  std::string noise(5000, 0);
  for (char& byte : noise) byte = static_cast<char>(rand());
  pack(archive(), {{"first", "1"}, {"old.txt", noise}});
  const std::string good = read(archive());
  for (size_t place : {good.find(noise.substr(0, 8)), good.find(noise.substr(0, 8)) + 4000}) {
    std::string bad = good;
    bad[place] ^= 1;
    write(archive(), bad);
    EXPECT_EQ(CustomAssetManager::kUncompress, fetch(address()));
    EXPECT_EQ("old", read(root_ / "store/old.txt"));
  }
}

TEST_F(Package, ComesWholeOrNotAtAll) {
  pack(archive(), {{"one", "1"}});
  EXPECT_EQ(CustomAssetManager::kUncompress, fetch(server_.address() + "packages/none.zip"));
  EXPECT_EQ(CustomAssetManager::kNetwork, fetch("file://" + archive().string()));
  EXPECT_EQ(CustomAssetManager::kNetwork, fetch("http://127.0.0.1:1/data.zip"));
  server_.setFault("data.zip", LocalServer::Fault::CutOff);
  EXPECT_EQ(CustomAssetManager::kNetwork, fetch(address()));
  server_.setFault("data.zip", LocalServer::Fault::None);
  EXPECT_EQ(kWhole, fetch(address()));
  manager_.setStoragePath(root_ / "missing");
  EXPECT_EQ(CustomAssetManager::kCreateFile, fetch(address()));
}

TEST_F(Package, GoesOnWhereTheLineBroke) {
  std::string noise(50'000, 0);
  for (char& byte : noise) byte = static_cast<char>(rand());
  pack(archive(), {{"one", noise}});
  const std::string bytes = read(archive());
  int tries = 0;
  httplib::Server shaky;
  shaky.Get("/data.zip", [&](const httplib::Request&, httplib::Response& out) {
    ++tries;
    out.set_content_provider(bytes.size(), "x/y", [&](size_t from, size_t size, httplib::DataSink& sink) {
      constexpr size_t most = 20'000;
      sink.write(bytes.data() + from, std::min(size, most));
      return size <= most;
    });
  });
  const int port = shaky.bind_to_any_port("127.0.0.1");
  std::thread serving([&] { shaky.listen_after_bind(); });
  EXPECT_EQ(kWhole, fetch("http://127.0.0.1:" + std::to_string(port) + "/data.zip"));
  shaky.stop();
  serving.join();
  EXPECT_EQ(3, tries);
  EXPECT_EQ(noise, read(root_ / "store/one"));
  EXPECT_TRUE(std::ranges::is_sorted(progress_));
}

TEST_F(Package, GivenUpWhileItLoadsHoldsNobodyUp) {
  pack(archive(), {{"one", "1"}});
  server_.setFault("data.zip", LocalServer::Fault::Late, std::chrono::minutes(10));
  const auto start = std::chrono::steady_clock::now();
  {
    CustomAssetManager other(address(), root_ / "store");
    other.update();
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start,
            std::chrono::seconds(15));  // a download that receives no data fails only after 30 seconds
}

TEST(DataVersions, ComeInTheirOrder) {
  struct {
    int here[4], there[4];
    bool moved;
    int type;
  } const cases[] = {
      {{5, 5, 7, 3}, {5, 6, 8, 3}, false, kFluidImages}, {{5, 6, 7, 3}, {5, 6, 8, 3}, false, kDesignData},
      {{5, 6, 8, 3}, {5, 6, 8, 3}, false, kNoPackage},   {{9, 9, 9, 9}, {8, 8, 8, 8}, false, kNoPackage},
      {{9, 9, 9, 9}, {8, 8, 8, 8}, true, kDesignData},   {{9, 9, 8, 9}, {8, 8, 8, 8}, true, kTexts},
      {{1, 1, 1, 1}, {2, 2, 2, 2}, true, kFixedImages},
  };
  for (const auto& each : cases) {
    auto* here = GCDataUpdateInfoManager::create();
    auto* there = GCDataUpdateInfoManager::create();
    for (int i = 0; i < 4; ++i) {
      here->changeData(i + 1, {0, each.here[i], ""});
      there->changeData(i + 1, {0, each.there[i], ""});
    }
    EXPECT_EQ(each.type, here->getFirstBehind(*there, each.moved)) << &each - cases;
  }
}

}  // namespace
