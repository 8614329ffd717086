// What a player owns, earns and does. Money, experience, goods and deeds change only through here.
#pragma once

#include "Classes/core/ObjectKinds.h"
#include "server/Request.h"

// While it exists, all functions work for the player `other` in place of the one who sent the request.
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

// The player "user_id", or the one that the same account plays on another server now.
int64_t playsAs(Call& call);
// Whether both players belong to the same account.
bool isSelf(Call& call, const Json::Value& other);

// A number of ruleConstantT.tsv.
int64_t constant(Call& call, const char* name);

// --- Money and experience

// False, and nothing is taken, when the player has less or the currency is none of these.
bool pay(Call& call, int64_t currency, int64_t amount);
// Pays what a record costs ("costType", "cost"), and tells what was spent as "gold" and "coupon".
bool payFor(Call& call, const Json::Value& record, int64_t pieces, Json::Value& into);

struct Reward {
  int64_t xp = 0, gold = 0, coupon = 0;
};
// For answers that cannot tell of a new level: the player reaches it with the next `reward`, which the news
// bring.
void credit(Call& call, const Reward& reward);
// What a player of that level earns in these minutes, in round numbers; level 0 means the player's own.
// Repeated rewards are counted in minutes, so that they grow with the player.
int64_t incomeOf(Call& call, int64_t minutes, int64_t level = 0);
// Experience comes along with gold.
inline constexpr int64_t kGoldForAPoint = 25;
// Credits it and lets the player rise as many levels as the experience reaches. Returns the "pickup" of an
// answer: "xp" and "level" as they are now, "level_up" and what that brought besides, popularity, the
// missions that opened, and the four counts.
Json::Value reward(Call& call, const Reward& reward);
// Gives what the GiftType of a gift, a promotion code or a reward for sharing says.
void givePresent(Call& call, int64_t type, int64_t object, int64_t count);

// --- Goods

enum StockKind { Objects = 0, Items = 2 };

int64_t inStock(Call& call, StockKind kind, int64_t no);
// False, and nothing changes, when there would be less than none.
bool addStock(Call& call, StockKind kind, int64_t no, int64_t change);
// The same for all that the list names.
struct Part {
  int64_t no, count;
};
bool takeItems(Call& call, const std::vector<Part>& parts);
// The piece that the player has least of, in the collection that the item belongs to.
int64_t missingPiece(Call& call, int64_t item);
// All pieces of a collection, `each` of every one.
std::vector<Part> piecesOf(Call& call, int64_t collection, int64_t each);
// "item_list": how many of these are left.
void giveItemCounts(Call& call, const std::vector<Part>& parts);

// The four materials, by the number of their record. A negative change takes; false when there is too little.
bool addMaterial(Call& call, int64_t no, int64_t change);
// How much more the barns hold.
int64_t roomForMaterials(Call& call);

// What the player's staff of a kind adds, also from the storage.
int64_t staff(Call& call, int kind);

// --- Deeds and goals

// Remembers what the player has just done, so that missions and awards can count it: "HARVEST", 101, 6.
// content/README.md lists the deeds.
void did(Call& call, const char* deed, int64_t target, int64_t count = 1);
// The target under which a deed counts for this week's ranking, too; 0 when no ranking asks for it. Forgets
// other weeks.
int64_t rankedTarget(Call& call, const std::string& deed);
// How far the player is with a goal: all such deeds ever, or what is owned or reached now. To count from a
// moment on, keep that moment's number and subtract it.
int64_t progress(Call& call, const std::string& goal, int64_t target);
// Whether a goal asks for what the player has or is, so that what was there before counts, too.
bool isState(const std::string& goal);
inline constexpr int64_t kDay = 24 * 60 * 60;
// The number of this day. A deed with it as target has a limit a day:
//   if (progress(call, "SHARED_ON", dayNumber(call)) > 0) return refuse(TooMany);
//   did(call, "SHARED_ON", dayNumber(call));
int64_t dayNumber(Call& call);
// Weeks begin on Mondays.
int64_t weekNumber(Call& call);
int64_t startOfWeek(Call& call);

// Puts a mission into the player's list. False when it was there before or does not exist.
bool openMission(Call& call, int64_t no);
// "mission_count", "award_count", "dailymission_count" and "eventmission_count": rewards that wait.
void giveCounts(Call& call, Json::Value& into);
// The same and the popularity out of a `reward` that came last: counting takes time.
void copyCounts(const Json::Value& pickup, Json::Value& into);
// "max_popular" and "customer_time": how popular the restaurant is, and the seconds between two guests.
void givePopularity(Call& call, Json::Value& into);

// --- Luck

// A random number from 0 to end - 1. Each player has a series of their own, so that the same requests always
// get the same numbers.
int64_t draw(Call& call, int64_t end);
// One entry of a list, each as likely as the others.
const Json::Value& anyOf(Call& call, const Json::Value& list);
