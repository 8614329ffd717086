// What stands on farms and in restaurants, and where something may stand.
#pragma once

#include "Classes/core/ObjectKinds.h"
#include "server/Request.h"

// The request fields that name one of the player's things, and those that name a place.
#define THING_FIELDS number("object_key", 1, INT32_MAX), number("object_no")
#define SPOT_FIELDS number("area_type"), number("x"), number("y"), number("object_direction")

// The record of an object number; null when there is none.
Json::Value objectRecord(Call& call, int64_t no);
// The player's thing with "object_key" and "object_no", together with its record; null when there is none.
Json::Value findThing(Call& call);
Json::Value findThing(Call& call, int64_t key, int64_t no);

struct Spot {
  int64_t x, y, direction;
};

// Whether the spot is free for an object. Things with the keys `leaving` and `alsoLeaving` do not count.
bool isFree(Call& call, const Json::Value& record, const Spot& spot, int64_t leaving = 0,
            int64_t alsoLeaving = 0);

// All spots that tiles of this record can cover: the whole floor, the lawn or both walls.
std::vector<Spot> tileSpots(Call& call, const Json::Value& record);

// Places a new thing and returns its key. A field begins to grow.
int64_t place(Call& call, const Json::Value& record, const Spot& spot, bool installed);

// Ends all help at a thing.
void sendHome(Call& call, int64_t key);
// Removes a thing and ends all help at it.
void takeAway(Call& call, const Json::Value& thing);

// For stoves or buffets: how many the player has, how many are allowed without staff, and how many more the
// staff allows.
struct TableLimit {
  int64_t count, base, staff;
};
TableLimit cookTables(Call& call);
TableLimit keepTables(Call& call);

void grow(Call& call, const Json::Value& field, int64_t start);

inline int kindOf(const Json::Value& record) { return static_cast<int>(numberOf(record["type"])); }

// How many seconds the game's clock may be ahead of the server's.
constexpr int64_t kClockSlack = 2;

inline bool isField(const Json::Value& record) { return isField(kindOf(record)); }
inline bool isCookTable(const Json::Value& record) { return isCookTable(kindOf(record)); }
inline bool isKeepTable(const Json::Value& record) { return isKeepTable(kindOf(record)); }
inline bool isTile(const Json::Value& record) { return isTile(kindOf(record)); }
