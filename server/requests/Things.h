// What stands on farms and in restaurants, and where something may stand.
#pragma once

#include "Classes/core/ObjectKinds.h"
#include "server/Request.h"

// The fields by which a request names a thing of the player's own, and where something is to stand.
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

// Whether the spot lies within the player's area and nothing else takes it. Things that leave it do not
// count.
bool isFree(Call& call, const Json::Value& record, const Spot& spot, int64_t leaving = 0,
            int64_t alsoLeaving = 0);

// All spots for floor or wall tiles of this size.
std::vector<Spot> tileSpots(Call& call, const Json::Value& record);

// Puts a new thing there and returns its key. A field begins to grow.
int64_t place(Call& call, const Json::Value& record, const Spot& spot, bool installed);

// Ends all help at a thing. Crews that are not done yet hear of it.
void sendHome(Call& call, int64_t key);
// Takes a thing away, and sends home who works there.
void takeAway(Call& call, const Json::Value& thing);

// How many tables there are and how many there may be: by the restaurant itself, and more thanks to the
// staff.
struct TableLimit {
  int64_t count, base, staff;
};
TableLimit cookTables(Call& call);
TableLimit keepTables(Call& call);

// Lets a field grow from a moment on.
void grow(Call& call, const Json::Value& field, int64_t start);

// ObjectKind of a record.
inline int kindOf(const Json::Value& record) { return static_cast<int>(numberOf(record["type"])); }

// Seconds that the game's clock may be ahead. After an early harvest a field grows on from when it was due.
constexpr int64_t kClockSlack = 2;

inline bool isField(const Json::Value& record) { return isField(kindOf(record)); }
inline bool isCookTable(const Json::Value& record) { return isCookTable(kindOf(record)); }
inline bool isKeepTable(const Json::Value& record) { return isKeepTable(kindOf(record)); }
inline bool isTile(const Json::Value& record) { return isTile(kindOf(record)); }
