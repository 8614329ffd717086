// What a player owns, earns and does. Money, experience, goods and deeds change only through here.
#pragma once

#include "Classes/core/ObjectKinds.h"
#include "server/Request.h"

// While an About exists, all functions work for the player `other` instead of the request's sender.
class About {
 public:
  About(Call& call, int64_t other) : call(call), asking(call.in["user_id"]) { call.in["user_id"] = other; }
  ~About() { call.in["user_id"] = asking; }
  About(const About&) = delete;
  About& operator=(const About&) = delete;

 private:
  Call& call;
  Json::Value asking;
};

// The player "user_id", or the same account's player on the server where it plays now.
int64_t playsAs(Call& call);
// Whether both players belong to the same account.
bool isSelf(Call& call, const Json::Value& other);

// A constant of ruleConstantT.tsv.
int64_t constant(Call& call, const char* name);

// --- Money and experience

// Returns false and takes nothing when the player has less or the currency is neither gold nor coupons.
bool pay(Call& call, int64_t currency, int64_t amount);
// Pays for `pieces` of a record ("costType", "cost"), and adds the price to `into` as "gold" and "coupon".
bool payFor(Call& call, const Json::Value& record, int64_t pieces, Json::Value& into);

struct Reward {
  int64_t xp = 0, gold = 0, coupon = 0;
};
// Adds a reward without raising the player's level, for answers that cannot report a new level. The next call
// of `reward` raises it.
void credit(Call& call, const Reward& reward);
// The gold that a player of `level` (0: the player's own) earns in some minutes, rounded. Repeated rewards
// are given in minutes, so that they grow with the player.
int64_t incomeOf(Call& call, int64_t minutes, int64_t level = 0);
// A prize gives one point of experience in place of this much gold.
inline constexpr int64_t kGoldForAPoint = 25;
// Adds a reward and raises the player's level as far as the experience allows. Returns the "pickup" of an
// answer: the new "xp" and "level", "level_up" and its gifts, popularity, new missions and the four counts.
Json::Value reward(Call& call, const Reward& reward);
// Gives a present of a GiftType, from a friend, for a promotion code or for sharing.
void givePresent(Call& call, int64_t type, int64_t object, int64_t count);

// --- Goods

enum StockKind { Objects = 0, Items = 2 };

int64_t inStock(Call& call, StockKind kind, int64_t no);
// Returns false and changes nothing when there would be less than none.
bool addStock(Call& call, StockKind kind, int64_t no, int64_t change);
// Takes some items. Returns false and takes none when the player lacks any.
struct Part {
  int64_t no, count;
};
bool takeItems(Call& call, const std::vector<Part>& parts);
// The piece that the player has least of, in the collection of an item.
int64_t missingPiece(Call& call, int64_t item);
// All pieces of a collection, with `each` as the count of every one.
std::vector<Part> piecesOf(Call& call, int64_t collection, int64_t each);
// Adds "item_list" to the answer: how many of some items the player has left.
void giveItemCounts(Call& call, const std::vector<Part>& parts);

// Adds to one of the four materials, or takes when `change` is negative. False when there is too little.
bool addMaterial(Call& call, int64_t no, int64_t change);
// How many more materials the barns can hold.
int64_t roomForMaterials(Call& call);

// The bonus that the player's staff of a kind gives, including staff in the storage.
int64_t staff(Call& call, int kind);

// --- Deeds and goals

// Counts a deed for missions and awards. "HARVEST", 101, 6 means six harvested pieces of material 101.
// content/README.md lists the deeds.
void did(Call& call, const char* deed, int64_t target, int64_t count = 1);
// The target under which a deed also counts for this week's ranking; 0 when no ranking counts it. Deletes the
// counts of other weeks.
int64_t rankedTarget(Call& call, const std::string& deed);
// How far the player is with a goal: the count of a deed ever done, or what is owned or reached now. To count
// from now on, store the present number and subtract it later.
int64_t progress(Call& call, const std::string& goal, int64_t target);
// Whether a goal asks for something to own or reach, so that earlier progress counts, too.
bool isState(const std::string& goal);
inline constexpr int64_t kDay = 24 * 60 * 60;
// The number of the current day. As the target of a deed it allows a daily limit:
//   if (progress(call, "SHARED_ON", dayNumber(call)) > 0) return refuse(TooMany);
//   did(call, "SHARED_ON", dayNumber(call));
int64_t dayNumber(Call& call);
// Weeks begin on Mondays.
int64_t weekNumber(Call& call);
int64_t startOfWeek(Call& call);

// Puts a mission into the player's list. False when it was there before or does not exist.
bool openMission(Call& call, int64_t no);
// Adds "mission_count", "award_count", "dailymission_count", "eventmission_count": rewards to collect.
void giveCounts(Call& call, Json::Value& into);
// Copies these counts and the popularity from a result of `reward`, which saves counting again.
void copyCounts(const Json::Value& pickup, Json::Value& into);
// Adds "max_popular" and "customer_time": the popularity, and the seconds between two guests.
void givePopularity(Call& call, Json::Value& into);

// --- Luck

// A random number from 0 to end - 1. Each player has a series of their own, so that the same requests always
// get the same numbers.
int64_t draw(Call& call, int64_t end);
// One entry of a list, each as likely as the others.
const Json::Value& anyOf(Call& call, const Json::Value& list);
