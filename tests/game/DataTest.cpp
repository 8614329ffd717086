// Tests the design data, the player's data and the photo cache.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <filesystem>
#include <fstream>

#include "app/GameAdaptor.h"
#include "core/DownFileUtils.h"
#include "core/GCBase64P.h"
#include "core/LanguageUtil.h"
#include "core/Sqlite.h"
#include "data/BuddyManager.h"
#include "data/DataManager.h"
#include "data/Inven.h"
#include "data/MissionManager.h"
#include "data/Photo.h"
#include "data/PhotoDB.h"
#include "data/User.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Director.h"
#include "engine/services/Files.h"
#include "engine/services/SettingsStore.h"
#include "support/Play.h"

namespace fs = std::filesystem;

namespace {

// The data manager is destroyed before and after each test, so that each one loads the databases
// anew and none sees another's downloads or language.
struct DesignData : testing::Test {
  void SetUp() override {
    DataManager::destroyInstance();
    LanguageUtil::Instance().changeCurrentLanguage(2);
  }
  void TearDown() override {
    fs::remove_all(DownFileUtils::Instance().getWritablePath() + "files");
    DataManager::destroyInstance();
  }
  // Puts a copy of one of the game's databases where downloads are kept. The SQL statement `change` changes
  // the copy; if it is null, the second half of the file is missing.
  static void download(const std::string& database, const char* change) {
    const std::string folder = DownFileUtils::Instance().getWritablePath() + "files/",
                      path = folder + database;
    // Removes the whole folder, so a damaged copy of the other database from an earlier case
    // cannot influence this one.
    fs::remove_all(folder);
    fs::create_directories(fs::path(path).parent_path());
    std::string bytes;
    ASSERT_TRUE(Files::instance().read("download/files/" + database, bytes));
    ASSERT_TRUE(Files::instance().write(path, change ? bytes : bytes.substr(0, bytes.size() / 2)));
    if (!change) return;
    sqlite3* file = nullptr;
    sqlite3_open(path.c_str(), &file);
    // If the statement failed, the copy would be unchanged and the case would prove nothing.
    EXPECT_EQ(sqlite3_exec(file, change, nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(file);
    sqlite3_close(file);
  }
  Play play;
};

TEST_F(DesignData, GivesRecordsAndTextsByNumber) {
  DataManager& data = DataManager::Instance();
  ASSERT_TRUE(data.isLoaded());
  std::vector<int> numbers;
  data.runQuery("SELECT no FROM fixedObjectT ORDER BY no", numbers);
  ASSERT_GT(numbers.size(), 100u);
  for (int no : numbers) {
    const FixedObjData* object = data.getFixedObjData(no);
    ASSERT_TRUE(object) << no;
    EXPECT_EQ(object->getNo(), no);
    EXPECT_FALSE(object->getName().empty()) << no;
  }
  EXPECT_FALSE(data.getFixedObjData(-5));
  EXPECT_FALSE(data.getFixedObjData(60000)->getIsSellEnable());
  EXPECT_EQ(data.getPopupData(-1), nullptr);
  EXPECT_FALSE(DataManager::uiText(159).empty());

  // Kept as a copy, because the reload below replaces the texts.
  std::string english = DataManager::uiText(159);
  LanguageUtil::Instance().changeCurrentLanguage(1);
  DataManager::reloadData();
  EXPECT_NE(DataManager::uiText(159), english);
  EXPECT_FALSE(data.getGuestNoList().empty());
  for (int language = 1; language <= 13; ++language) {
    LanguageUtil::Instance().changeCurrentLanguage(language);
    DataManager::reloadData();
    EXPECT_TRUE(data.isLoaded()) << language;
  }
}

TEST_F(DesignData, PopularityRaisesTheLimitOfKeepTablesStepByStep) {
  DataManager& data = DataManager::Instance();
  EXPECT_EQ(data.getPopularDataKeepTableLimitNum(-3), 0);
  int top = data.getPopularDataMaxPopular();
  // Above the highest popularity in the table the limit stays where it is.
  EXPECT_EQ(data.getPopularDataKeepTableLimitNum(top), data.getPopularDataKeepTableLimitNum(top + 1000));
  EXPECT_EQ(data.getPopularDataNextKeepTableLimitPopular(top), top);
  int next = data.getPopularDataNextKeepTableLimitPopular(0);
  // Compares the popularity with the one just below it, which shows that the limit rises exactly
  // there and not earlier.
  EXPECT_GT(data.getPopularDataKeepTableLimitNum(next), data.getPopularDataKeepTableLimitNum(next - 1));
}

// Each change leaves a mark, 4711 or "new", by which the test sees which copy was loaded. In the
// second case the mark is there but a table is missing: the whole download must be refused, not
// just the missing part.
TEST_F(DesignData, AGoodDownloadWinsAndADamagedOneGivesWay) {
  struct Case {
    const char* database;
    const char* change;
    bool used;
  };
  const Case cases[] = {{"dataDb/datadb", "UPDATE levelT SET rewardGold=4711", true},
                        {"dataDb/datadb", "UPDATE levelT SET rewardGold=4711; DROP TABLE tipT", false},
                        {"dataDb/datadb", "ALTER TABLE itemT DROP COLUMN cost", false},
                        {"dataDb/datadb", "ALTER TABLE levelT DROP COLUMN rewardCoupon", false},
                        {"dataDb/datadb", nullptr, false},
                        {"languageDb/languagedb", "UPDATE uitextT SET text_us='new'", true},
                        {"languageDb/languagedb", "ALTER TABLE uitextT DROP COLUMN text_us", false},
                        {"languageDb/languagedb", nullptr, false}};
  for (const Case& c : cases) {
    // Destroyed before the file is replaced, so that the call of Instance further down loads from
    // the new copy.
    DataManager::destroyInstance();
    download(c.database, c.change);
    const char* version = std::string(c.database) == "dataDb/datadb" ? "GC_newDataDbDataVersion"
                                                                     : "GC_newLanguageDbDataVersion";
    // Pretends that version 7 was downloaded. If the copy is refused, the number must go back to
    // 1, so that the game asks for the download again.
    SettingsStore::instance().setInt(version, 7);
    DataManager& data = DataManager::Instance();
    EXPECT_TRUE(data.isLoaded());
    EXPECT_TRUE(data.getTipDataRand());
    const bool isNew = data.getLevelData(1)->getRewardGold() == 4711 || DataManager::uiText(159) == "new";
    EXPECT_EQ(isNew, c.used) << c.database << " " << (c.change ? c.change : "cut off");
    EXPECT_EQ(SettingsStore::instance().getInt(version, 1), c.used ? 7 : 1) << "damaged: fetched again";
  }
  DataManager::destroyInstance();
  fs::remove_all(DownFileUtils::Instance().getWritablePath() + "files");
  // The version says that there is a download, but its file is gone. This has to end like a
  // damaged file.
  SettingsStore::instance().setInt("GC_newDataDbDataVersion", 7);
  EXPECT_TRUE(DataManager::Instance().isLoaded());
  EXPECT_EQ(SettingsStore::instance().getInt("GC_newDataDbDataVersion", 1), 1) << "deleted: fetched again";
}

TEST_F(DesignData, WithoutAnyDatabaseTheGameEndsWithAMessage) {
  const std::string package = Files::instance().getPackagePath(),
                    room = DownFileUtils::Instance().getWritablePath();
  fs::remove(room + "datadb_copy");
  // Points the game's own content to a folder without databases, so neither a download nor the
  // original can be found.
  Files::instance().setPackagePath(room);
  EXPECT_FALSE(DataManager::Instance().isLoaded());
  EXPECT_EQ(DataManager::uiText(159), "");
  // The data manager keeps its failed state, so StartGame still meets missing data although the
  // path is right again.
  Files::instance().setPackagePath(package);
  GameAdaptor::StartGame();
  play.frame();
  ASSERT_TRUE(play.sees("install the game again")) << play.texts();
  play.tap("OK");
  play.wait(0.1f);
  EXPECT_FALSE(play.isOpen());
}

// Records each amount it is told. With leaves set it detaches during the notification itself,
// while the user is going through its observers.
struct GoldWatcher : IGoldObserver {
  explicit GoldWatcher(User& user) : user(user) { user.attachGold(this); }
  void onGoldUpdate(int64_t gold) override {
    seen.push_back(gold);
    if (leaves) user.detachGold(this);
  }
  User& user;
  bool leaves = false;
  std::vector<int64_t> seen;
};

TEST(Player, TellsItsObserversAndLetsThemLeave) {
  User user;
  GoldWatcher first(user), second(user);
  first.leaves = true;
  // Larger than 32 bits can hold, so an amount cut short on the way would show.
  user.setGold(3'000'000'000);
  user.addCost(0, -1);
  // Changes another currency. The gold observers must not hear of it, so second ends with two
  // entries.
  user.addCost(2, 5);
  EXPECT_EQ(first.seen, (std::vector<int64_t>{3'000'000'000}));
  EXPECT_EQ(second.seen, (std::vector<int64_t>{3'000'000'000, 2'999'999'999}));
  user.setPopular(10, 20);
  // A popularity below the highest so far replaces neither the maximum nor the time that came with
  // it.
  user.setPopular(0, 30);
  EXPECT_EQ(user.getCustomerTime(), 20);
  user.reset();
  // Resetting the user is not reported to the observers.
  EXPECT_EQ(second.seen.size(), 2u);
  EXPECT_EQ(user.getMaxPopular(), 10);
}

// Removes buddies from inside the callbacks that report them, the hardest case for a list that is
// being walked through.
struct Meddler : IBuddyObserver, IBuddyListObserver {
  void onBuddyInfoUpdate(BuddyInfo* buddy) override {
    log += "!";
    BuddyManager::Instance().remove(buddy);
  }
  void onBuddyListUpdate(const BuddyList& added, const BuddyList& removed) override {
    for (BuddyInfo* buddy : added) {
      log += "+" + buddy->getId();
      if (changes) BuddyManager::Instance().remove(buddy);
    }
    for (BuddyInfo* buddy : removed) log += "-" + buddy->getId();
  }
  bool changes = false;
  std::string log;
};

TEST(Observers, MayEndWhatTheyObserve) {
  BuddyManager& buddies = BuddyManager::Instance();
  buddies.clear();
  Meddler first, second;
  first.changes = true;
  buddies.attach(&first);
  buddies.attach(&second);
  // first removes the buddy while its arrival is still being reported. The removal has to wait
  // until second has heard of the arrival, so both logs read "+a-a".
  buddies.add(BuddyInfo::create("a", "Ann", 1, 0, true, true, false));
  EXPECT_EQ(first.log, "+a-a");
  EXPECT_EQ(second.log, "+a-a") << "the end is not told before the beginning";

  buddies.clear();
  // first.changes is still true. Bob stays only if clear has also taken the list observers off;
  // otherwise first would remove him at once.
  buddies.add(BuddyInfo::create("b", "Bob", 1, 0, true, true, false));
  first.log = second.log = "";
  buddies.get("b")->attach(&first);
  buddies.get("b")->attach(&second);
  // The first observer removes the buddy during this call, yet the second must still be told, and
  // each only once.
  buddies.get("b")->setNew(true);
  EXPECT_EQ(first.log + second.log, "!!");
  EXPECT_FALSE(buddies.isBuddy("b"));
}

// Holds plain pointers and uses them in its destructor. The records therefore have to live as long
// as someone observes them, even after their managers have dropped them.
struct Cell : Node, IBuddyObserver, IMissionObserver {
  Cell(BuddyInfo* buddy, Mission* mission) : buddy(buddy), mission(mission) {
    buddy->attach(this);
    mission->attach(this);
  }
  ~Cell() override {
    buddy->detach(this);
    mission->detach(this);
  }
  void onBuddyInfoUpdate(BuddyInfo*) override {}
  void onUpdate(int) override {}
  BuddyInfo* buddy;
  Mission* mission;
};

TEST(Records, OutliveTheCellsThatShowThem) {
  Play play;
  auto open = [&](int tag) {
    BuddyManager::Instance().add(BuddyInfo::create("a", "Ann", 1, 0, true, true, false));
    // Replaces the whole list and does not add the mission, because a number that was removed
    // before is refused by addMission until a new list is set.
    MissionManager::Instance().setMissionArray({Mission::create(7)});
    Node* cell = new Cell(BuddyManager::Instance().get("a"), MissionManager::Instance().getMissionByNo(7));
    play.scene()->addChild(cell, 0, tag);
    play.frame();
  };
  auto end = [] {
    BuddyManager::Instance().removeById("a");
    MissionManager::Instance().removeMissionByNo(7);
  };
  // Goes through both orders: first the records are removed while the cell still points to them,
  // then the cell goes before its records.
  open(1);
  end();
  play.scene()->removeChildByTag(1);
  play.frame();
  open(2);
  play.scene()->removeChildByTag(2);
  end();
  play.frame();
  play.frame();
}

struct ListWatcher : IBuddyListObserver, IMissionListObserver {
  void onBuddyListUpdate(const BuddyList& added, const BuddyList& removed) override {
    for (BuddyInfo* buddy : added) log += "+" + buddy->getId();
    for (BuddyInfo* buddy : removed) log += "-" + buddy->getId();
  }
  void onMissionUpdate(const MissionList& added, const MissionList& removed) override {
    for (Mission* mission : added) log += "+" + std::to_string(mission->getNo());
    for (Mission* mission : removed) log += "-" + std::to_string(mission->getNo());
  }
  std::string log;
};

TEST(Buddies, AreReportedWhenTheyComeAndGo) {
  BuddyManager& buddies = BuddyManager::Instance();
  buddies.clear();
  ListWatcher watcher;
  buddies.attach(&watcher);
  buddies.add(BuddyInfo::create("a", "Ann", 1, 0, true, true, false));
  buddies.add(BuddyInfo::create("p", "Promo", 3, 0, false, false, false));
  buddies.removeById("a");
  // Removing someone who is already gone is not reported, so the log has a single "-a".
  buddies.removeById("a");
  EXPECT_EQ(watcher.log, "+a+p-a");
  // The promotional buddy is still in the list but does not count as a normal one.
  EXPECT_EQ(buddies.getNormalBuddyCount(), 0);
  EXPECT_TRUE(buddies.isWithdrawBuddy("a"));
  EXPECT_FALSE(buddies.isWithdrawBuddy("p"));
  buddies.clear();
}

TEST(Missions, DoNotComeBackOnceTheyWereListed) {
  MissionManager& missions = MissionManager::Instance();
  missions.clear();
  ListWatcher watcher;
  missions.attach(&watcher);
  missions.addMission(Mission::create(7));
  missions.removeMissionByNo(7);
  // The number was listed and removed before, so it is neither added nor reported.
  missions.addMission(Mission::create(7));
  EXPECT_EQ(watcher.log, "+7-7");
  // A new list, even an empty one, lets the number in again.
  missions.setMissionArray({});
  missions.addMission(Mission::create(7));
  EXPECT_TRUE(missions.isMission(7));
  missions.clear();
}

struct ItemWatcher : IItemInvenObserver {
  void onItemInvenUpdate(int no, int count) override {
    told += std::to_string(no) + ":" + std::to_string(count) + " ";
  }
  std::string told;
};

TEST(Inventory, ErasesWhatIsUsedUp) {
  ItemInven& items = ItemInven::Instance();
  items.clear();
  ItemWatcher watcher;
  items.attach(&watcher);
  items.set(5, 2);
  // Takes more than there is. The observer is told the plain result, 2 - 3 = -1, but the entry is
  // erased, so getNum gives 0.
  items.add(5, -3);
  items.detach(&watcher);
  EXPECT_EQ(watcher.told, "5:2 5:-1 ");
  EXPECT_EQ(items.getNum(5), 0);
  EXPECT_TRUE(items.getAll().empty());
}

struct PhotoWatcher : IUserPhotoObserver {
  void onUserPhotoUpdate(const std::string& userId) override { seen += userId; }
  std::string seen;
};

// Counts the saved rows in a copy of the file in memory; it gives 0 if the query yields no row.
int photosIn(const std::string& file) {
  sqlite3* saved = openInMemory(file);
  int count = 0;
  // The query lives only inside this if statement. It must be finished before the connection is
  // closed, since sqlite3_close refuses while a statement is open.
  if (SqlQuery rows(saved, "SELECT count(*) FROM photoT"); rows.next()) count = rows.integer(0);
  sqlite3_close(saved);
  return count;
}

TEST(Photos, OfStrangersBecomeSmall) {
  Play play;
  const auto white = [](int width, int height) {
    std::vector<uint8_t> pixels(static_cast<size_t>(width) * height * 4, 255);
    return PlainPhoto(Pixels{width, height, 1, std::move(pixels)}.toJpeg());
  };
  // One pixel over the longest permitted side is refused, while a photo of exactly that side is
  // accepted and shrunk to 320 by 160 with its proportions kept.
  EXPECT_EQ(white(kLongestPhotoSide + 1, 1), "");
  const Pixels small = Pixels::read(white(kLongestPhotoSide, kLongestPhotoSide / 2));
  EXPECT_EQ(std::pair(small.width, small.height), std::pair(320, 160));
  EXPECT_EQ(PlainPhoto("no picture"), "");
}

// Photo editors store the values of print colours (CMYK) inverted, and add a mark to the file that says so.
// The second `expect` reads the photo without this mark.
TEST(Photos, InPrintColoursLookAsTheyShould) {
  Play play;
  std::string photo;
  GCBase64P::base64_decode_default(
      "/9j/7gAOQWRvYmUAZAAAAAAA/"
      "9sAQwAQCwwODAoQDg0OEhEQExgoGhgWFhgxIyUdKDozPTw5Mzg3QEhcTkBEV0U3OFBtUVdfYmdoZz5N"
      "cXlwZHhcZWdj/8AAFAgACAAIBEMRAE0RAFkRAEsRAP/EABcAAAMBAAAAAAAAAAAAAAAAAAAEBgf/"
      "xAAUEAEAAAAAAAAAAAAAAAAAAAAA"
      "/9oADgRDAE0AWQBLAAA/AKQiz8P/2Q==",
      photo);
  const auto expect = [](const std::string& bytes, std::array<int, 4> colour) {
    const Pixels seen = Pixels::read(bytes);
    ASSERT_EQ(seen.width, 8);
    // JPEG loses a little of each colour, so the values may differ by up to 6.
    for (size_t i = 0; i < 4; ++i) EXPECT_NEAR(seen.pixels[i], colour[i], 6) << i;
  };
  expect(photo, {100, 50, 0, 255});
  // Keeps the two bytes that start a JPEG file and leaves out the 16 bytes after them, which hold
  // the mark.
  expect(photo.substr(0, 2) + photo.substr(18), {27, 77, 127, 255});
}

TEST(Photos, AreKeptOnlyWhenTheyArePicturesAndSavedWhole) {
  Play play;
  SpriteFrameCache::instance().add("download/files/fixedImage/images/share.plist");
  PhotoDB& photos = PhotoDB::Instance();
  photos.clear();
  PhotoWatcher watcher;
  photos.attach(&watcher);
  // The quote would end a string in an SQL statement if the id were pasted in unescaped.
  std::string id = "o'neil";
  photos.getPhoto(id);
  photos.getPhoto(id);
  EXPECT_TRUE(photos.isUnconfirmed(id));

  std::string picture;
  ASSERT_TRUE(Files::instance().read("1pixel.png", picture));
  // Bytes that are no picture are refused and leave the photo unconfirmed.
  EXPECT_FALSE(photos.setInfoWithImage(id, {0, "5", true}, "no picture"));
  // Forgets what the calls above may have reported, so the check below sees exactly one report for
  // the accepted picture.
  watcher.seen.clear();
  EXPECT_TRUE(photos.setInfoWithImage(id, {0, "5", true}, picture));
  EXPECT_TRUE(photos.isConfirmed(id));
  EXPECT_FALSE(photos.isUnconfirmed(id));
  EXPECT_EQ(watcher.seen, id);
  PhotoInfo info;
  EXPECT_TRUE(photos.getInfo(id, info));
  EXPECT_EQ(info.date, 5);
  EXPECT_TRUE(info.loaded);

  // If the program is killed while it saves the photos, the file is still whole: the old one or the new one.
  for (int i = 0; i < 1000; ++i) photos.getInfo("friend" + std::to_string(i), info);
  // One complete save first, so that even the earliest kill finds an old file to fall back on.
  photos.saveDB();
  std::string file = DownFileUtils::Instance().getWritablePath() + "photodb_copy";
  for (int round = 0; round < 10; ++round) {
    // The child repeats the save in the next line until it is killed and never gets past it; only
    // the parent goes on.
    pid_t saver = fork();
    while (saver == 0) photos.saveDB();
    // Waits from 0.5 up to 14 milliseconds, so that the kill hits the save at different stages.
    usleep(500 + 1500 * round);
    kill(saver, SIGKILL);
    // Only when the child is surely gone does the parent read the file.
    waitpid(saver, nullptr, 0);
    EXPECT_GE(photosIn(file), 1000) << round;
  }

  // A program that ends by itself first finishes the save that `saveDBByThread` has begun.
  fs::remove(file);
  if (pid_t child = fork(); child == 0) {
    photos.saveDBByThread();
    // Ends through std::exit, which runs the cleanup registered for the program's end, where the
    // save can be awaited; _exit would skip it.
    std::exit(0);
  } else {
    waitpid(child, nullptr, 0);
  }
  EXPECT_GE(photosIn(file), 1000);

  // Begins many saves at once and then clears the users without waiting, so saving and clearing
  // may overlap.
  for (int i = 0; i < 20; ++i) photos.saveDBByThread();
  photos.clearUser();
  EXPECT_EQ(photos.getListCount(), 0);
  photos.clear();
}

}  // namespace
