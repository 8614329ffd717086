// Tests settings, the language, content paths, packs, texts and numbers.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "core/ConfigManager.h"
#include "core/Contract.h"
#include "core/CtrBuffer.h"
#include "core/DownFileUtils.h"
#include "core/GCTextUtil.h"
#include "core/LanguageUtil.h"
#include "core/Languages.h"
#include "core/MyUtil.h"
#include "core/ResourcePack.h"
#include "core/ServerDefine.h"
#include "core/TextFormat.h"
#include "engine/base/Clock.h"
#include "engine/scene/Application.h"
#include "engine/services/Files.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/SeedCipher.h"
#include "support/Play.h"

namespace fs = std::filesystem;

namespace {

// The unnamed stream closes at the end of its statement, so the file is complete when this returns
// and can be read at once.
void write(const std::string& path, const std::string& bytes) {
  fs::create_directories(fs::path(path).parent_path());
  std::ofstream(path, std::ios::binary) << bytes;
}

TEST(Settings, FirstRunWritesTheDefaultsOnce) {
  Play play;
  SettingsStore& store = SettingsStore::instance();
  // Makes the next ConfigManager take this for a first run. The loops below store the opposite of
  // each expected default, so the checks pass only if the constructor really writes them.
  store.setBool("is_exist", false);
  for (const char* key : {"is_sound", "is_bgm", "is_push_4", "lp_is_push0"}) store.setBool(key, false);
  for (const char* key : {"is_nightmode", "lp_is_nightmode", "is_introplayed", "is_warning_1"}) {
    store.setBool(key, true);
  }
  const ConfigManager first;
  EXPECT_TRUE(first.isSound() && first.isBGM());
  for (int kind = 0; kind < 9; ++kind) EXPECT_TRUE(first.isPush(kind)) << kind;
  EXPECT_TRUE(first.isLocalPushPush(0) && first.isLocalPushPush(1));
  // Kinds run from 0 to 8, so 9 is the first one outside and must read as off.
  EXPECT_FALSE(first.isPush(9) || first.isNightMode() || first.isLocalPushNightMode() ||
               first.isIntroPlayed());
  for (int number = 0; number < 4; ++number) EXPECT_FALSE(first.isWarning(number)) << number;
  EXPECT_EQ(first.getLocalPushNightModeStartHour(), 0);
  EXPECT_EQ(first.getLocalPushNightModeEndHour(), 7);

  // The mark of the first run is now set, so this one and the third must read the store and not
  // write the defaults again.
  ConfigManager second;
  second.setSound(false);
  second.setPush(5, false);
  // Kind 5 has nothing to do with the local notifications; kind 1, switched off next, takes local
  // number 1 with it.
  EXPECT_TRUE(second.isLocalPushPush(0) && second.isLocalPushPush(1));
  second.setPush(1, false);
  EXPECT_FALSE(second.isLocalPushPush(1)) << "growing and cooking also switch the local notification";
  second.setNightMode(true);
  EXPECT_TRUE(second.isLocalPushNightMode());
  const ConfigManager third;
  EXPECT_FALSE(third.isSound() || third.isPush(5)) << "the next start keeps the player's choice";
}

// Each case gives the device's language, the numbers that the server allows and the player's
// stored choice, where 0 means none. Device 8 gets 1 if that is allowed, but 2 if only 2 and 5
// are. A stored 5 wins even when the server lists only 1 and 2. A stored 14 stays 14, while its
// code falls back to "us".
TEST(Language, FollowsTheDeviceAsFarAsTheServerAllows) {
  struct Case {
    int device;
    std::vector<int> allowed;
    int stored, number;
    const char* code;
  };
  const Case cases[] = {{8, {1, 2}, 0, 1, "kr"}, {8, {2, 5}, 0, 2, "us"},  {12, {13}, 0, 13, "ar"},
                        {6, {2}, 0, 2, "us"},    {40, {2}, 0, 2, "us"},    {8, {1, 2}, 5, 5, "jp"},
                        {8, {1}, 14, 14, "us"},  {1, {3, 4}, 0, 4, "cn2"}, {101, {3, 4}, 0, 3, "cn1"}};
  for (const Case& c : cases) {
    Play play;
    setDeviceLanguage(c.device);
    SettingsStore::instance().setInt("LANGUAGE_KEY", c.stored);
    Json::Value allowed(Json::arrayValue);
    // The numbers go in as strings, not as JSON integers.
    for (int number : c.allowed) allowed.append(std::to_string(number));
    // The old instance would keep what it had read, so a new one is made after the device language
    // and the stored choice are in place.
    LanguageUtil::destroyInstance();
    LanguageUtil::Instance().setLanguageData(allowed);
    EXPECT_EQ(LanguageUtil::Instance().getCurrentLanguageType(), c.number);
    EXPECT_STREQ(LanguageUtil::Instance().getCurrentLanguageChar(), c.code);
  }
  // The device language and the instance are shared by the whole program, so later tests must not
  // inherit the last case.
  setDeviceLanguage(0);
  LanguageUtil::destroyInstance();
}

// The cases are places that plain byte order would often put wrongly. An accented É sorts as E, so
// Égypte comes before Émirats. Hungarian treats Cs as a letter of its own after C, so Csehország
// is followed directly by a D. The Japanese 日本 stands among the kana by its reading.
TEST(Places, StandAsTheirLanguageSorts) {
  Play play;
  const struct {
    const char *language, *place, *next;
  } cases[] = {{"en", "Taiwan", "Tajikistan"},     {"fr", "Égypte", "Émirats arabes unis"},
               {"de", "Österreich", "Osttimor"},   {"hu", "Csehország", "Dánia"},
               {"ja", "日本", "ニュージーランド"}, {"ru", "Эфиопия", "Южная Африка"}};
  for (const auto& c : cases) {
    LanguageUtil::Instance().changeCurrentLanguage(findLanguage(c.language));
    const std::vector<int> order = PlacesInOrder();
    const auto place =
        std::find_if(order.begin(), order.end(), [&](int no) { return PlaceString(no) == c.place; });
    ASSERT_LT(place + 1, order.end()) << c.place;
    EXPECT_EQ(PlaceString(*(place + 1)), c.next);
    // The last number is the entry for elsewhere, and it stays at the end in whatever way its name
    // would sort.
    EXPECT_EQ(order.back(), kPlaces - 1) << "elsewhere";
    // Collecting the numbers in a set shows that sorting has lost none: there must be kPlaces
    // different ones.
    EXPECT_EQ(std::set<int>(order.begin(), order.end()).size(), static_cast<size_t>(kPlaces));
  }
  LanguageUtil::Instance().changeCurrentLanguage(kEnglishLanguage);
}

TEST(ContentPaths, ADownloadedCopyWinsAndNobodyLeavesTheTree) {
  Play play;
  DownFileUtils& files = DownFileUtils::Instance();
  std::string root = files.getWritablePath() + "files/fluidImage/";
  write(root + "fonts/a.fnt", "new");
  EXPECT_EQ(files.getFluidFullPath("fonts/a.fnt"), root + "fonts/a.fnt");
  // No copy of b.fnt was written, so the path falls back to the content that came with the game.
  EXPECT_EQ(files.getFluidFullPath("fonts/b.fnt"), "download/files/fluidImage/fonts/b.fnt");
  // The file really exists at the place that ../../ leads to from root. If it did not, the check
  // below would pass even if the path were let through.
  write(files.getWritablePath() + "secret", "x");
  EXPECT_FALSE(Files::instance().exists(files.getFluidFullPath("../../secret")));
  EXPECT_FALSE(Files::instance().exists(files.getFullPath("/etc/passwd")));
  // Files left here would win over the game's own content in later tests.
  fs::remove_all(files.getWritablePath() + "files");
}

// Builds a pack in memory: two shorts, one offset per entry and one more for the end, a byte, the
// names with their lengths, then the data. An entry's length is the distance to the next offset,
// which is why the extra one is needed.
std::string pack(const std::vector<std::pair<std::string, std::string>>& entries) {
  int count = static_cast<int>(entries.size());
  size_t names = 0, data = 0;
  for (const auto& [name, bytes] : entries) {
    names += name.size() + 1;
    data += bytes.size();
  }
  // The fixed part is 2 + 2 + 4 * (count + 1) + 1 = 4 * count + 9 bytes. The three entries of the
  // test below have 22 bytes of names, so their data starts at 12 + 9 + 22 = 43 and the offsets
  // are 43, 47, 49 and 49.
  size_t start = 4 * count + 9 + names;
  CtrBuffer buffer(static_cast<int>(start + data));
  buffer.write_short(0);
  buffer.write_short(static_cast<int16_t>(count));
  size_t offset = start;
  for (const auto& [name, bytes] : entries) {
    buffer.write_int(static_cast<int>(offset));
    offset += bytes.size();
  }
  buffer.write_int(static_cast<int>(offset));
  buffer.write_byte(1);
  for (const auto& [name, bytes] : entries) {
    buffer.write_byte(static_cast<int8_t>(name.size()));
    buffer.write_array(name.data(), static_cast<int>(name.size()));
  }
  for (const auto& [name, bytes] : entries) buffer.write_array(bytes.data(), static_cast<int>(bytes.size()));
  // The size is passed along because the bytes contain zeros, at which a plain C string would end.
  return {reinterpret_cast<const char*>(buffer.get_data()), static_cast<size_t>(buffer.get_size())};
}

TEST(ResourcePacks, GiveTheirEntriesAndSurviveAnyDamage) {
  Play play;
  std::string path = Files::instance().getWritablePath() + "a.rpk";
  std::string good = pack({{"a.sam", "AAAA"}, {"b.sam", "BB"}, {"empty.sam", ""}});
  write(path, good);
  RpkCache& cache = RpkCache::sharedRpkCache();
  cache.addMemFilesWithFile(path);
  ASSERT_TRUE(cache.resourceNodeByName("b.sam"));
  EXPECT_EQ(cache.resourceNodeByName("b.sam")->getBytes(), "BB");
  EXPECT_FALSE(cache.resourceNodeByName("c.sam"));
  RpkCache::purgeSharedRpkCache();

  // The fixed seed gives the same damage in each run, so a failure can be repeated.
  std::mt19937 random(7);
  for (int round = 0; round < 400; ++round) {
    // Cuts the pack to any length from nothing to whole; the next line then overwrites up to three
    // bytes.
    std::string bad = good.substr(0, random() % (good.size() + 1));
    for (int i = 0; i < 3 && !bad.empty(); ++i) bad[random() % bad.size()] = static_cast<char>(random());
    write(path, bad);
    // The result is not checked, since damage may or may not hit this entry. The round passes if
    // neither call crashes, and create must return an object even for an empty file.
    ResourcePack::create(path)->find("a.sam");
  }
}

TEST(Buffers, ReadBothByteOrdersAndNothingPastTheEnd) {
  const uint8_t bytes[] = {1, 2, 3, 4};
  // The third argument asks for the high byte first; without it the same bytes are read low byte
  // first.
  EXPECT_EQ(CtrBuffer(bytes, 4, true).read_int(), 0x01020304);
  CtrBuffer buffer(bytes, 4);
  EXPECT_EQ(buffer.read_int(), 0x04030201);
  // All four bytes are used up, so a read past the end gives 0.
  EXPECT_EQ(buffer.read_long(), 0);
  buffer.reset_offset();
  // Reading nothing gives an empty text and does not move the offset.
  EXPECT_EQ(buffer.read_array(0), "");
  EXPECT_EQ(buffer.get_offset(), 0);
  EXPECT_EQ(buffer.read_array(3), "\1\2\3");
}

// A text whose placeholders do not suit the values comes back unchanged and not half filled: with
// the single value "Rice", "%s %s" stays as it is, and so does "%d", which wants a number. A value
// that the text does not ask for does no harm.
TEST(Texts, AreFilledOnlyWithWhatTheirCallerHas) {
  struct Case {
    const char* text;
    std::string filled;
  };
  const Case cases[] = {
      {"%s is ready!", "Rice is ready!"}, {"100%% %s", "100% Rice"}, {"%d", "%d"},      {"%s %s", "%s %s"},
      {"no value", "no value"},           {"%n%s", "%n%s"},          {"cut %", "cut %"}};
  for (const Case& c : cases) EXPECT_EQ(fillText(c.text, {"Rice"}), c.filled);
  // 2.25 is exact in binary and lies halfway, so it is printed as 2.2, with the even digit.
  EXPECT_EQ(fillText("%d/%02d %.1f", {3, 7, 2.25}), "3/07 2.2");
}

// Each language picks the form by its own rule. In Russian, 21 takes the first form, 104 the
// second and 112 the third, because numbers ending in 11 to 14 are an exception. If the text has
// only two forms, 21 takes the plural even there. Arabic uses all six: 110 goes by its last two
// digits, 10, and takes the fourth form.
TEST(Texts, TakeTheFormThatGoesWithTheirNumber) {
  Play play;
  const std::string friends = "%s: %d [friend|friends]", russian = "%s: %d [друг|друга|друзей]",
                    arabic = "%s: %d [a|b|c|d|e|f]";
  const struct {
    int language;
    std::string text;
    long long number;
    const char* form;
  } cases[] = {{2, friends, 1, "friend"},    {2, friends, 0, "friends"},   {6, friends, 0, "friend"},
               {10, russian, 21, "друг"},    {10, russian, 112, "друзей"}, {10, russian, 104, "друга"},
               {10, friends, 21, "friends"}, {13, arabic, 0, "a"},         {13, arabic, 2, "c"},
               {13, arabic, 110, "d"},       {13, arabic, 11, "e"},        {13, arabic, 100, "f"}};
  for (const auto& c : cases) {
    LanguageUtil::Instance().changeCurrentLanguage(c.language);
    // The first value looks like a choice of forms itself. It must come out untouched, so only
    // brackets of the text count, not those of the values.
    EXPECT_EQ(fillText(c.text, {"[1|2]", c.number}), "[1|2]: " + std::to_string(c.number) + " " + c.form);
  }
  LanguageUtil::Instance().changeCurrentLanguage(2);
  // Both choices go with 1,000 and not with the later 1, although the first stands before its
  // number and the number is a text with a comma.
  EXPECT_EQ(fillText("Here [is|are] %s [coupon|coupons] for %d", {"1,000", 1}),
            "Here are 1,000 coupons for 1");
  // A value that is no number takes the plural, and brackets without a bar are ordinary text.
  EXPECT_EQ(fillText("%s [year|years] old [?]", {"??"}), "?? years old [?]");
  // Direction marks keep the number to the right of a Hebrew name.
  EXPECT_EQ(fillText("%s: %d", {"\u05d3\u05df", 5}), "\u2068\u05d3\u05df\u2069: 5");
}

TEST(Numbers, RoundAndPrintAsTheScreensExpect) {
  EXPECT_EQ(MyUtil::commify(0), "0");
  EXPECT_EQ(MyUtil::commify(1000), "1,000");
  EXPECT_EQ(MyUtil::commify(-1234567), "-1,234,567");
  EXPECT_EQ(MyUtil::commify(-999), "-999");
  // Shows the two largest units, the second with two digits, and drops the rest: 90061 seconds are
  // one day, one hour and 61 seconds, printed as one day and 01 hours. The no-break space keeps
  // both parts on one line.
  const std::pair<int64_t, const char*> times[] = {{0, "0s"},
                                                   {59, "59s"},
                                                   {60, "1m\u00A000s"},
                                                   {3599, "59m\u00A059s"},
                                                   {3600, "1h\u00A000m"},
                                                   {86399, "23h\u00A059m"},
                                                   {86400, "1d\u00A000h"},
                                                   {90061, "1d\u00A001h"}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(MyUtil::secToTimeTTF(seconds), text);
  LanguageUtil::Instance().changeCurrentLanguage(findLanguage("fr"));
  EXPECT_EQ(MyUtil::secToTimeTTF(90061), "1j\u00A001h");
  // The form for picture fonts keeps its Latin letters and the ^ between the units, even though
  // the language is French here.
  EXPECT_EQ(MyUtil::secToTimeBMFont(90061), "1d^01h");
  EXPECT_EQ(MyUtil::commify(-1234567), "-1\u00A0234\u00A0567");
  LanguageUtil::Instance().changeCurrentLanguage(findLanguage("ja"));
  EXPECT_EQ(MyUtil::secToTimeTTF(14399), "3時間59分");
  LanguageUtil::Instance().changeCurrentLanguage(kEnglishLanguage);
  EXPECT_EQ(MyUtil::secToTimeBMFont(3660), "1h^01m");
  // These checks fix how halves and negative numbers behave: 2.5 goes down to 2, and -2.7 gives
  // -2. Callers may depend on it, so an exchange for std::round would show here.
  EXPECT_EQ(MyUtil::Round(2.5f), 2);
  EXPECT_EQ(MyUtil::Round(2.51f), 3);
  EXPECT_EQ(MyUtil::Round(-2.7f), -2);
  EXPECT_EQ(MyUtil::RoundUp(2.01f), 3);
  EXPECT_EQ(MyUtil::RoundUp(-2.5f), -2);
  // The length is 100 * 50 / 200 = 25. A value above the maximum stops at the full length, and a
  // maximum of 0 gives 0 and no division by zero.
  EXPECT_EQ(MyUtil::calcGaugeLen(100, 50, 200), 25);
  EXPECT_EQ(MyUtil::calcGaugeLen(100, 300, 200), 100);
  EXPECT_EQ(MyUtil::calcGaugeLen(100, 5, 0), 0);
  std::string text = "aa";
  // The replacement contains the searched text. The search has to go on behind what it has
  // inserted, or it would never end.
  MyUtil::replaceString(text, "a", "aa");
  EXPECT_EQ(text, "aaaa");
}

TEST(RequestKeys, AreNeverZeroAndNeverTheSameTwice) {
  // A key is the last eight digits of the time in milliseconds.
  Clock::steer(1700000000000 - 2);
  uint32_t last = 0;
  for (int i = 0; i < 10; ++i) {
    uint32_t key = MyUtil::gettimekey();
    EXPECT_NE(key, 0u);
    EXPECT_NE(key, last);
    last = key;
  }
  // The clock is shared by the whole program and must run normally again for the tests that
  // follow.
  Clock::release();
}

TEST(Base64, IsPlainAndReadsItself) {
  std::string text, bytes;
  // The functions return the length of the result, or -1 for empty input and for characters
  // outside the alphabet, as the last two checks show.
  EXPECT_EQ(Base64P::base64_encode("Man", 3, text), 4);
  EXPECT_EQ(text, "TWFu");
  Base64P::base64_encode("Ma", 2, text);
  EXPECT_EQ(text, "TWE=");
  EXPECT_EQ(Base64P::base64_decode("TWE=", bytes), 2);
  EXPECT_EQ(bytes, "Ma");
  EXPECT_EQ(Base64P::base64_encode("", 0, text), -1);
  EXPECT_EQ(Base64P::base64_decode("T*", bytes), -1);
}

// The game stores sign-in tokens encrypted. Newer versions must be able to read them, so the cipher's results
// may not change.
TEST(TokenCipher, KeepsItsForm) {
  // Builds the text value by value, because expected results may contain zero bytes.
  auto bytes = [](std::initializer_list<int> values) {
    std::string text;
    for (int value : values) text += static_cast<char>(value);
    return text;
  };
  std::string count, zero(16, '\0');
  for (int i = 0; i < 16; ++i) count += static_cast<char>(i);
  // SeedEncrypt works in place on 16 bytes, so it gets a copy and count stays usable as the key
  // further down.
  std::string block = count;
  SeedEncrypt(reinterpret_cast<uint8_t*>(block.data()), zero);
  EXPECT_EQ(block, bytes({0x1B, 0x58, 0x93, 0x2D, 0x88, 0x0E, 0x34, 0x7A, 0xFB, 0xD5, 0x7A, 0x11, 0x09, 0xA8,
                          0x74, 0x00}));
  block = zero;
  SeedEncrypt(reinterpret_cast<uint8_t*>(block.data()), count);
  EXPECT_EQ(block, bytes({0x0B, 0x08, 0x43, 0x9D, 0x6B, 0x48, 0xF5, 0xCD, 0xD5, 0x14, 0x48, 0x76, 0xA3, 0xC9,
                          0xDC, 0x49}));
  SeedDecrypt(reinterpret_cast<uint8_t*>(block.data()), count);
  EXPECT_EQ(block, zero);

  // The lengths lie around the cipher's block of 16 bytes: shorter, one less, exact and longer, up
  // to many blocks.
  for (size_t length : {1, 15, 16, 20, 500, 3000}) {
    std::string token(length, 'x');
    // A zero byte in the middle shows that the whole length is kept and the token is not treated
    // as a C string.
    token[length / 2] = '\0';
    EXPECT_EQ(Decrypt(Encrypt(token)), token);
    // Shorter tokens have no full first block to compare.
    if (length >= 16) {
      EXPECT_NE(EncryptString(token).substr(0, 16), token.substr(0, 16));
    }
  }
  EXPECT_EQ(Encrypt(""), "");
  EXPECT_EQ(Decrypt("***"), "");
}

TEST(Notices, ComeBackOnANewDayFromFourInTheMorning) {
  // The day changes at four in the morning local time, so the time zone has to be fixed for the
  // seconds below to mean the same everywhere.
  setenv("TZ", "UTC", 1);
  tzset();
  Play play;
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.SetNotifications(std::vector<GCNotificationInfo>(2));
  auto at = [](int64_t seconds) { Clock::steer(seconds * 1000); };
  // The game stores the day on which the notices last came back as one text: year, month (counted from 0) and
  // day. Without leading zeros, these two days would have the same text.
  const int64_t eleventhOfFebruary = 1486771200, firstOfDecember = 1512086400;
  at(eleventhOfFebruary + 5 * 3600);
  EXPECT_TRUE(info.ShowToday());
  // With both notices switched off there is nothing left to show, until a new day brings them
  // back.
  info.SetNotificationState(0, false);
  info.SetNotificationState(1, false);
  EXPECT_FALSE(info.ShowToday());
  // At 3:59 it still counts as the day before, so nothing comes back yet; one minute later it
  // does.
  at(firstOfDecember + 4 * 3600 - 60);
  EXPECT_FALSE(info.ShowToday());
  at(firstOfDecember + 4 * 3600);
  EXPECT_TRUE(info.ShowToday());
  // Skipping hides even notices that have just come back. It is undone below because the object is
  // shared with other tests.
  info.SkipNotice(true);
  EXPECT_FALSE(info.ShowToday());
  info.SkipNotice(false);
  info.ClearNotifications();
}

TEST(GameCenterTexts, AreCutAndCheckedByCharacters) {
  Play play;
  // The limit counts characters, not bytes: these two Korean characters take six bytes.
  EXPECT_EQ(cc_utf8_substr("김치찌개", 2), "김치");
  EXPECT_EQ(cc_utf8_substr("\xEA\xB9", 5), "\xEA\xB9") << "a cut character ends at the text's end";
  EXPECT_EQ(cc_utf8_ellipsis("abcde", 5), "abcde");
  EXPECT_EQ(cc_utf8_ellipsis("abcde", 4).substr(0, 3), "abc");
  EXPECT_FALSE(cc_contain_pua("김치", 6));
  // The second argument is the length in bytes: 6 for two Korean characters of three bytes each, 5
  // for one letter and an emoji of four bytes.
  EXPECT_TRUE(cc_contain_pua("a😀", 5));
  // The result of decoding &amp; is decoded again, so &amp;lt; becomes < in the end. The number
  // form is also accepted with a space after the &.
  EXPECT_EQ(htmlEntitiesDecode("&amp;lt; & #39; &#39;"), "< ' '");
}

}  // namespace
