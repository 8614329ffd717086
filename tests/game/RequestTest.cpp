// Tests which function the game center's requests call for each answer, and what they store.
#include <gtest/gtest.h>
#include <httplib.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

#include "core/GCBase64P.h"
#include "core/GCTextDb.h"
#include "core/LanguageUtil.h"
#include "engine/base/Value.h"
#include "engine/input/Input.h"
#include "engine/scene/Director.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/GCNotifyManager.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/requests/GCLoginRequests.h"
#include "gamecenter/requests/GCPageRequests.h"
#include "gamecenter/widgets/GCErrorPopups.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPopup.h"
#include "server/LocalServer.h"
#include "support/Play.h"

namespace {

std::string told;  // the callbacks that were called, with their arguments, as "ok, fail 4"
void tell(const std::string& what) { told += (told.empty() ? "" : ", ") + what; }
std::string count(size_t rows) { return std::to_string(rows) + " rows"; }
std::string number(int value) { return std::to_string(value); }

template <class Base>
struct Heard : Base {
  void OnError() override { tell("error"); }
  void OnFail() override { tell("fail"); }
};
template <class Base>
struct Done : Heard<Base> {
  void OnOk() override { tell("ok"); }
};
template <class Base>
struct Coded : Done<Base> {
  using Done<Base>::OnFail;
  void OnFail(int code) override { tell("fail " + number(code)); }
};
template <class Base, class Row>
struct Listed : Heard<Base> {
  void OnOk(std::vector<Row>& rows) override { tell(count(rows.size())); }
};
template <class Base>
struct Checked : Done<Base> {
  void OnServerList(const std::string& notice) override { tell("servers '" + notice + "'"); }
  void OnAccountState(int state) override { tell("state " + number(state)); }
  void OnWithdrawal(int reason) override { tell("withdrawn " + number(reason)); }
};
struct AutoLogin : Checked<GCBaseAutoLoginCheckHandler> {
  void OnUnknownAccount() override { tell("unknown account"); }
};
struct Continued : Checked<GCBaseContinueLoginCheckHandler> {
  void onNotConfirm(int code) override { tell("unknown " + number(code)); }
};
struct Certified : Done<GCBaseCertifyUser> {
  void OnOverlap(const std::string& nickname) override { tell("taken by " + nickname); }
};
struct LoggedIn : Heard<GCBaseLoginHandler> {
  void OnLogin(const GCLoginInfo& info) override { tell("login " + info.user_id); }
  void OnNotUser() override { tell("no user"); }
  void OnNotGameUser(const std::string& userId) override { tell("no game for " + userId); }
  void OnWithdrawal(int reason) override { tell("withdrawn " + number(reason)); }
};
struct Terms : Heard<GCBaseTermInfoHandler> {
  void OnData(const std::vector<std::string>& info, const std::vector<std::string>& use) override {
    tell(count(info.size()) + " and " + count(use.size()));
  }
};
struct Board : Heard<GCBaseBoardListHandler> {
  void OnOk(const std::vector<GCBoardComment>& rows, bool rejected) override {
    tell(count(rows.size()) + (rejected ? " rejected" : ""));
    for (const GCBoardComment& row : rows) told += row.flag_reject ? "!" : ".";
  }
};
struct UserData : Heard<GCBaseUserDataHandler> {
  void OnOk(const std::string& nickname, const std::string& photo, int rejected) override {
    tell(nickname + " " + photo + " " + number(rejected));
  }
};
struct IsRead : Heard<GCBaseGetMsgIsReadHandler> {
  void OnOk(bool isRead) override { tell(isRead ? "read" : "unread"); }
};
struct Marks : Heard<GCBaseUpdateNewHandler> {
  void OnOk(bool message, bool board) override { tell(number(message) + number(board)); }
};
struct Profile : Heard<GCBaseProfileHandler> {
  void OnOk(const GCProfileInfo& profile) override {
    tell(profile.nickname + " " + number(profile.friends) + " " + number(profile.today_visitor));
  }
};
struct MiniProfile : Heard<GCBaseMiniProfileHandler> {
  void OnOk(const GCMiniProfile& profile) override {
    tell(profile.nickname + " " + number(profile.buddy_relation));
  }
  using Heard::OnFail;
  void OnFail(int code) override { tell("fail " + number(code)); }
};
struct Friends : Heard<GCBaseFriendListHandler> {
  void OnOk(const std::vector<GCUserInfo>& friends, int left, int limit) override {
    tell(count(friends.size()) + " " + number(left) + "/" + number(limit));
  }
};
struct Relation : Heard<GCBaseUserRelationHandler> {
  void OnOk(const std::map<std::string, std::string>& users, const std::set<std::string>& barred) override {
    tell(number(static_cast<int>(barred.size())) + " barred");
    for (const auto& [platform, user] : users) told += " " + platform + "=" + user;
  }
};
struct InviteCheck : Heard<GCBaseKakaoInviteCheckHandler> {
  void OnOk(int code) override { tell("ok " + number(code)); }
};
struct Ranking : Heard<GCBaseRankingHandler> {
  void OnOk(const std::vector<GCRankingInfo>& rows) override { tell(count(rows.size())); }
  void OnOkWithMyRank(const std::vector<GCRankingInfo>& rows, const GCRankingInfo& own) override {
    tell(count(rows.size()) + ", own " + number(own.rank));
  }
  void OnOkWithNoMyRank(const std::vector<GCRankingInfo>& rows, int afterDay) override {
    tell(count(rows.size()) + ", in " + number(afterDay) + " days");
  }
};
template <class Base>
struct Posts : Heard<Base> {
  void OnOk(const std::vector<GCBBSItemInfo>& rows) override {
    tell("posts");
    for (const GCBBSItemInfo& row : rows) {
      told += (row.notice_flag ? " notice" : row.item_kind ? " reply" : " post") + number(row.reply_count);
    }
  }
};
struct Share : Done<GCBaseFacebookShareHandler> {
  void OnLimit(const std::string& message) override { tell("limit " + message); }
};
template <class Base>
struct Available : Heard<Base> {
  void OnOk(const FriendAddReward& reward) override { tell(number(reward.available) + number(reward.count)); }
};
struct Rewards : Heard<GCBaseRewardViewHandler> {
  void OnOk(const std::vector<GCRewardInfo>& rewards) override {
    tell("rewards");
    for (const GCRewardInfo& reward : rewards) told += " " + number(reward.state) + reward.name;
  }
};

template <class Request>
Ptr<RequestHandlerNode> make() {
  return Ptr<RequestHandlerNode>(new Request);
}
using Make = Ptr<RequestHandlerNode> (*)();

// A request, the server's answer with ' in place of ", and the text that `told` must have afterwards.
struct Answer {
  Make request;
  const char* json;
  const char* told;
};
const Answer kAnswers[] = {
    {make<AutoLogin>, "{'result':'1','last_playserver':'2'}", "ok"},
    {make<AutoLogin>, "{'result':'2','account_state':'7x'}", "state 7"},
    {make<AutoLogin>, "{'result':'3','with_reason':4}", "withdrawn 4"},
    {make<AutoLogin>, "{'result':'5','noti_msg':'Hi'}", "servers 'Hi'"},
    {make<Continued>, "{'result':'3'}", "unknown 3"},
    {make<Continued>, "{'result':'6','noti_msg':'Hi','account_id':'A'}", "servers ''"},
    {make<Continued>, "{'result':'7','noti_msg':'Hi'}", "servers 'Hi'"},
    {make<Continued>, "{'result':'8'}", "unknown 8"},
    {make<Continued>, "{'result':'10'}", "error"},
    {make<Certified>, "{'result':'2'}", "taken by 0"},
    {make<Done<GCBaseUserOverlap>>, "{'result':'2'}", "error"},
    {make<LoggedIn>, "{'result':1,'user_id':5}", "login 5"},
    {make<LoggedIn>, "{'result':'2'}", "no user"},
    {make<LoggedIn>, "{'result':'3','with_reason':'1'}", "withdrawn 1"},
    {make<LoggedIn>, "{'result':'4'}", "no game for 0"},
    {make<Coded<GCBaseSignupHandler>>, "{'result':'4'}", "fail 4"},
    {make<Coded<GCBaseSignupHandler>>, "{'result':'zero'}", "error"},
    {make<Coded<GCBaseNewSignupHandler>>, "{'result':'1'}", "ok"},
    {make<Terms>, "{'result':'1','info_array':['a','b']}", "2 rows and 0 rows"},
    {make<Done<GCBaseWithDrawHandler>>, "{'result':'-1'}", "fail"},
    {make<Done<GCBaseGameSignupHandler>>, "{}", "fail"},
    {make<Done<GCBaseBoardDeleteHandler>>, "{'result':'1'}", "ok"},
    {make<Done<GCBaseBoardBlockHandler>>, "{'result':'2'}", "fail"},
    {make<Done<GCBaseBoardUnblockHandler>>, "{'result':true}", "fail"},
    {make<Done<GCBaseMessageUnblockHandler>>, "{'result':1.0}", "ok"},
    {make<Done<GCBaseMessageBlockHandler>>, "{'result':' +1 '}", "ok"},
    {make<Done<GCBaseMessageDeleteHandler>>, "{'result':'1'}", "ok"},
    {make<Done<GCBaseBBSDeleteHandler>>, "{'result':'1'}", "ok"},
    {make<Done<GCBaseKakaoInviteHandler>>, "{'result':'1'}", "ok"},
    {make<Done<GCBaseProfileUpdateHandler>>, "{'result':'3'}", "fail"},
    {make<Done<GCBaseFriendDeleteHandler>>, "{'result':'3'}", "fail"},
    {make<Done<GCBaseRewardUpdateHandler>>, "{'result':'1'}", "ok"},
    {make<Coded<GCBaseBoardWriteHandler>>, "{'result':'1'}", "ok"},
    {make<Coded<GCBaseBBSWriteHandler>>, "{'result':'2'}", "fail 2"},
    {make<Coded<GCBaseAddFriendHandler>>, "{'result':'3'}", "fail 3"},
    {make<Coded<GCBaseMessageWriteHandler>>, "{'result':'1'}", "fail 1"},
    {make<Coded<GCBaseMessageWriteHandler>>, "{'result':'2'}", "ok"},
    {make<Listed<GCBaseBlockListHandler, GCBoardBlockInfo>>, "{'result':'1','reject_array':[{}]}", "1 rows"},
    {make<Listed<GCBaseMessageListHandler, GCMessageInfo>>, "{'result':'0','msg_list':[{}]}", "0 rows"},
    {make<Listed<GCBaseMsgDialogtHandler, GCMessageListInfo>>, "{'result':'1','msg_list':[{}]}", "1 rows"},
    {make<Listed<GCBaseMessageBlockListHandler, GCMessageBlockInfo>>, "{'result':'1'}", "0 rows"},
    {make<Listed<GCBaseNickNameSearchHandler, GCUserInfo>>, "{'result':'1','search_list':[{}]}", "1 rows"},
    {make<Board>, "{'result':'1','visitor_list':[{'flag_reject':'1'}],'flag_reject':'1'}", "1 rows!"},
    {make<Board>, "{'result':'2','visitor_list':[{'flag_reject':'1'}],'flag_reject':1}", "1 rows rejected."},
    {make<Board>, "{'result':'3','visitor_list':[{}],'flag_reject':'1'}", "0 rows rejected"},
    {make<UserData>, "{'result':'1','nickname':'Ann','flag_reject':'1'}", "Ann 0 1"},
    {make<IsRead>, "{'result':'1','isread_flag':'2'}", "read"},
    {make<Marks>, "{'result':'1','visit_isread':'1'}", "01"},
    {make<Profile>, "{'result':'1','nickname':'Ann','friend':'12'}", "Ann 12 -1"},
    {make<MiniProfile>, "{'result':'1','nickname':'Ann','buddy_relation':'3'}", "Ann 1"},
    {make<MiniProfile>, "{'result':'5'}", "fail 5"},
    {make<Friends>, "{'result':'0','buddy_list':[{}],'msg_count':'7','max_msg_count':'5'}", "0 rows 0/5"},
    {make<Friends>, "{'result':'1','buddy_list':[{}],'msg_count':'1','max_msg_count':'5'}", "1 rows 4/5"},
    {make<Friends>, "{'result':'1','msg_count':'-2147483648','max_msg_count':'2147483647'}",
     "0 rows 2000000000/2000000000"},
    {make<Relation>,
     "{'result':'1','kakao_list':[{'kakao_id':'k','buddy_id':1},{'kakao_id':'k','buddy_id':2}],"
     "'noinvite_list':[{'buddy_id':3}]}",
     "1 barred k=2"},
    {make<InviteCheck>, "{'result':'3'}", "ok 3"},
    {make<InviteCheck>, "{}", "fail"},
    {make<Ranking>, "{'result':'0','rank_list':[{}],'myrank_flag':1,'my_rank':'9'}", "0 rows, own 9"},
    {make<Ranking>, "{'result':'1','rank_list':[{}],'myrank_flag':2,'after_day':3}", "1 rows, in 3 days"},
    {make<Ranking>, "{'result':'1','rank_list':[{}]}", "1 rows"},
    {make<Posts<GCBaseBBSListHandler>>,
     "{'result':'1','notice_flag':'1','board_list':[{'reply_count':5},{'reply_count':6},{}]}",
     "posts notice0 post6 post0"},
    {make<Posts<GCBaseBBSListHandler>>, "{'result':'0','notice_flag':'1','board_list':[{},{}]}",
     "posts notice0"},
    {make<Posts<GCBaseBBSListHandler>>, "{'result':'1','notice_flag':'1'}", "posts"},
    {make<Posts<GCBaseBBSReplyHandler>>, "{'result':'1','board_list':[{'reply_count':5}]}", "posts reply0"},
    {make<Share>, "{'result':'2','error_msg':'Enough'}", "limit Enough"},
    {make<Available<GCShareCount>>, "{'result':'1','available':true,'remaining_count':3}", "13"},
    {make<Available<GCBaseNextFriendAddRewardHandler>>, "{'result':'1','available':0,'reward_remain':3}",
     "03"},
    {make<Rewards>,
     "{'result':'1','reward_list':[{'reward':'1'},{'available':'1','reward_type':'3','reward_id':'-5'},{}]}",
     "rewards 2 1 0"},
};

std::string quoted(std::string json) {
  for (char& c : json) {
    if (c == '\'') c = '"';
  }
  return json;
}
Json::Value parsed(const std::string& json) {
  Json::Value value;
  EXPECT_TRUE(Value::parse(quoted(json), value)) << json;
  return value;
}

TEST(Requests, UnderstandTheirAnswers) {
  Play play;
  for (const Answer& answer : kAnswers) {
    told.clear();
    Ptr<RequestHandlerNode> request = answer.request();
    request->OnSuccess(parsed(answer.json));
    EXPECT_EQ(told, answer.told) << request->GetUrl() << " " << answer.json;
  }
}

TEST(Requests, CallBackOnceWhateverTheAnswerHolds) {
  Play play;
  const char* const kFields[] = {
      "account_id",    "game_server",   "facebook_id", "google_id",    "friend_limit", "noti_msg",
      "info_array",    "use_array",     "flag_reject", "visitor_list", "reject_array", "msg_list",
      "search_list",   "nickname",      "isread_flag", "msg_count",    "sex_set",      "buddy_list",
      "noinvite_list", "kakao_list",    "myrank_flag", "rank_list",    "notice_flag",  "board_list",
      "available",     "reward_remain", "reward_list", "with_reason",  "user_id",      "error_msg"};
  const char* const kKinds[] = {"null",  "true", "-1",
                                "1e300", "'x'",  "{}",
                                "[]",    "[[]]", "[null, 5, 'x', {'level': {}, 'nickname': [1]}]"};
  for (const Answer& answer : kAnswers) {
    for (const char* whole : {"null", "'x'", "[1]", "{'result':{}}", "{'result':[1]}"}) {
      told.clear();
      answer.request()->OnSuccess(parsed(whole));
      EXPECT_TRUE(!told.empty() && told.find(", ") == std::string::npos) << told << " for " << whole;
    }
    for (const char* kind : kKinds) {
      Json::Value damaged;
      for (const char* field : kFields) damaged[field] = parsed(kind);
      for (int code = 0; code < 9; ++code) {
        damaged["result"] = code;
        told.clear();
        answer.request()->OnSuccess(damaged);
        EXPECT_FALSE(told.empty()) << kind << " with " << code;
      }
    }
  }
}

TEST(Requests, KeepTheAccountThatAnAnswerForgets) {
  Play play;
  SettingsStore& settings = SettingsStore::instance();
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  make<Continued>()->OnSuccess(
      parsed("{'result':'1','account_id':'A','user_id':'U','last_playserver':2,'login_server':'http://l/'}"));
  make<Continued>()->OnSuccess(parsed("{'result':'1','user_id':'V'}"));
  EXPECT_EQ(settings.getText("client_account_id") + info.GetClientAccountID(), "AA");
  EXPECT_EQ(settings.getText("client_user_id") + info.GetClientUserID(), "VV");
  make<AutoLogin>()->OnSuccess(parsed("{'result':'1','user_id':'W'}"));
  EXPECT_EQ(settings.getText("client_user_id") + info.GetClientUserID(), "WW");
  EXPECT_EQ(settings.getText("play_server") + info.GetServerNum(), "22");
  EXPECT_EQ(info.GetLoginAddress(), "http://l/");
}

// A text that is sent again after a lost answer has the same key, so that the server accepts it only once.
TEST(Requests, KeepATextUntilItHasArrived) {
  Play play;
  const auto writeTo = [](const char* address, const char* text) {
    Ptr<GCTextRequest> request(new Coded<GCBaseMessageWriteHandler>);
    request->SetData(parsed(address));
    told = request->Unsent();
    request->Write(text);
    return request;
  };
  const char* const ann = "{'user_id':1,'buddy_id':2}";
  const char* const ben = "{'user_id':1,'buddy_id':3}";
  const Ptr<GCTextRequest> lost = writeTo(ann, "Hello"), again = writeTo(ann, "Hello");
  EXPECT_EQ(told, "Hello");
  EXPECT_EQ(lost->GetData()["key"], again->GetData()["key"]);
  writeTo(ben, "Hello");
  EXPECT_EQ(told, "");
  again->OnSuccess(parsed("{'result':'2'}"));
  const Ptr<GCTextRequest> next = writeTo(ann, "Hello");
  EXPECT_EQ(told, "");
  EXPECT_NE(lost->GetData()["key"], next->GetData()["key"]);
  next->OnSuccess(parsed("{'result':'4'}"));
  const Ptr<GCTextRequest> later = writeTo(ann, "Hello");
  EXPECT_EQ(told, "Hello");
  EXPECT_NE(next->GetData()["key"], later->GetData()["key"]) << "an answer stays the same under its key";
}

TEST(GameCenter, ShowsItsTextsInTheLanguagesItHas) {
  Play play;
  const std::pair<int, const char*> cases[] = {{1, "확인"}, {2, "OK"}, {5, "OK"}};
  for (const auto& [language, text] : cases) {
    LanguageUtil::Instance().changeCurrentLanguage(language);
    GCTextDb::reloadData();
    EXPECT_EQ(gcText(11), text);
    EXPECT_EQ(gcText(-1), "");
  }
}

TEST(GameCenter, TheBackKeyClosesTheUpperPopup) {
  Play play;
  told.clear();
  const auto ask = [&](Node* place, const std::string& question) {
    place->addChild(GCPopup::Popup(
        question, [=](Node*) { tell("yes " + question); }, [=](Node*) { tell("no " + question); }));
  };
  ask(play.scene(), "A");
  ask(play.scene(), "B");
  Ptr<Node> page = Node::create();
  play.scene()->addChild(page);
  ask(page, "C");
  page->removeFromParent();
  for (int i = 0; i < 3; ++i) {
    play.back();
    play.wait(0.1f);
  }
  EXPECT_EQ(told, "no B, no A");
}

// The game center's servers expect requests in exactly this form, with a line feed after the JSON text.
TEST(Requests, SpeakAsTheirServersExpect) {
  std::string body;
  httplib::Server peer;
  peer.Post("/x", [&](const httplib::Request& in, httplib::Response&) { body = in.body; });
  const std::string address = "http://127.0.0.1:" + std::to_string(peer.bind_to_any_port("127.0.0.1")) + "/x";
  std::thread serving([&] { peer.listen_after_bind(); });
  Play play;
  bool answered = false;
  HttpClientHelper::Send(address, parsed("{'a':1}"), [&](const HttpResponse&) { answered = true; });
  EXPECT_TRUE(play.until([&] { return answered; }));
  peer.stop();
  serving.join();
  const std::string head = "tag=1&size=12&data=";
  ASSERT_EQ(body.substr(0, head.size()), head);
  std::string text;
  GCBase64P::base64_decode(body.substr(head.size()), text);
  EXPECT_EQ(text, "{\"a\":1}\n");
}

struct Exchange : testing::Test {
  Exchange() {
    LocalServer::Options options;
    options.dataDirectory = directory;
    options.contentDirectory = CONTENT_DIR "../content.server";
    EXPECT_TRUE(server.start(options));
    GCGameCenterInfo::Instance().SetTarvaneAddress(server.address());
    GCGameCenterInfo::Instance().SetLoginAddress(server.address());
    page = Node::create();
    play.scene()->addChild(page);
    told.clear();
  }
  ~Exchange() override {
    server.stop();
    std::filesystem::remove_all(directory);
  }
  RequestHandlerNode* ask(Ptr<RequestHandlerNode> request, const char* data = "{'language_type':2}") {
    request->SetData(parsed(data));
    page->addChild(request);
    return request;
  }

  std::string directory = testing::TempDir() + "exchange." + std::to_string(getpid());
  LocalServer server;
  Play play;
  Ptr<Node> page;
};

TEST_F(Exchange, EndsInOneCallbackHoweverTheServerBehaves) {
  using Fault = LocalServer::Fault;
  const std::pair<Fault, const char*> cases[] = {{Fault::None, "rows and"}, {Fault::CutOff, "error"},
                                                 {Fault::Empty, "error"},   {Fault::NotJson, "error"},
                                                 {Fault::Error, "error"},   {Fault::WrongKinds, ""}};
  for (const auto& [fault, expected] : cases) {
    server.setFault("", fault);
    told.clear();
    GameCenterServer::Instance().Request(ask(make<Terms>()));
    EXPECT_TRUE(play.until([] { return !told.empty(); }));
    EXPECT_NE(told.find(expected), std::string::npos) << told;
  }
}

TEST_F(Exchange, IsOverForAPageThatHasClosed) {
  const auto idle = [&] { return !play.engine().isBusy(); };
  GCLoadingCircle::Show();
  GameCenterServer::Instance().Request(ask(make<Terms>()));
  page->removeFromParent();
  EXPECT_TRUE(play.until([] { return !GCLoadingCircle::IsBusy(); }));
  EXPECT_TRUE(Input::instance().isEnabled());

  play.scene()->addChild(page);
  GCLoadingCircle::Show();
  GameCenterServer::Instance().RequestQuietly(ask(make<Terms>()));
  page->removeFromParent();
  play.until(idle);
  play.wait(0.1f);
  EXPECT_TRUE(GCLoadingCircle::IsBusy());
  EXPECT_EQ(told, "");
  GCLoadingCircle::Hide();
  GCLoadingCircle::Hide();
  GCLoadingCircle::Show();
  EXPECT_TRUE(GCLoadingCircle::IsBusy()) << "a surplus Hide takes nothing from the next Show";
  GCLoadingCircle::Hide();
}

TEST_F(Exchange, APlatformErrorEndsNobodysBusyState) {
  GCLoadingCircle::Show();
  GCKakaoPopup::PopupMessage("No way");
  play.wait(0.2f);
  EXPECT_TRUE(GCLoadingCircle::IsBusy());
  GCLoadingCircle::Hide();
}

TEST_F(Exchange, NoticesReachWhoAskedForThem) {
  GameCenterServer::Instance().Request(
      ask(make<Coded<GCBaseSignupHandler>>(),
          "{'nickname':'Rosa','language_type':2,'user_sex':1,'user_age':1990,'user_area':'0','user_state':'',"
          "'pushid':'','push_type':0,'market_id':1,'app_version':'1.0.0','nation_type':190,'confirm_type':0,"
          "'confirm_id':0,'photo':0}"));
  ASSERT_TRUE(play.until([] { return told == "ok"; })) << told;
  struct Case {
    const char* answer;
    const char* told;
  };
  const Case cases[] = {
      {"{\"notify_type\":0}", "none"},
      {"{\"notify_type\":1,\"comment\":\"Hi\"}", "1Hi"},
      {"{\"notify_type\":2,\"time_notify\":0}", "none"},
      {"{\"notify_type\":2,\"time_notify\":2}", "failed"},
      {"{\"notify_type\":4,\"time_notify\":1}", "3"},
      {"{\"notify_type\":5,\"image_array\":[]}", ""},
      {"{\"notify_type\":6,\"comment\":\"Hi\",\"image_array\":[{},{}]}", "1Hi5Hi5Hi"},
      {"{\"notify_type\":9}", "failed"},
  };
  for (const Case& c : cases) {
    server.set("notice", c.answer);
    std::string heard = "nothing";
    GCNotifyManager::Instance().Init();
    GCNotifyManager::Instance().Check(
        [&](const std::vector<GCNotificationInfo>& notices) {
          heard.clear();
          for (const auto& notice : notices) heard += number(notice.type) + notice.comment;
        },
        [&] { heard = "none"; }, [&] { heard = "failed"; });
    play.until([&] { return heard != "nothing"; });
    EXPECT_EQ(heard, c.told) << c.answer;
    EXPECT_FALSE(GCLoadingCircle::IsBusy());
  }
}

}  // namespace
