#include "gamecenter/pages/GCRankingLayer.h"

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {

enum RowKind { kOthers, kOwn, kNotYet };
enum Scope { kWeek, kFriends, kEver };
struct Category {
  // `value`: the number of the text that shows a player's points, such as "%d gold"; 0: the points are XP.
  int text, code, value;
};
constexpr int kGold = 271, kTimes = 220;
constexpr Category kCategories[] = {
    {160, 0, 0}, {162, 1, kGold}, {164, 2, kGold}, {166, 3, kTimes}, {168, 5, kTimes}};
constexpr struct {
  const char* frame;
  int text, flag;
} kScopes[] = {{"btn_weekly_career", 132, 1}, {"btn_friend_career", 112, 2}, {"btn_hof", 114, 0}};
constexpr int kHeading = 329, kMe = 169, kRank = 272, kXpThisWeek = 273, kXp = 275;
constexpr int kUnranked = 75, kRankedSoon = 71;
constexpr int kPage = 20;
std::string text(int no) { return DataManager::gameCenterText(no); }

std::string pointsOf(const GCRankingInfo& row) {
  if (row.value_type > 0) return fillText(text(row.value_type), {row.point});
  const bool isWeek = GCGameCenterInfo::Instance().CurrRankCat() == kWeek;
  return fillText(text(isWeek ? kXpThisWeek : kXp), {row.point});
}

class RankingRequest : public GCBaseRankingHandler {
 public:
  using Rows = std::vector<GCRankingInfo>;
  explicit RankingRequest(const Callback<void(const Rows&, const Rows&)>& done) : done_(done) {}
  void OnOk(const Rows& rows) override { finish(rows, {}); }
  void OnOkWithMyRank(const Rows& rows, const GCRankingInfo& own) override { finish(rows, {own}); }
  void OnOkWithNoMyRank(const Rows& rows, int afterDay) override {
    GCRankingInfo own;
    own.rank = afterDay;
    own.row_kind = kNotYet;
    finish(rows, {own});
  }

 private:
  void finish(const Rows& rows, const Rows& own) {
    done_(rows, own);
    removeFromParent();
  }
  Callback<void(const Rows&, const Rows&)> done_;
};

}  // namespace

bool GCRankingNode::Init(const GCRankingInfo& row) {
  const bool isOwn = row.row_kind != kOthers;
  Sprite* ground = AddSprite(this, isOwn ? "gc_list_table_my.png" : "gc_list_table.png", {});
  if (!ground) return false;
  readPictureFromRight(ground);
  const auto [w, h] = ground->getContentSize();
  setContentSize({w, h + 5});
  if (isOwn) AddText(this, text(kMe), 13, kInk, {-174, 13}, 0.5f, 46);
  if (row.row_kind == kNotYet) {
    AddText(this, fillText(gcText(kRankedSoon), {row.rank}), 15, kInk, {0, 0}, 0.5f, w - 150);
    return true;
  }
  AddText(this, row.rank > 0 ? fillText(text(kRank), {row.rank}) : gcText(kUnranked), 16, kInk,
          {-174, isOwn ? -13.0f : 0}, 0.5f, 84, kCaptionFont);
  GCPhoto* photo = GCPhoto::Photo(row.user_id, row.user_photo, 60, 6, true, false);
  photo->setPosition(-94, 0);
  if (GCGameCenterInfo::Instance().CurrRankCat() != kWeek) photo->Disable();
  addChild(photo);
  AddText(this, fillText(gcText(kGCLevel), {row.level}), 14, kGCGrey, {-56, -13}, 0, 150);
  const Label* points = AddText(this, pointsOf(row), 14, kInk, {w / 2 - 14, 0}, 1, 150);
  AddText(this, row.nickname, 16, kInk, {-56, 13}, 0, w / 2 + 34 - points->getContentSize().width,
          kCaptionFont);
  return true;
}

GCRankingLayer* GCRankingLayer::Layer() { return gcMake<GCRankingLayer>(); }

bool GCRankingLayer::Init() {
  if (!Layer::init() || !AddSprite(this, "gc_table_addfriend.png", FromCentre(65, -55))) return false;
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  AddSprite(this, "gc_reward_subtable.png", FromCentre(0, 137));
  AddText(this, text(kHeading), 17, kGCHeading, FromCentre(-280, 137), 0, 290);
  const LabelTypeManager& styles = *LabelTypeManager::Instance();
  for (int i = 0; i < static_cast<int>(std::size(kCategories)); ++i) {
    const std::string frame = fillText("gc_left_tabmenu_career_%02d", {i});
    ToggleItem* toggle = ToggleItemOf(
        (frame + "_pressed.png").c_str(), (frame + ".png").c_str(), text(kCategories[i].text),
        styles.labelType1,
        {this, [this](Node* item) { show(item->getTag(), GCGameCenterInfo::Instance().CurrRankCat()); }},
        false, {78, 30}, {83, 25});
    toggle->setTag(i);
    categories_.emplace_back(toggle);
    AddMenu(this, {toggle}, FromCentre(-234, 76 - 50 * static_cast<float>(i)));
  }
  MyView::levelCaptions({categories_.begin(), categories_.end()});
  for (int i = 0; i < static_cast<int>(std::size(kScopes)); ++i) {
    const std::string frame = kScopes[i].frame;
    ToggleItem* toggle = ToggleItemOf(
        (frame + "_pressed.png").c_str(), (frame + ".png").c_str(), text(kScopes[i].text), styles.labelType3,
        {this, [this](Node* item) { show(category_, item->getTag()); }}, false, {70, 30});
    toggle->setTag(i);
    scopes_.emplace_back(toggle);
    AddMenu(this, {toggle}, FromCentre(74 + 86 * static_cast<float>(i), 137));
  }
  if (info.GetGameCenterStatus()) {
    const bool isGoogle = SocialService::Instance().isGoogleGameCenter();
    AddMenu(this,
            {SpriteMenuItem(isGoogle ? "btn_googlerank" : "btn_gamecenterrank",
                            [](Node*) { SocialService::Instance().showLeaderBoard(); })},
            FromCentre(-238, -200));
  }
  AddList(this, list_, FromCentre(-161, -209), {452, 310});
  return true;
}

void GCRankingLayer::Active() {
  GCTabLayer::Active();
  show(category_, GCGameCenterInfo::Instance().CurrRankCat());
}

void GCRankingLayer::show(int category, int scope) {
  category_ = category;
  GCGameCenterInfo::Instance().CurrRankCat(scope);
  for (const auto& toggle : categories_) toggle->setSelectedIndex(toggle->getTag() == category);
  for (const auto& toggle : scopes_) toggle->setSelectedIndex(toggle->getTag() == scope);
  list_->Clear();
  ranked_ = 0;
  ReqMore();
}

void GCRankingLayer::ReqMore() {
  const int category = category_, scope = GCGameCenterInfo::Instance().CurrRankCat();
  using Rows = RankingRequest::Rows;
  const Callback<void(const Rows&, const Rows&)> done{
      this, [=, this](const Rows& rows, const Rows& own) {
        if (category == category_ && scope == GCGameCenterInfo::Instance().CurrRankCat()) add(rows, own);
      }};
  GameCenterServer::Instance().Send(this, new RankingRequest(done),
                                    GCMine({{"flag", kScopes[scope].flag},
                                            {"idx_code", kCategories[category].code},
                                            {"index", ranked_},
                                            {"count", kPage}}));
}

void GCRankingLayer::add(std::vector<GCRankingInfo> rows, const std::vector<GCRankingInfo>& own) {
  const bool isFirst = ranked_ == 0;
  ranked_ += static_cast<int>(rows.size());
  list_->pageSize = kPage;
  if (isFirst && !own.empty()) {
    rows.insert(rows.begin(), own.front());
    if (rows.front().row_kind != kNotYet) rows.front().row_kind = kOwn;
    ++list_->pageSize;
  }
  for (GCRankingInfo& row : rows) row.value_type = kCategories[category_].value;
  list_->Add(rows);
}
