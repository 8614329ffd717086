// Fishing bingo, egg machine, treasure islands and roulette: what a play costs, and what the player wins.
#include <algorithm>

#include "Classes/core/Rules.h"
#include "Families.h"
#include "Player.h"

namespace {

// The numbers in the column "reward_type" of the tables for bingo and egg machine.
enum RewardType { GoldReward = 1, XpReward, CouponReward, ObjectReward };

struct Winnings {
  Reward reward;
  void add(int64_t type, int64_t amount) {
    if (type == GoldReward) reward.gold += amount;
    if (type == XpReward) reward.xp += amount;
    if (type == CouponReward) reward.coupon += amount;
  }
};

void givePurse(Call& call) {
  call.give(call.row("SELECT coupon AS cur_coupon FROM players WHERE user_id = :user_id"));
  int index = 0;
  for (const Part& charm : piecesOf(call, kCharmCollection, 0))
    call.answer["item_" + std::to_string(++index)] = inStock(call, Items, charm.no);
}

Json::Value drawRow(Call& call, const char* sql, Values values) {
  const Json::Value rows = call.rows(sql, values);
  return rows.empty() ? Json::Value() : anyOf(call, rows);
}

bool isUnlocked(Call& call, const char* fromLevel) {
  return progress(call, "LEVEL", 0) >= constant(call, fromLevel);
}

// --- Fishing bingo

enum BingoResult { TimeOver = 2, BadThrow, FewCharms, FewCoupons };
constexpr int64_t kFullBoard = (1 << 25) - 1;
constexpr int64_t kBitesInHundred = 85, kBitesOnLure = 95;

bool isOpen(int64_t cells, int64_t cell) { return cells >> (cell - 1) & 1; }

// The cells of a line, one bit each. Lines 1 to 5 are the columns, 6 to 10 the rows, 11 and 12 the diagonals.
int64_t lineCells(int line) {
  const int first = line <= 5 ? line : line <= 10 ? (line - 6) * 5 + 1 : line == 11 ? 1 : 5;
  const int step = line <= 5 ? 5 : line <= 10 ? 1 : line == 11 ? 6 : 4;
  int64_t cells = 0;
  for (int i = 0; i < 5; ++i) cells |= int64_t{1} << (first + step * i - 1);
  return cells;
}

Json::Value runningBoard(Call& call) {
  return call.row("SELECT * FROM bingo WHERE user_id = :user_id AND end_time > :now");
}

Outcome startBingo(Call& call) {
  if (!isUnlocked(call, "minibingo_level")) return refuse();
  if (runningBoard(call).isNull()) {
    const Json::Value board = call.row(R"(  -- the best one, but not the same one twice in a row
        SELECT board_no FROM bingoBoardT JOIN players ON user_id = :user_id
        WHERE enabledLevel <= level
        ORDER BY board_no = (SELECT bingo.board_no FROM bingo WHERE user_id = :user_id), board_no DESC
        LIMIT 1)");
    call.change(
        "INSERT OR REPLACE INTO bingo VALUES (:user_id, :board_no, :end, 0)",
        {{"board_no", board["board_no"]}, {"end", call.number("now") + constant(call, "bingo_seconds")}});
  }
  const Json::Value board = runningBoard(call);
  call.answer["board_no"] = board["board_no"];
  call.answer["end_time"] = numberOf(board["end_time"]) - call.number("now");
  Json::Value& open = call.answer["have_list"] = Json::Value(Json::arrayValue);
  for (int cell = 1; cell <= 25; ++cell) {
    if (isOpen(numberOf(board["cells"]), cell)) open.append(std::to_string(cell));
  }
  givePurse(call);
  return Ok;
}

// The fish whose cells on the board are still closed. With a lure, only fish of the lure's number or colour.
Json::Value freeFish(Call& call, const Json::Value& board) {
  return call.rows(R"(SELECT *, board_index AS cell FROM miniBoardT
      WHERE board_no = :board AND (:cells >> (board_index - 1)) & 1 = 0
        AND :colour IN (0, fish_color) AND :number IN (0, fish_no))",
                   {{"board", board["board_no"]},
                    {"cells", board["cells"]},
                    {"colour", call.in["ball_color"]},
                    {"number", call.in["ball_number"]}});
}

// Draws a fish from the result of freeFish or, unless the player uses a lure for one number, sometimes a fish
// that opens no cell.
Json::Value catchFish(Call& call, const Json::Value& board, const Json::Value& free) {
  const int64_t colour = call.number("ball_color");
  if (call.number("ball_number") > 0 || draw(call, 100) < (colour > 0 ? kBitesOnLure : kBitesInHundred))
    return anyOf(call, free);
  return drawRow(call,
                 R"(SELECT fish_no, iif(:colour > 0, :colour, fish_color % 3 + 1) AS fish_color, 0 AS cell
      FROM miniBoardT WHERE board_no = :board AND fish_color <> :colour)",
                 {{"board", board["board_no"]}, {"colour", colour}});
}

Outcome playBingo(Call& call) {
  const Json::Value board = runningBoard(call);
  if (board.isNull() || board["board_no"] != call.in["board_no"]) return refuse(TimeOver);
  const int64_t before = numberOf(board["cells"]), colour = call.number("ball_color"),
                number = call.number("ball_number"), payment = call.number("cost_type");
  if (before == kFullBoard || (colour > 0 && number > 0)) return refuse(BadThrow);
  const Json::Value free = freeFish(call, board);
  if (free.empty()) return refuse(BadThrow);
  const Json::Value costs =
      call.row("SELECT * FROM miniCostT WHERE no = :open", {{"open", __builtin_popcountll(before)}});
  const int64_t lure = colour > 0   ? numberOf(costs["color_help"])
                       : number > 0 ? numberOf(costs["number_help"])
                                    : 0;
  if (payment == 1 && !takeItems(call, piecesOf(call, kCharmCollection, numberOf(costs["collection_play"]))))
    return refuse(FewCharms);
  if (!pay(call, CostType::Coupons, lure + (payment == 2 ? numberOf(costs["coupon_play"]) : 0)))
    return refuse(FewCoupons);

  const Json::Value fish = catchFish(call, board, free);
  did(call, "FISH", 0);
  const int64_t cell = numberOf(fish["cell"]);
  const int64_t after = cell > 0 ? before | int64_t{1} << (cell - 1) : before;
  call.change("UPDATE bingo SET cells = :cells WHERE user_id = :user_id", {{"cells", after}});

  Winnings won;
  call.answer["cost_type"] = payment;
  call.answer["board_index"] = cell;
  call.answer["ball_index"] = numberOf(fish["fish_no"]) * 100 + numberOf(fish["fish_color"]);
  Json::Value& lines = call.answer["bingo_reward"] = Json::Value(Json::arrayValue);
  if (cell > 0) {
    call.answer["ball_reward_type"] = fish["reward_type"];
    call.answer["ball_reward_value"] = fish["reward_value"];
    won.add(numberOf(fish["reward_type"]), numberOf(fish["reward_value"]));
  }
  for (int line = 1; line <= 12; ++line) {
    const int64_t cells = lineCells(line);
    if ((before & cells) == cells || (after & cells) != cells) continue;
    const Json::Value prize =
        call.row("SELECT * FROM miniBingoRewardT WHERE board_no = :board AND bingo_no = :line",
                 {{"board", board["board_no"]}, {"line", line}});
    won.add(numberOf(prize["reward_type"]), numberOf(prize["reward_value"]));
    lines.append(prize);
  }
  if (after == kFullBoard) {
    const Json::Value prize =
        call.row("SELECT * FROM miniBoardRewardT WHERE board_no = :board", {{"board", board["board_no"]}});
    addStock(call, Objects, numberOf(prize["reward_no"]), numberOf(prize["reward_value"]));
    call.answer["board_reward_object"] = prize["reward_no"];
    call.answer["board_reward_count"] = prize["reward_value"];
  }
  credit(call, won.reward);
  givePurse(call);
  return Ok;
}

// --- Egg machine

enum EggResult { NoCharms = 2, NoCoupons };
constexpr int64_t kGoldEggs = 1, kSilverEggs = 12;

Json::Value currentMachine(Call& call) {
  const char* own = "SELECT *, white + silver + gold AS egg_count FROM egg_machines WHERE user_id = :user_id";
  const Json::Value machine = call.row(own, {});
  if (!machine.isNull() && numberOf(machine["egg_count"]) > 0) return machine;
  call.change("INSERT OR REPLACE INTO egg_machines VALUES (:user_id, :next, :white, :silver, :gold)",
              {{"next", numberOf(machine["machine_no"]) + 1},
               {"white", constant(call, "egg_count") - kGoldEggs - kSilverEggs},
               {"silver", kSilverEggs},
               {"gold", kGoldEggs}});
  return call.row(own, {});
}

void giveMachine(Call& call) {
  const Json::Value machine = currentMachine(call);
  call.answer["machine_no"] = machine["machine_no"];
  call.answer["egg_count"] = machine["egg_count"];
}

Outcome startEggs(Call& call) {
  giveMachine(call);
  givePurse(call);
  call.answer["update_time"] = 10;
  return Ok;
}

Outcome tellWinners(Call& call) {
  giveMachine(call);
  call.answer["info_list"] = call.rows(R"(SELECT nickname, egg_index, object_no FROM egg_winners
      JOIN players USING (user_id) ORDER BY winner_no DESC LIMIT 20)");
  return Ok;
}

Json::Value takeEgg(Call& call, Winnings& won) {
  const Json::Value machine = currentMachine(call);
  const int64_t white = numberOf(machine["white"]), silver = numberOf(machine["silver"]),
                left = numberOf(machine["egg_count"]), egg = draw(call, left);
  const int type = egg < white ? 1 : egg < white + silver ? 2 : 3;
  did(call, "EGG", 0);
  call.change(R"(UPDATE egg_machines SET white = white - (:type = 1), silver = silver - (:type = 2),
      gold = gold - (:type = 3) WHERE user_id = :user_id)",
              {{"type", type}});
  Json::Value prize = drawRow(call, R"(SELECT egg_type, reward_type, reward_value, reward_no AS object_no
      FROM miniGachaRewardT WHERE egg_type = :type)",
                              {{"type", type}});
  const int64_t reward = numberOf(prize["reward_type"]);
  if (reward == GoldReward || reward == XpReward) {
    prize["reward_value"] = rules::prizeOfEgg(numberOf(prize["reward_value"]), progress(call, "LEVEL", 0));
  }
  won.add(reward, numberOf(prize["reward_value"]));
  if (numberOf(prize["reward_type"]) == ObjectReward) {
    addStock(call, Objects, numberOf(prize["object_no"]), numberOf(prize["reward_value"]));
    call.change("INSERT INTO egg_winners (user_id, egg_index, object_no) VALUES (:user_id, :egg, :object)",
                {{"egg", constant(call, "egg_count") - left + 1}, {"object", prize["object_no"]}});
  }
  return prize;
}

Outcome playEggs(Call& call) {
  if (!isUnlocked(call, "minigacha_level")) return refuse();
  const int64_t payment = call.number("cost_type");
  if (payment == 1 && !takeItems(call, piecesOf(call, kCharmCollection, constant(call, "egg_collection"))))
    return refuse(NoCharms);
  if (payment == 2 && !pay(call, CostType::Coupons, constant(call, "egg_coupon"))) return refuse(NoCoupons);
  if (payment == 3 && !pay(call, CostType::Coupons, constant(call, "egg_straight_coupon")))
    return refuse(NoCoupons);
  Winnings won;
  Json::Value prizes(Json::arrayValue);
  for (int64_t egg = payment == 3 ? constant(call, "egg_straight_count") : 1; egg > 0; --egg)
    prizes.append(takeEgg(call, won));
  credit(call, won.reward);
  call.answer["cost_type"] = payment;
  call.answer["reward_list"] = prizes;
  giveMachine(call);
  givePurse(call);
  return Ok;
}

// --- Treasure islands and roulette. In their tables, an amount of gold or experience is a number of minutes:
// the prize is worth what the player earns in that time.

enum Prize { GoldPrize = 1, CouponPrize, XpPrize, ObjectPrize };

int64_t worthOf(Call& call, int64_t type, int64_t amount) {
  if (type == GoldPrize) return incomeOf(call, amount);
  if (type == XpPrize) return incomeOf(call, amount) / kGoldForAPoint;
  return amount;
}

void givePrize(Call& call, int64_t type, int64_t no, int64_t amount) {
  amount = worthOf(call, type, amount);
  if (type == ObjectPrize) addStock(call, Objects, no, amount);
  credit(call,
         {type == XpPrize ? amount : 0, type == GoldPrize ? amount : 0, type == CouponPrize ? amount : 0});
  call.answer["reward_type"] = type;
  call.answer["reward_no"] = no;
  call.answer["reward_qty"] = amount;
}

enum Voyage { Ready = 1, Sailing, Arrived, Complete };

Json::Value voyageNow(Call& call) {
  call.change("INSERT OR IGNORE INTO voyages (user_id) VALUES (:user_id)");
  call.change(
      "UPDATE voyages SET state = 3, spot = spot + 1 WHERE user_id = :user_id AND state = 2 AND end_time <= "
      ":now");
  call.change(
      "UPDATE voyages SET state = 1, spot = 0 WHERE user_id = :user_id AND state = 4 AND end_time <= :now");
  return call.row("SELECT * FROM voyages WHERE user_id = :user_id");
}

Outcome tellVoyage(Call& call) {
  const Json::Value voyage = voyageNow(call);
  if (call.number("merchant_gone") > 0)
    call.change("UPDATE voyages SET merchant = 0 WHERE user_id = :user_id");
  const int64_t state = numberOf(voyage["state"]), spot = numberOf(voyage["spot"]);
  call.answer["state"] = voyage["state"];
  call.answer["now_spot"] = voyage["spot"];
  call.answer["next_spot"] = Json::Int64(state == Ready || state == Sailing ? spot + 1 : spot);
  call.answer["end_time"] = voyage["whole_time"];
  call.answer["remain_time"] = std::max<int64_t>(0, numberOf(voyage["end_time"]) - call.number("now"));
  return Ok;
}

Outcome setSail(Call& call) {
  const Json::Value voyage = voyageNow(call);
  if (numberOf(voyage["state"]) != Ready || !isUnlocked(call, "minitreasure_level")) return refuse();
  const int64_t whole =
      std::min<int64_t>(constant(call, "treasure_seconds"), int64_t{60} << 2 * numberOf(voyage["spot"]));
  call.change(
      "UPDATE voyages SET state = 2, whole_time = :whole, end_time = :now + :whole WHERE user_id = :user_id",
      {{"whole", whole}});
  return Ok;
}

Outcome openBox(Call& call) {
  const Json::Value voyage = voyageNow(call);
  if (numberOf(voyage["state"]) != Arrived) return refuse();
  const Json::Value prize =
      call.row(R"(SELECT treasureRewardT.* FROM treasureRewardT JOIN treasureIland USING (no)
      WHERE spot = :spot)",
               {{"spot", voyage["spot"]}});
  const bool isLast =
      call.row("SELECT no FROM treasureIland WHERE spot > :spot", {{"spot", voyage["spot"]}}).isNull();
  // A merchant whom the player has neither traded with nor sent away comes to the next island, too. The
  // player may have closed the game before answering him.
  const bool isWaiting = numberOf(voyage["merchant"]) > 0;
  const int merchant = draw(call, 3) == 0 || isWaiting ? 1 : 0;
  call.change(R"(UPDATE voyages SET state = :state, merchant = :merchant, whole_time = 0, end_time = :end
      WHERE user_id = :user_id)",
              {{"state", isLast ? Complete : Ready},
               {"merchant", merchant},
               {"end", Json::Int64(isLast ? call.number("now") + constant(call, "treasure_pause") : 0)}});
  givePrize(call, numberOf(prize["rewardType"]), numberOf(prize["rewardNo"]), numberOf(prize["rewardQty"]));
  did(call, "ISLAND", 0);
  call.answer["merchant_flag"] = merchant;
  return Ok;
}

// For n items the merchant gives either n coupons or, in gold or experience, an income of 2 * n * n minutes.
Outcome trade(Call& call) {
  std::vector<Part> items;
  for (const char* slot : {"item_1", "item_2", "item_3"}) {
    if (call.number(slot) > 0) items.push_back({call.number(slot), 1});
  }
  if (items.empty() ||
      call.change("UPDATE voyages SET merchant = 0 WHERE user_id = :user_id AND merchant = 1") == 0)
    return refuse();
  for (const Part& item : items) {
    if (!takeItems(call, {item})) return refuse();
  }
  const auto count = static_cast<int64_t>(items.size());
  const struct {
    int64_t type, amount;
  } offers[] = {{1, 2 * count * count}, {2, count}, {3, 2 * count * count}};
  const auto& offer = offers[draw(call, 3)];
  givePrize(call, offer.type, 0, offer.amount);
  return Ok;
}

int64_t rouletteWait(Call& call) {
  const Json::Value turn = call.row("SELECT next_time FROM roulette WHERE user_id = :user_id");
  return std::max<int64_t>(0, numberOf(turn["next_time"]) - call.number("now"));
}

Outcome tellRoulette(Call& call) {
  const int64_t wait = rouletteWait(call);
  call.answer["remain_time"] = wait;
  call.answer["play_flage"] = wait == 0 ? 1 : 0;
  for (const Json::Value& sector : call.rows("SELECT * FROM rouletteRewardT"))
    call.answer["qty_" + std::to_string(numberOf(sector["sectorNo"]))] =
        worthOf(call, numberOf(sector["rewardType"]), numberOf(sector["rewardQty"]));
  return Ok;
}

Outcome turnRoulette(Call& call) {
  if (rouletteWait(call) > 0) return refuse();
  call.change("INSERT OR REPLACE INTO roulette VALUES (:user_id, :next)",
              {{"next", call.number("now") + constant(call, "roulette_seconds")}});
  const Json::Value sectors = call.rows("SELECT * FROM rouletteRewardT");
  int64_t all = 0;
  for (const Json::Value& sector : sectors) all += numberOf(sector["weight"]);
  int64_t ticket = draw(call, all);
  for (const Json::Value& sector : sectors) {
    ticket -= numberOf(sector["weight"]);
    if (ticket >= 0) continue;
    givePrize(call, numberOf(sector["rewardType"]), numberOf(sector["rewardNo"]),
              numberOf(sector["rewardQty"]));
    call.answer["win_no"] = sector["sectorNo"];
    return Ok;
  }
  return refuse();
}

}  // namespace

std::vector<Request> miniGameRequests() {
  return {
      {"start_bingo.php", Caller::Player, {}, startBingo},
      {"play_bingo.php",
       Caller::Player,
       {number("board_no"), number("ball_color", 0, 3), number("ball_number", 0, 25),
        number("cost_type", 1, 2)},
       playBingo},
      {"start_gacha.php", Caller::Player, {}, startEggs},
      {"get_gacha_displayinfo.php", Caller::Player, {}, tellWinners},
      {"play_gacha.php", Caller::Player, {number("cost_type", 1, 3)}, playEggs},
      {"treasure_info.php", Caller::Player, {maybe(number("merchant_gone"))}, tellVoyage},
      {"treasure_move_spot.php", Caller::Player, {}, setSail},
      {"treasure_arrival_reward.php", Caller::Player, {}, openBox},
      {"treasure_trade_reward.php",
       Caller::Player,
       {number("item_1"), number("item_2"), number("item_3")},
       trade},
      {"roulette_info.php", Caller::Player, {}, tellRoulette},
      {"roulette_play.php", Caller::Player, {}, turnRoulette},
  };
}
