// Platform ids that open an account on another device.
#include "Families.h"
#include "Shared.h"

namespace {

const std::vector<Field> kPlatformId = {number("confirm_type", 1, 3), text("confirm_id", 256, 1),
                                        number("market_id"), kProof};

// An account has at most one id of each platform: a new one takes the place of the old.
Outcome take(Call& call) {
  if (!isSignedIn(call)) return refuse();
  call.change("DELETE FROM links WHERE confirm_type = :confirm_type AND account_id = :account_id");
  call.change("INSERT OR REPLACE INTO links VALUES (:confirm_type, :confirm_id, :account_id)");
  return Ok;
}

Outcome link(Call& call) {
  constexpr int kBelongsToAnother = 2;
  if (!isSignedIn(call)) return refuse();
  const Json::Value owner = call.row(R"(
      SELECT nickname FROM links JOIN accounts USING (account_id) LEFT JOIN players USING (account_id, server_num)
      WHERE confirm_type = :confirm_type AND confirm_id = :confirm_id AND account_id <> :account_id)");
  if (owner.isNull()) return take(call);
  call.give(owner);
  return refuse(kBelongsToAnother);
}

}  // namespace

std::vector<Request> linkRequests() {
  return {
      {"user_cover_confirm.php", Caller::Account, kPlatformId, link},
      {"user_overlap_confirm.php", Caller::Account, kPlatformId, take},
  };
}
