#include "Operator.h"

#include <map>
#include <sstream>

#include "Friends.h"
#include "Player.h"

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
  static const std::map<std::string, int> types = {{"gold", 1}, {"coupon", 2}, {"object", 3}};
  const auto type = types.find(what);
  if (type == types.end()) return false;
  call.change(
      R"(
      INSERT INTO news (user_id, kind, other_id, nickname, msg_type, title, msg, type, object_no, count, time)
      VALUES (:user_id, 0, 'admin', 'Marrowgate', 1, 'Marrowgate', :text, :type, :no, :count, :now))",
      {{"text", saying(call, "operator_gift")}, {"type", type->second}, {"no", no}, {"count", count}});
  return true;
}

}  // namespace

bool operate(Call& call, const std::string& line) {
  std::istringstream words(line);
  std::string verb, what;
  int64_t no = 0, count = 0;
  words >> verb >> what;
  const bool isNumbered = what == "material" || what == "item" || what == "object";
  if (isNumbered) words >> no;
  if (!(words >> count) || count < 1) return false;
  bool done = verb == "give" || verb == "gift";
  for (const Json::Value& player :
       call.rows("SELECT user_id FROM players WHERE signed_up AND neighbour = 0")) {
    About each(call, numberOf(player["user_id"]));
    done = done && (verb == "give" ? give(call, what, no, count) : sendGift(call, what, no, count));
  }
  return done;
}
