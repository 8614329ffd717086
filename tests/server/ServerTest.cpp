#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

#include "Client.h"
#include "server/Request.h"
#include "server/Tables.h"

void ServerTest::writeContent() {
  std::filesystem::create_directories(options.contentDirectory / "packages");
  std::filesystem::copy(CONTENT_SOURCE "/server", options.contentDirectory,
                        std::filesystem::copy_options::recursive);
  std::ofstream(options.contentDirectory / "packages.json")
      << R"({"1": {"file": "fluidImage.zip", "version": 7, "size": 11}})";
  std::ofstream(options.contentDirectory / "packages" / "fluidImage.zip") << "zip archive";
  for (const char* name : {"datadb", "languagedb", "rulesdb", "pictures", "messages.tsv"}) {
    std::filesystem::copy(
        std::filesystem::path(CONTENT) / name, options.contentDirectory / name,
        std::filesystem::copy_options::overwrite_existing | std::filesystem::copy_options::recursive);
  }
}

namespace {

using Fault = LocalServer::Fault;

const char kVersionCheck[] = "{'market_id':1,'app_version':'1.0.9','language_type':2}";

TEST_F(ServerTest, NewPlayerComesToTheGameAndBack) {
  Json::Value version = ask("update_appversion.php", json(kVersionCheck));
  EXPECT_EQ("1", version["result"].asString());
  EXPECT_EQ(13u, version["use_language"].size());
  EXPECT_TRUE(version["use_language"][0].isInt());

  Json::Value player = newPlayer("Mina");
  EXPECT_EQ(server.address(), player["game_server"].asString());
  EXPECT_TRUE(player["google_id"].isBool());

  Json::Value saved = json("{'app_version':'1.0.9','market_id':1,'server_num':'1'}");
  saved["account_id"] = player["account_id"];
  Json::Value data = ask("update_data.php", saved);
  EXPECT_EQ("7", data["data_list"]["1"]["data_version"].asString());
  EXPECT_EQ(2, data["server_count"].asInt());
  EXPECT_EQ("zip archive", fetch(data["data_list"]["1"]["src_file_info"].asString()).body);

  server.stop();
  ASSERT_TRUE(server.start(options));
  EXPECT_EQ("1", ask("user_connect_check.php", saved)["last_playserver"].asString());
}

TEST_F(ServerTest, TellsWhyItCannotStart) {
  Json::Value player = newPlayer("Mina");
  server.stop();
  const std::filesystem::path file = options.dataDirectory / "server.db";
  const auto setVersion = [&](const char* version) {
    sqlite3* db = nullptr;
    ASSERT_EQ(SQLITE_OK, sqlite3_open(file.c_str(), &db));
    EXPECT_EQ(SQLITE_OK, sqlite3_exec(db, (std::string("PRAGMA user_version = ") + version).c_str(), nullptr,
                                      nullptr, nullptr));
    sqlite3_close(db);
  };
  for (const char* other : {"3", "1000"}) {
    setVersion(other);
    EXPECT_FALSE(server.start(options));
    EXPECT_NE(std::string::npos, server.getTrouble().find(file.string() + ": another version"))
        << server.getTrouble();
  }
  setVersion(std::to_string(kTablesVersion).c_str());
  ASSERT_TRUE(server.start(options)) << server.getTrouble();
  player["from"] = 1;
  EXPECT_EQ(Ok, resultOf("login.php", player));

  LocalServer another;
  LocalServer::Options nowhere = options;
  nowhere.dataDirectory = file / "below";
  EXPECT_FALSE(another.start(nowhere));
  EXPECT_NE(std::string::npos, another.getTrouble().find(nowhere.dataDirectory.string()))
      << another.getTrouble();

  LocalServer::Options empty = options;
  empty.dataDirectory /= "another";
  empty.contentDirectory /= "packages";  // holds no databases
  EXPECT_FALSE(another.start(empty)) << "friends would sign up and find no farm";
  EXPECT_NE(std::string::npos, another.getTrouble().find(empty.contentDirectory.string()))
      << another.getTrouble();
}

// Players move to another computer by copying the game's folder, perhaps over that of an older game.
TEST_F(ServerTest, ACopiedFolderHasEverything) {
  const std::filesystem::path elsewhere = options.dataDirectory / "elsewhere";
  std::filesystem::create_directory(elsewhere);
  auto copy = [&] {
    for (const auto& entry : std::filesystem::directory_iterator(options.dataDirectory)) {
      if (entry.is_regular_file())
        std::filesystem::copy_file(entry, elsewhere / entry.path().filename(),
                                   std::filesystem::copy_options::overwrite_existing);
    }
  };
  newPlayer("Jiho");
  copy();  // while the server runs: these are the files that a killed one leaves
  Json::Value player = newPlayer("Mina");
  server.stop();
  copy();
  options.dataDirectory = elsewhere;
  ASSERT_TRUE(server.start(options)) << server.getTrouble();
  player["from"] = 1;
  EXPECT_EQ("Mina", ask("login.php", player)["nickname"].asString());
}

constexpr char kBackToTheVersionBefore[] = R"(
    ALTER TABLE accounts ADD COLUMN made_from TEXT NOT NULL DEFAULT '';
    ALTER TABLE accounts ADD COLUMN made_time INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN login_time INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts RENAME COLUMN device TO login_from;
    CREATE INDEX accounts_made ON accounts (made_from, made_time);
    CREATE TABLE openings (device TEXT);
    CREATE TABLE proven_ids (confirm_id TEXT);
    CREATE TABLE parted (user_id INTEGER);
    ALTER TABLE players ADD COLUMN friend_count INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE players ADD COLUMN key_before TEXT NOT NULL DEFAULT '';
    ALTER TABLE players ADD COLUMN left_in TEXT NOT NULL DEFAULT '';
    CREATE INDEX players_created ON players (created);
    ALTER TABLE links ADD COLUMN is_claim INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE friends ADD COLUMN is_chosen INTEGER NOT NULL DEFAULT 1;
    CREATE TRIGGER friends_more AFTER INSERT ON friends BEGIN SELECT 1; END;
    CREATE TRIGGER friends_less AFTER DELETE ON friends BEGIN SELECT 1; END;
    ALTER TABLE things ADD COLUMN crew_missed INTEGER NOT NULL DEFAULT 0;
    CREATE INDEX answers_player ON answers (user_id, time);
    CREATE INDEX messages_sent ON messages (from_id, time);
    UPDATE players SET looks = nickname;
    ALTER TABLE stock DROP COLUMN message;
    PRAGMA user_version = 24)";

TEST_F(ServerTest, GoesOnWithWhatTheVersionBeforeHasKept) {
  Json::Value player = newPlayer("Mina");
  const Json::Value known = ask("newprofile_data.php", player);
  server.stop();
  sqlite3* db = nullptr;
  ASSERT_EQ(SQLITE_OK, sqlite3_open((options.dataDirectory / "server.db").c_str(), &db));
  EXPECT_EQ(SQLITE_OK, sqlite3_exec(db, kBackToTheVersionBefore, nullptr, nullptr, nullptr));
  sqlite3_close(db);
  for (const char* another : {"Jiho", "Sora"}) {
    ASSERT_TRUE(server.start(options)) << server.getTrouble();
    player["from"] = 1;
    EXPECT_EQ("Mina", ask("login.php", player)["nickname"].asString());
    const Json::Value mina = ask("newprofile_data.php", player);
    for (const char* count : {"friend", "today_visitor", "total_visitor"}) {
      EXPECT_NE("0", known[count].asString()) << count;
      EXPECT_EQ(known[count], mina[count]) << count;
    }
    Json::Value linked = profile(another);
    linked["confirm_type"] = 1;
    linked["confirm_id"] = another;
    EXPECT_EQ(Ok, resultOf("user_sign_up.php", linked));
    EXPECT_EQ(2, resultOf("user_sign_up.php", profile("Mína"))) << "looks like her";
    server.stop();
  }
}

TEST_F(ServerTest, NobodyGetsANameThatLooksLikeAnothers) {
  newPlayer("Anna");
  for (const char* name : {"ANNA", "Ánna", "\u0410nna", " Anna", "An\u00adna", "An\u200bna", "An\u2028na"})
    EXPECT_NE(Ok, resultOf("user_sign_up.php", profile(name))) << name;
  for (const char* name : {"Hanna", "Анна", "سارة", "안나", "Anna B"})
    EXPECT_EQ(Ok, resultOf("user_sign_up.php", profile(name))) << name;
}

TEST_F(ServerTest, OperatorSteersTheLogin) {
  EXPECT_EQ(404, fetch(server.address() + "noti_kr.txt").status);
  Json::Value player = newPlayer("Mina");
  server.set("maintenance", "1");
  EXPECT_EQ(Result::SystemCheck, resultOf("get_notify.php", player));
  Json::Value closed = ask("update_appversion.php", json(kVersionCheck));
  EXPECT_EQ("3", closed["result"].asString());
  EXPECT_EQ(closed["server_check_text"].asString(), fetch(server.address() + "noti_us.txt").body);
  EXPECT_NE(closed["server_check_text"].asString(), fetch(server.address() + "noti_kr.txt").body);
  server.set("maintenance", "");

  server.set("app_version", "1.0.10");
  Json::Value old = ask("update_appversion.php", json(kVersionCheck));
  EXPECT_EQ("2", old["result"].asString());
  EXPECT_EQ("1.0.10", old["app_version"].asString());
  EXPECT_EQ(200, fetch(old["market_gamelink"].asString()).status);

  player["market_id"] = 1;
  player["server_num"] = "1";
  player["app_version"] = "1.0.10";
  EXPECT_EQ("0", ask("get_notify_info.php", player)["notify_type"].asString());
  server.set("notice", R"({"notify_type": 1, "comment": "Hello"})");
  EXPECT_EQ("Hello", ask("get_notify_info.php", player)["comment"].asString());
  server.set("data_version", "12");
  EXPECT_EQ("12", ask("update_data.php", player)["data_list"]["1"]["data_version"].asString());

  EXPECT_EQ(6u, ask("get_clause_term.php", json("{'language_type':1}"))["use_array"].size());
}

// Their games would show the old prices.
TEST_F(ServerTest, PlayersSignInAgainAfterNewContent) {
  const Json::Value player = newPlayer("Mina");
  server.stop();
  ASSERT_TRUE(server.start(options));
  EXPECT_EQ(Ok, resultOf("get_notify.php", player));
  server.stop();
  std::ofstream(options.contentDirectory / "packages.json") << R"({"1": {"version": 8}})";
  ASSERT_TRUE(server.start(options));
  EXPECT_EQ(Result::DataUpdate, resultOf("get_notify.php", player));
}

TEST_F(ServerTest, SignUpChecksTheNickname) {
  newPlayer("Mina");
  const struct {
    const char* nickname;
    int result;
  } cases[] = {{"M", 4},         {"한", 4},        {"MinaMinaMina", 5}, {"Mi\nna", 6},
               {"Mina", 2},      {"The Admin", 3}, {"АДМИН", 3},        {"한국사람열글자입니다", 1},
               {"Mi  na", 6},    {"Міnа", 6},      {"\uff2dina", 2},    {"MINA", 2},
               {"Mína", 2},      {"أحمد", 1},      {"José María", 1},   {"Győző", 1},
               {"Алёна", 1},     {"น้ำฝน", 1},      {"マックス・M", 1},  {"姫ー☆", 1},
               {"ㅎㅎ민지♡", 1}, {"🍓Lia🍓", 1},     {"Olive", 2},        {"Badminton", 1},
               {"Cooperator", 1}};
  for (const auto& each : cases) {
    Json::Value fields = profile(each.nickname);
    fields["device_id"] = "tablet";
    EXPECT_EQ(each.result, resultOf("user_sign_up.php", fields)) << each.nickname;
  }
  EXPECT_EQ(Refused, resultOf("user_sign_up.php", profile(std::string("Oh\0Admin", 8))));
}

TEST_F(ServerTest, ASignUpWhoseAnswerGotLostLeadsToTheSameAccount) {
  Json::Value jiho = ask("user_sign_up.php", profile("Jiho"));
  EXPECT_EQ(jiho["user_id"], ask("user_sign_up.php", profile("Jiho"))["user_id"]);
  Json::Value other = profile("Jiho");
  other["device_id"] = "tablet";
  EXPECT_EQ(2, resultOf("user_sign_up.php", other)) << "another device has no claim to the name";
  Json::Value linked = profile("Jiho");
  linked["confirm_type"] = 1;
  linked["confirm_id"] = "g-1";
  EXPECT_EQ(jiho["user_id"], ask("user_sign_up.php", linked)["user_id"]);
  linked["nickname"] = "Sora";
  EXPECT_EQ(jiho["user_id"], ask("user_sign_up.php", linked)["user_id"])
      << "the player has chosen another name";

  // A new player has 10 coupons, also after a second login.
  jiho["from"] = 1;
  for (int i = 0; i < 2; ++i) EXPECT_EQ("10", ask("login.php", jiho)["coupon"].asString());
  EXPECT_EQ(7, resultOf("user_sign_up.php", linked)) << "somebody plays on the account now";
}

TEST_F(ServerTest, OnlyPicturesBecomePhotos) {
  const auto signUp = [this](const std::string& photo) {
    Json::Value fields = profile("Photo");
    std::string text;
    GCBase64P::base64_encode_default(photo, text);
    fields["photo"] = text;
    return ask("user_sign_up.php", fields);
  };
  std::ifstream file(options.contentDirectory / "pictures/neighbour_1.png", std::ios::binary);
  const std::string picture{std::istreambuf_iterator<char>(file), {}};
  std::string large = picture;
  large[18] = 0x20;  // the picture's header now gives a width of more than 8000 pixels
  EXPECT_EQ("0", signUp("no picture")["result"].asString());
  EXPECT_EQ("0", signUp(large)["result"].asString());
  const Json::Value user = signUp(picture);
  EXPECT_TRUE(picture == fetch(ask("newprofile_data.php", user)["user_photo"].asString()).body);
}

TEST_F(ServerTest, PlatformIdOpensTheAccountAndCanBeTakenOver) {
  Json::Value login =
      json("{'confirm_type':1,'confirm_id':'g-1','market_id':1,'app_version':'1.0.0','language_type':2}");
  EXPECT_EQ(2, resultOf("user_login.php", login));
  Json::Value fields = profile("Mina");
  fields["confirm_type"] = 1;
  fields["confirm_id"] = "g-1";
  Json::Value mina = ask("user_sign_up.php", fields);
  EXPECT_TRUE(mina["google_id"].asBool());
  EXPECT_EQ(mina["account_id"], ask("user_login.php", login)["account_id"]);

  // The same id on another platform belongs to another player.
  const Json::Value kakao = json("{'kakao_id':'g-1'}");
  EXPECT_EQ(2, resultOf("newlogin_confirm.php", kakao));
  fields = profile("Sora");
  fields["confirm_type"] = 2;
  fields["confirm_id"] = "g-1";
  const Json::Value sora = ask("user_sign_up.php", fields);
  EXPECT_EQ(sora["user_id"], ask("newlogin_confirm.php", kakao)["user_id"]);

  Json::Value jiho = login;
  jiho["account_id"] = newPlayer("Jiho")["account_id"];
  EXPECT_EQ("Mina", ask("user_cover_confirm.php", jiho)["nickname"].asString());
  EXPECT_EQ(Ok, resultOf("user_overlap_confirm.php", jiho));
  EXPECT_EQ(jiho["account_id"], ask("user_login.php", login)["account_id"]);

  EXPECT_EQ(Ok, resultOf("user_sign_out.php", jiho));
  EXPECT_EQ(3, resultOf("user_connect_check.php", jiho));
  EXPECT_EQ(2, resultOf("user_login.php", login));
}

TEST_F(ServerTest, SpeaksTheLanguageOfTheLatestSignIn) {
  Json::Value sign = profile("Mina");
  sign["confirm_type"] = 1;
  sign["confirm_id"] = "g-1";
  ask("user_sign_up.php", sign);
  Json::Value login = json("{'confirm_type':1,'confirm_id':'g-1','market_id':1,'app_version':'1.0.0'}");
  login["language_type"] = 1;
  EXPECT_EQ(Ok, resultOf("user_login.php", login));
  server.set("servers", "1:2");
  EXPECT_NE(std::string::npos, ask("user_login.php", login)["noti_msg"].asString().find("서버"));
}

// Two platforms may give players the same id, so the game puts "publisher:" before one platform's ids.
TEST_F(ServerTest, EachPlatformsPlayerHasAGameOfTheirOwn) {
  Json::Value login = json("{'confirm_type':2,'market_id':1,'app_version':'1.0.0','language_type':2}");
  const auto accountOf = [&](const std::string& id) {
    login["confirm_id"] = id;
    return ask("user_login.php", login)["account_id"].asString();
  };
  const auto signUp = [&](const std::string& nickname, const std::string& id) {
    Json::Value fields = profile(nickname);
    fields["confirm_type"] = 2;
    fields["confirm_id"] = id;
    return ask("user_sign_up.php", fields)["account_id"].asString();
  };
  const std::string kakaos = signUp("Mina", "7"), publishers = signUp("Jiho", "publisher:7");
  EXPECT_NE(kakaos, publishers);
  EXPECT_EQ(kakaos, accountOf("7"));
  EXPECT_EQ(publishers, accountOf("publisher:7"));
}

TEST_F(ServerTest, MovesBetweenServers) {
  Json::Value player = newPlayer("Mina");
  auto moveTo = [&](int server) {
    Json::Value request;
    request["account_id"] = player["account_id"];
    request["server_num"] = std::to_string(server);
    return ask("user_server_move.php", request);
  };
  server.set("servers", "1:0 2:0 3:1 4:2");
  EXPECT_EQ("4", moveTo(3)["result"].asString());
  EXPECT_NE("", moveTo(4)["msg"].asString());
  EXPECT_EQ("3", moveTo(9)["result"].asString());
  EXPECT_EQ("2", moveTo(2)["result"].asString());
  now += 3 * 24 * 60 * 60;  // the player signs up at server 2 three days later

  Json::Value fields = profile("Mina");
  fields["account_id"] = player["account_id"];
  fields["server_num"] = "2";
  Json::Value second = ask("user_new_signup.php", fields);
  EXPECT_EQ("1", second["result"].asString());
  EXPECT_EQ(second["user_id"], ask("user_new_signup.php", fields)["user_id"]);
  EXPECT_EQ(Ok, resultOf("signup.php", second));
  EXPECT_EQ(7, resultOf("user_new_signup.php", fields));  // Mina already plays on server 2
  // No other player may be called Mina, not even on a server where she does not play.
  fields["account_id"] = newPlayer("Theo")["account_id"];
  fields["server_num"] = "3";
  EXPECT_EQ(2, resultOf("user_new_signup.php", fields));
  EXPECT_NE(player["user_id"], second["user_id"]);
  Json::Value back = moveTo(1);
  EXPECT_EQ("1", back["result"].asString());
  EXPECT_EQ(player["user_id"], back["user_id"]);
  Json::Value list = ask("get_server_list.php", player)["server_list"];
  EXPECT_EQ("Mina", list[1]["nickname"].asString());
  EXPECT_EQ("0", list[2]["level"].asString());

  server.set("servers", "1:2 2:0");
  player["app_version"] = "1.0.0";
  EXPECT_EQ(5, resultOf("user_connect_check.php", player));
}

TEST_F(ServerTest, CreditsAPurchaseOnce) {
  Json::Value mina = newPlayer("Mina"), jiho = newPlayer("Jiho");
  const std::string storeKey = readStoreKey(options.dataDirectory);
  int key = 0;
  auto charge = [&](const Json::Value& player, int item, const StoreReceipt& receipt) {
    Json::Value request = json("{'market_id':1,'phone':'','order_id':'o-1','pid':'p'}");
    request["key"] = ++key;
    request["user_id"] = player["user_id"];
    if (player.isMember("user_key")) request["user_key"] = player["user_key"];
    request["item_id"] = item;
    request["data"] = receipt.data;
    request["sig"] = receipt.signature;
    return ask("buy_charge.php", request);
  };
  StoreReceipt good = writeReceipt(storeKey, 201, "o-1", "p");
  EXPECT_EQ("5", charge(mina, 101, good)["result"].asString());
  EXPECT_EQ("5", charge(mina, 201, writeReceipt("other key", 201, "o-1", "p"))["result"].asString());
  EXPECT_EQ("5", charge(mina, 201, writeReceipt(storeKey, 201, "o-2", "p"))["result"].asString());
  EXPECT_EQ("5", charge(mina, 0, writeReceipt(storeKey, 0, "o-1", "p"))["result"].asString());

  Json::Value stranger = mina;
  stranger["user_key"] = jiho["user_key"];
  EXPECT_EQ(LoginNoLongerValid, numberOf(charge(stranger, 201, good)["result"]));

  // The login page reports unfinished purchases before it has a session key.
  mina.removeMember("user_key");
  Json::Value paid = charge(mina, 201, good);
  EXPECT_EQ("1", paid["result"].asString());
  EXPECT_EQ("32", paid["coupon"].asString());
  Json::Value again = charge(mina, 201, good);
  EXPECT_EQ("1", again["result"].asString());
  EXPECT_EQ("0", again["coupon"].asString());
  EXPECT_EQ("5", charge(jiho, 201, good)["result"].asString());
  Json::Value moved = profile("Mina");
  moved["account_id"] = mina["account_id"];
  moved["server_num"] = 2;
  // After the move to server 2 the game reports the same purchase again, and gets nothing for it.
  again = charge(ask("user_new_signup.php", moved), 201, good);
  EXPECT_EQ("1", again["result"].asString());
  EXPECT_EQ("0", again["coupon"].asString());
  mina["from"] = 1;
  EXPECT_EQ("42", ask("login.php", mina)["coupon"].asString());
}

TEST_F(ServerTest, ThePublishersTradesAreCreditedOnce) {
  Json::Value mina = newPlayer("Mina");
  const std::string user = mina["user_id"].asString(), payload = "4-1.0.0-1-" + user + "-200";
  const std::string key = readStoreKey(options.dataDirectory);
  const auto charge = [&](int item, const std::string& trade, const std::string& told) {
    Json::Value request = mina;
    request["item_id"] = item;
    request["market_id"] = 4;
    request["phone"] = request["data"] = "";
    request["pid"] = "p";
    request["order_id"] = trade;
    request["sig"] = told;
    const Json::Value answer = ask("buy_charge.php", request);
    return answer["result"].asString() + " " + answer["coupon"].asString();
  };
  const std::string trade = writeTrade(key, "o-1", "1200", payload);
  EXPECT_EQ("5 ", charge(205, trade, payload)) << "another item";
  EXPECT_EQ("5 ", charge(200, trade, "4-1.0.0-1-" + user + "9-200")) << "another player";
  EXPECT_EQ("5 ", charge(200, writeTrade(key, "o-1", "1", payload), payload)) << "too little";
  EXPECT_EQ("5 ", charge(200, writeTrade("other key", "o-1", "1200", payload), payload));
  // The server refuses a trade with a forged price.
  const std::string dear = "4-1.0.0-1-" + user + "-211";
  std::string moved = writeTrade(key, "o-2", "1200", "x.99000 " + dear);
  moved.insert(moved.rfind('.'), " x.99000");
  EXPECT_EQ("5 ", charge(211, moved, dear));
  EXPECT_EQ("1 10", charge(200, trade, payload));
  EXPECT_EQ("1 0", charge(200, trade, payload));

  // Mina closes her account before her purchase is credited. Then the first player who reports the purchase
  // gets the coupons.
  const std::string late = writeTrade(key, "o-3", "1200", payload);
  const Json::Value before = std::exchange(mina, newPlayer("Jiho"));
  EXPECT_EQ("5 ", charge(200, late, payload));
  EXPECT_EQ(Ok, resultOf("user_sign_out.php", before));
  for (const char* answer : {"1 10", "1 0"}) EXPECT_EQ(answer, charge(200, late, payload));
  EXPECT_EQ("1 0", charge(200, trade, payload)) << "she has had it";
  mina = newPlayer("Sora");
  EXPECT_EQ("5 ", charge(200, late, payload)) << "Jiho has it";
}

Outcome spend(Call& call) {
  call.change("UPDATE players SET gold = gold - :price WHERE user_id = :user_id");
  const Json::Value player = call.row("SELECT gold FROM players WHERE user_id = :user_id");
  if (numberOf(player["gold"]) < call.number("gold_left")) return refuse(2);
  call.give(player);
  return Ok;
}

TEST_F(ServerTest, EveryRequestIsLookedAfter) {
  Json::Value mina = newPlayer("Mina");
  Database db;
  ASSERT_TRUE(db.open(options.dataDirectory / "server.db"));
  const Request request{
      "spend.php", Caller::Player, {number("price", 1, 500), maybe(number("gold_left"))}, spend};
  int key = 4;
  auto ask = [&](const char* name, const Json::Value& value) {
    Json::Value sent = json("{'price':'100'}");
    for (const char* id : {"user_id", "user_key"}) sent[id] = mina[id];
    if (*name) sent[name] = value;
    sent["key"] = key;
    Call call{db, Content(), ""};
    call.in["now"] = Json::Int64(now);
    Json::Value answer = answerRequest(request, sent, call), echo;
    answer.removeMember("key", &echo);
    EXPECT_EQ(std::to_string(key), echo.asString());
    return writeJson(answer);
  };
  // The game repeats a request whose answer got lost. The server takes the price only once.
  for (int i : {1, 2}) {
    EXPECT_EQ("{\"gold\":\"600\",\"result\":\"1\"}\n", ask("", 0)) << i;
  }
  ++key;
  EXPECT_EQ("{\"result\":\"2\"}\n", ask("gold_left", 550));
  // A request with the "key" of a refused one counts as its repetition, and gets the same answer.
  EXPECT_EQ("{\"result\":\"2\"}\n", ask("gold_left", 500));
  ++key;
  EXPECT_EQ("{\"gold\":\"500\",\"result\":\"1\"}\n", ask("gold_left", 500));
  ++key;
  for (const char* wrong : {"", "other"}) EXPECT_EQ("{\"result\":\"99\"}\n", ask("user_key", wrong));
  for (const Json::Value& price :
       {Json::Value(0), Json::Value("501"), Json::Value("1x"), Json::Value(2.5), Json::Value()})
    EXPECT_EQ("{\"result\":\"0\"}\n", ask("price", price)) << writeJson(price);
}

TEST_F(ServerTest, RefusesWhatItDoesNotKnow) {
  std::string good = frame(writeJson(json(kVersionCheck)));
  const struct {
    const char* what;
    std::string body;
    int status;
  } cases[] = {
      {"nothing", "", 400},
      {"other tag", "tag=2" + good.substr(5), 400},
      {"wrong size", "tag=1&size=3" + good.substr(good.find("&data")), 400},
      {"cut off", good.substr(0, good.size() - 3), 400},
      {"more fields", good + "&x=1", 400},
      {"no JSON", frame("hello"), 400},
      {"no object", frame("[1]"), 400},
      {"too deep", frame(std::string(100'000, '[')), 400},
      {"too large", std::string(3'000'000, 'a'), 413},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(each.status, fetch(server.address() + "update_appversion.php", &each.body).status) << each.what;
  }
  EXPECT_EQ(404, fetch(server.address() + "nothing.php", &good).status);
  EXPECT_EQ(404, fetch(server.address() + "packages/..%2Fdatadb").status);
  EXPECT_EQ("archive", fetch(server.address() + "packages/fluidImage.zip", nullptr, "4-").body);

  EXPECT_EQ(Refused, resultOf("signup.php", json("{'user_id':'999'}")));
  EXPECT_EQ(Refused, resultOf("signup.php", json("{'user_id':['1']}")));
  EXPECT_EQ(8, resultOf("user_connect_check.php", json("{'app_version':'1','account_id':'999'}")));
  EXPECT_EQ(Refused, resultOf("get_server_list.php", json("{'account_id':'999'}")));
}

bool isFree(int port) {
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in here{};
  here.sin_family = AF_INET;
  here.sin_port = htons(static_cast<uint16_t>(port));
  here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const bool isBound = bind(socket, reinterpret_cast<sockaddr*>(&here), sizeof here) == 0;
  close(socket);
  return isBound;
}

// At least 30 callers can wait until the server accepts them.
TEST_F(ServerTest, AWholeClassMayCallAtOnce) {
  // The server's listening socket is one of this program's open files. Linux tells how many callers can wait
  // at such a socket in the field `tcpi_sacked`.
  unsigned places = 0;
  for (int file = 0; file < 1000; ++file) {
    tcp_info info{};
    socklen_t size = sizeof info;
    if (getsockopt(file, IPPROTO_TCP, TCP_INFO, &info, &size) == 0 && info.tcpi_state == TCP_LISTEN)
      places = info.tcpi_sacked;
  }
  EXPECT_GE(places, 30u);
}

TEST_F(ServerTest, MisbehavesWhenTold) {
  std::string body = frame(writeJson(json(kVersionCheck)));
  auto post = [&] { return fetch(server.address() + "update_appversion.php", &body); };
  const std::string address = server.address();
  const int port = server.port();
  server.setFault("", Fault::Error);
  server.setFault("update_appversion.php", Fault::CutOff);
  EXPECT_EQ(CURLE_PARTIAL_FILE, post().transfer);
  EXPECT_EQ(500, fetch(server.address() + "packages/fluidImage.zip").status);
  server.setFault("update_appversion.php", Fault::Empty);
  EXPECT_EQ("", post().body);
  server.setFault("update_appversion.php", Fault::NotJson);
  EXPECT_TRUE(unpack(post()).isNull());
  server.setFault("update_appversion.php", Fault::WrongKinds);
  EXPECT_TRUE(unpack(post())["use_language"].isString());
  server.setFault("update_appversion.php", Fault::None);
  EXPECT_EQ(500, post().status);
  EXPECT_FALSE(server.command("fault all sometimes"));
  EXPECT_TRUE(server.command("set app_version 9"));
  EXPECT_TRUE(server.command("stop"));
  EXPECT_EQ(CURLE_COULDNT_CONNECT, fetch(address).transfer);
  EXPECT_FALSE(isFree(port)) << "another program could take it";
  EXPECT_TRUE(server.command("start"));
  EXPECT_EQ(address, server.address());
  EXPECT_TRUE(server.command("fault all late 200"));
  auto start = std::chrono::steady_clock::now();
  EXPECT_EQ("2", unpack(post())["result"].asString());
  EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(200));
}

}  // namespace
