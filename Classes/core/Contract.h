// Numbers that the game, its server and the design data have in common.
#pragma once

// The field "result" of an answer. Each request has further results of its own.
struct Result {
  enum : int { Ok = 1, SystemCheck = 96, DataUpdate, AppUpdate, LoggedOut };
};

// The field "confirm_type": how a player signed in. kConfirmGameService stands for every service
// without a value of its own.
enum ConfirmType { kConfirmNone, kConfirmGoogle, kConfirmGameService, kConfirmFacebook };

// The field "server_state" of a game server.
enum class ServerState { Open, NoNewPlayers, Closed };

// The field "from" of login.php and visit_user.php.
struct LoadKind {
  enum : int { Start = 1, Refresh };
};

struct UserType {
  enum : int { Player = 1, Guest, Promotion };
};

// The field "relation" of another player. Friend: each has the other on the list.
struct Relation {
  enum : int { Following = 1, Follower, Friend };
};

// How the player pays for an object or an area ("costType").
struct CostType {
  enum : int { Gold, Coupons };
};

// What a present, a promotion code or a complete collection brings.
struct GiftType {
  enum : int { Gold = 1, Coupons, Object };
};

struct MissionNo {
  enum : int { First = 1001, Restaurant = 1005 };  // mission 1005 opens the restaurant
};

// How many places a profile can name. The last one, "Elsewhere", is that of players who have chosen none.
constexpr int kPlaces = 191, kElsewhere = kPlaces - 1;

constexpr int kCharmCollection = 0;  // the number of the collection whose items are the charms

// The greatest lengths of what players write, in characters.
constexpr int kLongestNickname = 10, kLongestPost = 100, kLongestMessage = 120;
