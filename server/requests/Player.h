// What a player owns, earns and does: money, experience, goods, deeds and goals.
#pragma once

#include "Classes/core/ObjectKinds.h"
#include "server/Request.h"

// While an About exists, functions that get its `call` work for the player `other` instead of the request's
// sender.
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

// Returns the player "user_id" or, if the account now plays on another game server, the player there.
int64_t playsAs(Call& call);
// Whether "user_id" and `other` belong to the same account.
bool isSelf(Call& call, const Json::Value& other);

// A constant of ruleConstantT.tsv.
int64_t constant(Call& call, const char* name);

// --- Money and experience

// `currency` is a CostType. Returns false and takes nothing when the player has less than `amount`.
bool pay(Call& call, int64_t currency, int64_t amount);
// Pays `pieces` times the price in `record` ("costType", "cost"), and stores the sum in `into` as "gold" or
// "coupon", and 0 as the other.
bool payFor(Call& call, const Json::Value& record, int64_t pieces, Json::Value& into);

struct Reward {
  int64_t xp = 0, gold = 0, coupon = 0;
};
// Adds a reward. The player's level rises only with the next call of `reward`.
void credit(Call& call, const Reward& reward);
// How much gold a player of this level earns in some minutes, rounded. Level 0 means the player's own level.
int64_t incomeOf(Call& call, int64_t minutes, int64_t level = 0);
// In a prize, one point of experience is worth this much gold.
inline constexpr int64_t kGoldForAPoint = 25;
// Adds a reward, raises the player's level if it is time, and returns the fields for the answer.
Json::Value reward(Call& call, const Reward& reward);
// `type` is a GiftType.
void givePresent(Call& call, int64_t type, int64_t object, int64_t count);

// --- Goods

enum StockKind { Objects = 0, Items = 2 };

int64_t inStock(Call& call, StockKind kind, int64_t no);
// Adds pieces, or takes them when `change` is negative. Returns false and takes none when there are too few.
bool addStock(Call& call, StockKind kind, int64_t no, int64_t change);
struct Part {
  int64_t no, count;
};
// Takes all of these items, or returns false and takes none.
bool takeItems(Call& call, const std::vector<Part>& parts);
// The piece that the player has least of in the item's collection; `item` if it is in no collection.
int64_t missingPiece(Call& call, int64_t item);
// All pieces of a collection, with `each` as the count of every one.
std::vector<Part> piecesOf(Call& call, int64_t collection, int64_t each);
// Adds "item_list" to the answer: how many of each item the player has left.
void giveItemCounts(Call& call, const std::vector<Part>& parts);

// Adds to one of the four materials, or takes when `change` is negative. False when there is too little.
bool addMaterial(Call& call, int64_t no, int64_t change);
int64_t roomForMaterials(Call& call);

// The bonus that the player's staff of a kind gives, including staff in the storage.
int64_t staff(Call& call, int kind);

// --- Deeds and goals

// The column "rating_time" of players who have rated the game: until the game has thanked them, and
// afterwards.
inline constexpr int64_t kRated = INT64_MAX - 1, kThanked = INT64_MAX;

// Counts a deed for goals and rankings. For example, "HARVEST", 101, 6: six harvested pieces of material 101.
void did(Call& call, const char* deed, int64_t target, int64_t count = 1);
int64_t rankedTarget(Call& call, const std::string& deed);
// How far the player is with a goal: the count of a deed so far, or what the player owns or has reached.
int64_t progress(Call& call, const std::string& goal, int64_t target);
// Whether a goal asks for something to own or reach, and not for a number of deeds.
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
// Adds "mission_count", "award_count", "dailymission_count", "eventmission_count": how many rewards
// of each kind the player can collect.
void giveCounts(Call& call, Json::Value& into);
// Copies the fields of giveCounts and givePopularity from `pickup` to `into`.
void copyCounts(const Json::Value& pickup, Json::Value& into);
// Adds "max_popular" and "customer_time": the popularity, and the seconds between two guests.
void givePopularity(Call& call, Json::Value& into);

// --- Luck

// A random number from 0 to end - 1.
int64_t draw(Call& call, int64_t end);
const Json::Value& anyOf(Call& call, const Json::Value& list);
