// Codes that bring a present, each once for every player.
#include "Families.h"
#include "Player.h"

namespace {

enum { Redeemed = 1, Unknown = 2, Used = 3 };

template <int Event>
Outcome redeem(Call& call) {
  constexpr int64_t kTriesADay = 20;  // more would let players guess codes
  const Json::Value code =
      call.row("SELECT * FROM promotionT WHERE event = :event AND code = :coupon_no COLLATE NOCASE",
               {{"event", Event}});
  if (code.isNull() || progress(call, "WRONG_CODE", dayNumber(call)) >= kTriesADay) {
    did(call, "WRONG_CODE", dayNumber(call));
    return Unknown;
  }
  if (call.change("INSERT OR IGNORE INTO redeemed VALUES (:user_id, :no)", {{"no", code["no"]}}) == 0)
    return refuse(Used);
  givePresent(call, numberOf(code["rewardType"]), numberOf(code["rewardNo"]), numberOf(code["rewardCount"]));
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
