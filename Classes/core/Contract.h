// Numbers that the game, its server and the design data have in common.
#pragma once

// "result" of an answer. From SystemCheck on, a result means the same for every request.
struct Result {
  enum : int { Ok = 1, SystemCheck = 96, DataUpdate, AppUpdate, LoggedOut };
};

// "confirm_type": what has signed a player in. Kakao and the publisher count as the game service.
enum ConfirmType { kConfirmNone, kConfirmGoogle, kConfirmGameService, kConfirmFacebook };

// "server_state" of a game server.
enum class ServerState { Open, NoNewPlayers, Closed };

// "from" of a login or visit: the game is loaded, or comes back to the front.
struct EnteredFrom {
  enum : int { Title = 1, Background };
};

struct UserType {
  enum : int { Player = 1, Guest, Promotion };  // the last are restaurants of the game's own people
};

// What an object or an area costs ("costType").
struct CostType {
  enum : int { Gold, Coupons };
};

// What a present, a code or a collection brings.
struct GiftType {
  enum : int { Gold = 1, Coupons, Object };
};

struct MissionNo {
  enum : int { First = 1001, Restaurant = 1005 };  // the latter opens the restaurant
};

constexpr int kCharmCollection = 0;  // its items pay for mini-games and for help with the harvest

// Characters
constexpr int kLongestNickname = 10, kLongestPost = 100, kLongestMessage = 120;
