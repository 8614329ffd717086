// Platform ids that open an account on another device.
#include "Families.h"

namespace {

enum { Linked = 1, BelongsToAnother = 2 };

const std::vector<Field> kPlatformId = {number("confirm_type"), text("confirm_id"), number("market_id")};

// An account has at most one id of each platform: a new one takes the place of the old.
Outcome take(Call& call) {
  int64_t type = call.number("confirm_type");
  if (type < 1 || type > 3 || call.text("confirm_id").empty()) return refuse(0);
  call.db.change("DELETE FROM links WHERE confirm_type = ? AND account_id = ?", type,
                 call.text("account_id"));
  call.db.change("INSERT OR REPLACE INTO links VALUES (?, ?, ?)", type, call.text("confirm_id"),
                 call.text("account_id"));
  return Linked;
}

Outcome link(Call& call) {
  const Json::Value owner = call.db.row(
      "SELECT nickname FROM links JOIN accounts USING (account_id) LEFT JOIN players USING (account_id, "
      "server_num)"
      " WHERE confirm_type = ? AND confirm_id = ? AND account_id <> ?",
      call.number("confirm_type"), call.text("confirm_id"), call.text("account_id"));
  if (owner.isNull()) return take(call);
  call.give(owner);
  return refuse(BelongsToAnother);
}

}  // namespace

std::vector<Request> linkRequests() {
  return {
      {"user_cover_confirm.php", Caller::LoggedInAccount, kPlatformId, link},
      {"user_overlap_confirm.php", Caller::LoggedInAccount, kPlatformId, take},
  };
}
