#include "gamecenter/requests/GCCommonHandlers.h"

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/widgets/GCPopup.h"

namespace {
// Text numbers
constexpr int kNotWanted = 54, kFriendLimit = 44, kNoLongerUsed = 115, kNotAdded = 76, kTooSoon = 7,
              kEnoughForToday = 42, kHasLeft = 116, kBadWords = 210;

void say(const std::string& text) { AddGlobalPopup(GCPopup::Popup(text)); }
}  // namespace

int GCCommonWriteHandler::textOf(int code) {
  enum { Gone = 1, NotWanted = 3, TooSoon = 4 };
  if (code == Gone) return kHasLeft;
  if (code == NotWanted) return kNotWanted;
  return code == TooSoon ? kTooSoon : kGCNetworkError;
}

void GCCommonWriteHandler::OnFail(int code) { say(gcText(textOf(code))); }

void GCCommonAddFriendHandler::OnFail(int code) {
  enum { Limit = 2, Withdrawn = 3, Barred = 4 };
  if (code == Limit) {
    say(fillText(gcText(kFriendLimit), {GCGameCenterInfo::Instance().MaxNumFriends()}));
  } else {
    say(gcText(code == Withdrawn || code == Barred ? kNoLongerUsed : kNotAdded));
  }
  removeFromParent();
}

void GCCommonAddFriendHandler::UpdateCurrHomeUserState() {
  GCGameCenterInfo::Instance().UpdateCurrHomeUserState(Value::text(GetData(), "buddy_id"), true);
}

void GCCommonBBSWriteHandler::OnFail(int code) {
  enum { BadWords = 2, EnoughForToday };
  if (code == BadWords) {
    say(DataManager::gameCenterText(kBadWords));
  } else if (code == EnoughForToday) {
    say(gcText(kEnoughForToday));
  } else {
    OnFail();
  }
  removeFromParent();
}
