#include "gamecenter/pages/GCBBSLayers.h"

#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/LanguageUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Clock.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCCustomerCenter.h"
#include "gamecenter/pages/GCMessages.h"
#include "gamecenter/pages/GCPlayers.h"
#include "gamecenter/pages/GCTransLanguage.h"
#include "gamecenter/requests/GCCommonHandlers.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/PlatformCalls.h"
#include "ui/NodeHelpers.h"

namespace {

struct Board {
  int no, text;  // text 0: the menu does not list the board
  int title;     // 0: a picture is the title
  const char* languageSetting;
  bool mayWrite;
};
constexpr Board kBoards[] = {
    {0, 202, 18, "free_bbs_language", true},     {1, 203, 19, "friend_bbs_language", true},
    {7, 209, 22, "albahelp_bbs_language", true}, {4, 205, 20, "notice_bbs_language", false},
    {6, 208, 21, "tip_bbs_language", false},     {2, 0, 0, "faq_bbs_language", true},
    {3, 0, 0, "qna_bbs_language", true},         {5, 0, 0, "request_bbs_language", true},
};
constexpr int kNews = 4, kRequests = 5;
constexpr int kHeading = 204, kLanguage = 378, kWrite = 133, kReply = 122, kChoose = 292, kDelete = 224,
              kReplies = 274;
constexpr struct {
  const char* button;
  int text, choice;
} kWhose[] = {{"btn_all_board_write", 110, 198},
              {"btn_mywrite_board_write", 120, 200},
              {"btn_myreply_board_write", 118, 199}};
constexpr int kAllLanguages = 4, kTooSoon = 7, kLeaveForFanPage = 27;
constexpr const char* kLastWritten = "last_bbs_write";
constexpr int kPause = 60;
constexpr float kButtons = 131;  // y of the row of buttons above the list
constexpr Size kList{800, 296};

std::string text(int no) { return DataManager::gameCenterText(no); }
const Board& boardOf(int no) {
  for (const Board& board : kBoards) {
    if (board.no == no) return board;
  }
  return kBoards[0];
}
int ownLanguage() { return LanguageUtil::Instance().getCurrentLanguageType(); }

class WriteRequest : public GCCommonBBSWriteHandler {
 public:
  explicit WriteRequest(const Callback<void()>& written) : written_(written) {}
  void OnOk() override {
    SettingsStore& settings = SettingsStore::instance();
    settings.setInt(kLastWritten, static_cast<int>(Clock::epochSeconds()));
    settings.flush();
    written_();
    removeFromParent();
  }

 private:
  Callback<void()> written_;
};

}  // namespace

// --- The list of boards

GCBBSMenuLayer* GCBBSMenuLayer::Layer() { return gcMake<GCBBSMenuLayer>(); }

bool GCBBSMenuLayer::Init() {
  if (!::Layer::init() || !AddSprite(this, "gc_table_visitors.png", FromCentre(0, -55))) return false;
  AddSprite(this, "gc_reward_subtable.png", FromCentre(0, 137));
  AddText(this, text(kHeading), 17, kGCHeading, FromCentre(-280, 137), 0, 500);
  float y = 67;
  for (const Board& board : kBoards) {
    if (board.text == 0 || (board.no == kNews && isPublisherEdition())) continue;
    Node* face = Sprite::createWithFrame("gc_table_board_list.png");
    if (!face) return false;
    const auto [w, h] = face->getContentSize();
    AddSprite(face, fillText("gc_icon_board_%d.png", {board.no}), {35, h / 2});
    AddText(face, text(board.text), 20, kInk, {70, h / 2}, 0, w - 100, kCaptionFont);
    MenuItem* row =
        MenuItem::create(face, nullptr, nullptr, {this, [this](Node* item) { Open(item->getTag()); }});
    row->setTag(board.no);
    AddMenu(this, {row}, FromCentre(0, y));
    y -= 60;
  }
  return true;
}

void GCBBSMenuLayer::Open(int board) {
  if (board != kRequests) return addChild(GCBBSListLayer::Layer(board), 3);
  AddGlobalPopup(GCPopup::Popup(
      gcText(kLeaveForFanPage), [](Node*) { OpenFanPage(); }, nullptr));
}

// --- A post or a reply

bool GCBBSItemNode::Init(const GCBBSItemInfo& post) {
  constexpr float kWidth = 554, kHead = 40, kFoot = 44, kRight = kWidth / 2 - 14;
  post_ = post;
  const bool isReply = post.item_kind == 1, isOwn = post.user_id == SocialService::Instance().GameID();
  const float left = isReply ? -159 : -199;
  Label* words = PlayersText(post.contents, kRight - left);
  const float height = words->getContentSize().height, middle = (kFoot - kHead) / 2;
  setContentSize({kWidth, kHead + height + kFoot + 4});
  if (isReply) {
    if (Sprite* ground = AddSprite(this, "gc_subtable_board_reply.png", {}))
      FitSprite(ground, kWidth, kHead + height + kFoot);
    if (Sprite* mark = AddSprite(this, "gc_mark_reply.png", {-250, middle + height / 2 + kHead / 2}))
      readPictureFromRight(mark);
    AddSprite(this, "gc_line_board_write.png", {0, 1 - (kHead + height + kFoot) / 2});
  } else if (!AddFrame(this, "gc_subtable_board_write", {0, middle}, height)) {
    return false;
  }
  const float top = middle + height / 2 + kHead - 18, bottom = middle - height / 2 - kFoot / 2 + 4;
  GCPhoto* photo = GCPhoto::Photo(post.user_id, post.user_photo, "gc_nophoto_board.png", 6, false);
  photo->setPosition(left - 40, top - 21);
  addChild(photo);
  AddText(this, post.nickname, 15, kInk, {left, top}, 0, 200, kCaptionFont);
  if (post.msg_date > 0) AddText(this, BeforeTimeString(post.msg_date), 13, kGCGrey, {kRight, top}, 1, 160);
  words->setAnchorPoint(0, 0.5f);
  words->setPosition(left, middle + 8);
  addChild(words);
  if (!isReply) {
    replies_ = AddText(this, "", 13, kGCGrey, {isOwn ? kRight - 42 : kRight, bottom}, 1, 120);
    ShowReplies(post.reply_count);
  }
  AddTranslateButton(this, {left + 52, bottom},
                     {this, [this](Node*) { GCTransLanguage::Show(post_.contents); }});
  if (isOwn)
    AddMenu(this, {SpriteMenuItem("gc_btn_close_visitors", {this, &GCBBSItemNode::askToDelete})},
            {kRight - 17, bottom});
  return true;
}

void GCBBSItemNode::ShowReplies(int count) {
  post_.reply_count = count;
  replies_->setString(fillText(text(kReplies), {count}));
}

void GCBBSItemNode::Activate() {
  if (auto* page = PageOf<GCBBSListLayer>(this)) page->OpenReplies(post_);
}

void GCBBSItemNode::askToDelete() {
  AddGlobalPopup(GCPopup::Popup(text(kDelete), {this, &GCBBSItemNode::requestDelete}, nullptr));
}

void GCBBSItemNode::requestDelete() {
  auto* page = PageOf<GCBBSPage>(this);
  if (!page) return;
  GCSend<GCBaseBBSDeleteHandler>(page,
                                 GCMine({{"idx_message_id", post_.idx_message_id},
                                         {"reply", post_.item_kind},
                                         {"msg_group", page->GetBoard()}}),
                                 {page, [page, row = Ptr<GCBBSItemNode>(this)] { page->Deleted(row); }});
}

// --- The base of the pages with posts and with replies

bool GCBBSPage::build(int board) {
  board_ = board;
  const int title = boardOf(board).title;
  if (!buildWindow(title == 0 ? "" : text(title))) return false;
  if (title == 0) AddSprite(this, fillText("gc_title_board_write_%02d.png", {board}), FromCentre(0, 190));
  return true;
}

void GCBBSPage::write() {
  if (Clock::epochSeconds() - SettingsStore::instance().getInt(kLastWritten) <= kPause)
    return AddGlobalPopup(GCPopup::Popup(gcText(kTooSoon)));
  WriteTo(
      this, kLongestMessage, new WriteRequest({this, &GCBBSPage::reload}),
      GCMine({{"msg_group", board_}, {"idx_message_id", answeredPost()}, {"language_type", ownLanguage()}}));
}

// --- Posts

GCBBSListLayer* GCBBSListLayer::Layer(int board) { return gcMake<GCBBSListLayer>(board); }

bool GCBBSListLayer::Init(int board) {
  if (!build(board)) return false;
  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  AddMenu(this,
          {SpriteMenuItem("btn_langfilter", text(kLanguage), styles.labelType4,
                          {this, &GCBBSListLayer::chooseLanguage}, false, {76, 24}, {50, 18})},
          FromCentre(-217, kButtons));
  if (boardOf(board).mayWrite) {
    for (const auto& whose : kWhose) {
      MenuItem* button = SpriteMenuItem(whose.button, text(whose.text), styles.labelType3,
                                        {this, &GCBBSListLayer::choosePosts}, false, {104, 24}, {62, 18});
      choices_.emplace_back(button);
      AddMenu(this, {button}, FromCentre(-80, kButtons));
    }
    AddMenu(
        this,
        {SpriteMenuItem("btn_write_board", text(kWrite), styles.labelType4, {this, &GCBBSListLayer::write})},
        FromCentre(231, kButtons));
  }
  AddList(this, list_, FromCentre(-400, kWindowFoot), {800, 305});
  if (SettingsStore::instance().getInt(boardOf(board).languageSetting, -1) < 0) saveLanguage(ownLanguage());
  return true;
}

void GCBBSListLayer::saveLanguage(int language) {
  SettingsStore::instance().setInt(boardOf(GetBoard()).languageSetting, language);
  SettingsStore::instance().flush();
}

void GCBBSListLayer::onEnter() {
  GCBBSPage::onEnter();
  if (list_->RowCount() == 0) showPosts(whose_);
}

void GCBBSListLayer::showPosts(int whose) {
  whose_ = whose;
  for (size_t i = 0; i < choices_.size(); ++i) choices_[i]->setVisible(static_cast<int>(i) == whose);
  list_->Clear();
  reload();
}

void GCBBSListLayer::ReqMore() { requestPosts(list_->LastIndex(), kPage); }

void GCBBSListLayer::requestPosts(int index, int count) {
  const int language = SettingsStore::instance().getInt(boardOf(GetBoard()).languageSetting);
  GCSend<GCBaseBBSListHandler, const std::vector<GCBBSItemInfo>&>(
      this,
      GCMine({{"index", index},
              {"count", count},
              {"msg_group", GetBoard()},
              {"order_type", whose_},
              {"language_type", language}}),
      {this, [=, this, whose = whose_](const std::vector<GCBBSItemInfo>& posts) {
         if (whose != whose_) return;
         if (index == 0) list_->Clear();
         list_->pageSize = count;
         list_->Add(posts);
       }});
}

void GCBBSListLayer::Deleted(GCBBSItemNode* row) {
  list_->Delete(row);
  if (list_->moreNode) requestPosts(list_->LastIndex(), 1);
}

void GCBBSListLayer::ShowReplies(const GCBBSItemInfo& post) {
  for (const auto& node : list_->Rows()) {
    auto* row = static_cast<GCBBSItemNode*>(node.get());
    if (row->GetIndex() == post.idx_message_id) row->ShowReplies(post.reply_count);
  }
}

void GCBBSListLayer::OpenReplies(const GCBBSItemInfo& post) {
  addChild(GCBBSReplyListLayer::Layer(post, GetBoard()), 3);
}

void GCBBSListLayer::chooseLanguage() {
  std::vector<std::pair<int, std::string>> languages{{0, gcText(kAllLanguages)}};
  for (const LanguageData& language : DataManager::Instance().getLanguageDataMap())
    languages.emplace_back(language.getNo(), language.getText());
  ChooseOne(this, text(kChoose), languages, {this, [this](int language) {
                                               saveLanguage(language);
                                               showPosts(whose_);
                                             }});
}

void GCBBSListLayer::choosePosts() {
  std::vector<std::pair<int, std::string>> choices;
  for (const auto& whose : kWhose) choices.emplace_back(static_cast<int>(choices.size()), text(whose.choice));
  ChooseOne(this, text(kChoose), choices, {this, &GCBBSListLayer::showPosts});
}

// --- Replies

GCBBSReplyListLayer* GCBBSReplyListLayer::Layer(const GCBBSItemInfo& post, int board) {
  return gcMake<GCBBSReplyListLayer>(post, board);
}

bool GCBBSReplyListLayer::Init(const GCBBSItemInfo& post, int board) {
  post_ = post;
  if (!build(board)) return false;
  if (!isAdmin(post.user_id))
    AddMenu(this,
            {SpriteMenuItem("btn_reply_board", text(kReply), LabelTypeManager::Instance()->labelType4,
                            {this, &GCBBSReplyListLayer::write})},
            FromCentre(0, -172));
  AddList(this, list_, FromCentre(-400, -146), kList);
  return true;
}

void GCBBSReplyListLayer::onEnter() {
  GCBBSPage::onEnter();
  if (list_->RowCount() > 0) return;
  list_->Add({post_});
  reload();
}

void GCBBSReplyListLayer::ReqMore() { requestReplies(list_->LastIndex()); }

void GCBBSReplyListLayer::requestReplies(int index) {
  GCSend<GCBaseBBSReplyHandler, const std::vector<GCBBSItemInfo>&>(
      this,
      GCMine({{"idx_message_id", post_.idx_message_id},
              {"index", index},
              {"count", kPage},
              {"msg_group", GetBoard()},
              {"language_type", ownLanguage()}}),
      {this, [=, this](std::vector<GCBBSItemInfo> replies) {
         if (index == 0) {
           list_->Clear();
           if (replies.size() < kPage) post_.reply_count = static_cast<int>(replies.size());
           if (auto* posts = PageOf<GCBBSListLayer>(this)) posts->ShowReplies(post_);
           replies.insert(replies.begin(), post_);
         }
         list_->pageSize = kPage;
         list_->Add(replies);
       }});
}

// When the post itself is deleted, the page of its replies closes.
void GCBBSReplyListLayer::Deleted(GCBBSItemNode* row) {
  if (row->Post().item_kind == 1) {
    list_->Delete(row);
    return reload();
  }
  auto* posts = PageOf<GCBBSListLayer>(this);
  Close(nullptr);
  if (posts) posts->reload();
}
