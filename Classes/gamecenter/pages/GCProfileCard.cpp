#include "gamecenter/pages/GCProfileCard.h"

#include "core/GCTextDb.h"
#include "core/GCTextUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/pages/GCTransLanguage.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kYearsOld = 3;
constexpr int kVisitors = 330, kToday = 331, kTotal = 332, kFriends = 228, kFollowing = 227, kFollowers = 226;
const char* const kSexIcons[] = {"gc_profile_noset_.png", "gc_profile_icon_male.png",
                                 "gc_profile_icon_female.png"};
constexpr Point kPhoto{-200, 69};
constexpr float kTextLeft = -99, kAboutY = -34, kCountryY = -85;

// Returns what is known of sex and age, such as "Woman 32 years old".
std::string about(const GCProfileInfo& profile) {
  const std::string sex = SexString(profile.user_sex);
  if (profile.user_age == 0) return sex;  // `user_age` is the year of birth
  const int years = LocalTime(Clock::epochSeconds()).tm_year + 1900 - profile.user_age;
  const std::string age = fillText(gcText(kYearsOld), {std::to_string(years)});
  return profile.user_sex == 0 ? age : sex + " " + age;
}
}  // namespace

std::string getNationFileName(int nation) {
  const Json::Value& files = Dict::Instance().GetArray("nationImageFile");
  const std::string file = nation < 0 ? "" : Value::text(Value::element(files, static_cast<size_t>(nation)));
  return file.empty() ? "001.png" : file;
}

GCProfileCard* GCProfileCard::Card(const GCProfileInfo& profile) { return gcMake<GCProfileCard>(profile); }

bool GCProfileCard::Init(const GCProfileInfo& profile) {
  LoadPVRCCZ("gc_profile");
  photo_ = GCPhoto::Photo(profile.user_id, profile.user_photo, "gc_nophoto_newprofile.png", 6, true);
  photo_->Disable();
  photo_->setPosition(kPhoto);
  addChild(photo_);
  AddText(this, profile.nickname, 16, kInk, {kPhoto.x, -13}, 0.5f, 150, kCaptionFont);

  comment_ = profile.user_state;
  Label* comment = Label::create(comment_, kTextFont, 16, {360, 0});
  comment->setTextColor(kInk);
  cutLabel(comment, {360, 78});
  comment->setAnchorPoint(0, 1);
  comment->setPosition(kTextLeft, 124);
  addChild(comment);
  if (!comment_.empty()) AddTranslateButton(this, {211, 29}, {this, &GCProfileCard::Trans});
  AddSprite(this, getNationFileName(profile.nation_type), {kTextLeft + 21, 29});

  const int sex = profile.user_sex;
  if (sex >= 0 && sex <= 2) AddSprite(this, kSexIcons[sex], {kTextLeft + 14, kAboutY});
  AddText(this, about(profile), 15, kInk, {kTextLeft + 36, kAboutY}, 0, 150);
  AddSprite(this, "gc_profile_icon_location.png", {kTextLeft + 14, kCountryY});
  // `user_area` is the place's name in the language of the player who chose it.
  const std::string translated = profile.user_area.empty() ? "" : PlaceString(profile.nation_type);
  AddText(this, translated.empty() ? profile.user_area : translated, 15, kInk, {kTextLeft + 36, kCountryY}, 0,
          300);

  addCounts("gc_profile_visitor_table.png", -62,
            {{kVisitors, ""},
             {kToday, CountString(profile.today_visitor)},
             {kTotal, CountString(profile.total_visitor)}});
  addCounts("gc_profile_friend_table.png", -132,
            {{kFriends, CountString(profile.friends)},
             {kFollowing, CountString(profile.following)},
             {kFollowers, CountString(profile.follower)}});
  return true;
}

void GCProfileCard::addCounts(const char* table, float y,
                              const std::vector<std::pair<int, std::string>>& rows) {
  AddSprite(this, table, {kPhoto.x, y});
  y += 20;
  for (const auto& [text, count] : rows) {
    const bool isHeading = count.empty();
    AddText(this, DataManager::gameCenterText(text), 13, kInk, {kPhoto.x - 62, y}, 0, isHeading ? 124 : 70,
            isHeading ? kCaptionFont : kTextFont);
    AddText(this, count, 13, kInk, {kPhoto.x + 62, y}, 1, 50);
    y -= 20;
  }
}

void GCProfileCard::Trans(Node* sender) { GCTransLanguage::Show(comment_); }
