// Codes that bring a present, each once for every player.
#include "Families.h"
#include "Player.h"

namespace {

enum { Redeemed = 1, Unknown = 2, Used = 3 };
enum RewardKind { GoldReward = 1, CouponReward, ObjectReward };
constexpr int64_t kTriesADay = 20;

// Guessing is no game: after too many wrong codes of a day none is known any more.
template <int Event>
Outcome redeem(Call& call) {
  const Json::Value code = call.row("SELECT * FROM promotionT WHERE event = :event AND code = :coupon_no",
                                    {{"event", Event}, {"coupon_no", call.in["coupon_no"]}});
  if (code.isNull() || progress(call, "WRONG_CODE", dayNumber(call)) >= kTriesADay) {
    did(call, "WRONG_CODE", dayNumber(call));
    return Unknown;
  }
  if (call.change("INSERT OR IGNORE INTO redeemed VALUES (:user_id, :no)", {{"no", code["no"]}}) == 0)
    return refuse(Used);
  const int64_t kind = numberOf(code["rewardType"]), count = numberOf(code["rewardCount"]);
  if (kind == ObjectReward) {
    addStock(call, Objects, numberOf(code["rewardNo"]), count);
  } else {
    credit(call, {0, kind == GoldReward ? count : 0, kind == CouponReward ? count : 0});
  }
  call.answer["reward_type"] = code["rewardType"];
  call.answer["reward_count"] = code["rewardCount"];
  call.answer["reward_object_no"] = code["rewardNo"];
  return Redeemed;
}

}  // namespace

std::vector<Request> promotionRequests() {
  const std::vector<Field> fields = {text("coupon_no", 64)};
  return {{"coupon_event.php", Caller::Player, fields, redeem<0>},
          {"orla_event1.php", Caller::Player, fields, redeem<1>},
          {"quiz_event1.php", Caller::Player, fields, redeem<2>}};
}
