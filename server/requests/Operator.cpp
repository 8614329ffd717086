#include "Operator.h"

#include <map>
#include <sstream>

#include "Friends.h"
#include "Player.h"
#include "Things.h"

namespace {

bool give(Call& call, const std::string& what, int64_t no, int64_t count) {
  if (what == "gold" || what == "coupon" || what == "xp") {
    reward(call, {.xp = what == "xp" ? count : 0,
                  .gold = what == "gold" ? count : 0,
                  .coupon = what == "coupon" ? count : 0});
    return true;
  }
  if (what == "material") return addMaterial(call, no, count);
  if (what == "item") return addStock(call, Items, no, count);
  return what == "object" && addStock(call, Objects, no, count);
}

bool sendGift(Call& call, const std::string& what, int64_t no, int64_t count) {
  static const std::map<std::string, int> types = {
      {"gold", GiftType::Gold}, {"coupon", GiftType::Coupons}, {"object", GiftType::Object}};
  const auto type = types.find(what);
  if (type == types.end()) return false;
  call.change(
      R"(
      INSERT INTO news (user_id, kind, other_id, nickname, msg_type, title, msg, type, object_no, count, time)
      VALUES (:user_id, 0, 'admin', 'Marrowgate', 1, :text, '', :type, :no, :count, :now))",
      {{"text", saying(call, "operator_gift")}, {"type", type->second}, {"no", no}, {"count", count}});
  return true;
}

bool putUp(Call& call, int64_t no, const Spot& spot) {
  const Json::Value record = objectRecord(call, no);
  if (record.isNull() || !isFree(call, record, spot)) return false;
  place(call, record, spot, true);
  return true;
}

}  // namespace

bool operate(Call& call, const std::string& line) {
  std::istringstream words(line);
  std::string verb, what;
  words >> verb;
  if (verb == "elsewhere") {
    call.change("UPDATE players SET user_key = hex(randomblob(16)) WHERE signed_up AND neighbour = 0");
    return true;
  }
  int64_t no = 0, count = 0;
  Spot spot{};
  if (verb == "place") {
    if (!(words >> no >> spot.x >> spot.y)) return false;
    if (!(words >> spot.direction)) spot.direction = 0;
  } else {
    words >> what;
    if (what == "material" || what == "item" || what == "object") words >> no;
    if (!(words >> count) || count < 1) return false;
  }
  bool done = true;
  for (const Json::Value& player :
       call.rows("SELECT user_id FROM players WHERE signed_up AND neighbour = 0")) {
    About each(call, numberOf(player["user_id"]));
    done = done && (verb == "place"  ? putUp(call, no, spot)
                    : verb == "give" ? give(call, what, no, count)
                                     : verb == "gift" && sendGift(call, what, no, count));
  }
  return done;
}
