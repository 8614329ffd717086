// The notices that a login shows.
#include "Families.h"
#include "Player.h"
#include "server/Frame.h"

namespace {

// The operator's setting "notice" holds the notice's fields as JSON: "notify_type", "title", "comment",
// "time_notify", "image_array", "img_url", "sales_flag", "inapp_no".
Outcome notices(Call& call) {
  call.answer["notify_type"] = 0;
  call.give(readJson(call.setting("notice")));
  call.answer["friend_limit"] = constant(call, "buddy_limit");
  return 1;
}

}  // namespace

std::vector<Request> noticeRequests() {
  return {{"get_notify_info.php", Caller::User, {number("market_id")}, notices}};
}
