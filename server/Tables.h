// The tables of "server.db".
#pragma once

#include <iterator>

// Each step converts a file to the next version. With every change of the tables, add one at the end.
inline constexpr const char* kSteps[] = {
    R"(
DROP INDEX accounts_made;
ALTER TABLE accounts DROP COLUMN made_from;
ALTER TABLE accounts DROP COLUMN made_time;
ALTER TABLE accounts DROP COLUMN login_time;
ALTER TABLE accounts RENAME COLUMN login_from TO device;
UPDATE accounts SET device = '';
DROP TABLE openings;
DROP TABLE proven_ids;
DROP TABLE parted;
DROP TRIGGER friends_more;
DROP TRIGGER friends_less;
DROP INDEX players_created;
ALTER TABLE players DROP COLUMN friend_count;
ALTER TABLE players DROP COLUMN key_before;
ALTER TABLE players DROP COLUMN left_in;
DELETE FROM links WHERE is_claim = 1;
ALTER TABLE links DROP COLUMN is_claim;
ALTER TABLE friends DROP COLUMN is_chosen;
ALTER TABLE things DROP COLUMN crew_missed;
DELETE FROM helps WHERE kind = 2;
DROP INDEX answers_player;
DROP INDEX messages_sent;
DELETE FROM deeds WHERE deed IN ('VISITED', 'CARES_ON', 'CREWS_ON', 'WAGES_ON', 'CARED_ON', 'CALLED_BACK', 'HELPED_BY');
DELETE FROM settings WHERE name = 'luck_secret';
)",
    R"(
ALTER TABLE stock ADD COLUMN message TEXT NOT NULL DEFAULT '';
)",
    "-- Nicknames are compared without Arabic accents.\n",
};
inline constexpr int kOldestVersion = 24;  // the first step begins with it
inline constexpr int kTablesVersion = kOldestVersion + std::size(kSteps);

inline constexpr char kTables[] = R"(
-- Accounts and players

CREATE TABLE accounts (
  account_id TEXT PRIMARY KEY,
  server_num INTEGER NOT NULL DEFAULT 0,   -- the game server on which the account plays
  state INTEGER NOT NULL DEFAULT 0,        -- 0: open; 1 and 2: barred, each with its own text for the player
  with_reason INTEGER NOT NULL DEFAULT 0,  -- 0: open; 1: closed by the player; above 1: by the operator
  device TEXT NOT NULL DEFAULT ''          -- the device on which the account was made
);

CREATE TABLE links (  -- platform ids that open an account
  confirm_type INTEGER NOT NULL,  -- 1 and 2 game services, 3 social network
  confirm_id TEXT NOT NULL,
  account_id TEXT NOT NULL REFERENCES accounts,
  PRIMARY KEY (confirm_type, confirm_id)
) WITHOUT ROWID;
CREATE INDEX links_account ON links (account_id);

CREATE TABLE players (  -- an account can have one player on each game server
  user_id INTEGER PRIMARY KEY AUTOINCREMENT,
  account_id TEXT NOT NULL REFERENCES accounts,
  server_num INTEGER NOT NULL,
  created INTEGER NOT NULL,
  signed_up INTEGER NOT NULL DEFAULT 0,    -- 1 after the player has entered the game
  user_key TEXT NOT NULL DEFAULT '',       -- the session key of the latest game login
  -- login_key: the "key" sent with the login that opened the session. The same "key" gets the same session.
  login_key TEXT NOT NULL DEFAULT '',
  last_login INTEGER NOT NULL DEFAULT 0,
  user_type INTEGER NOT NULL DEFAULT 1,    -- a UserType of core/Contract.h
  neighbour INTEGER NOT NULL DEFAULT 0,    -- above 0: the number of a neighbour, whom the server plays
  nickname TEXT NOT NULL DEFAULT '',
  looks TEXT NOT NULL DEFAULT '',          -- looksOf(nickname): the same for names that look alike
  user_sex INTEGER NOT NULL DEFAULT 0,
  user_age INTEGER NOT NULL DEFAULT 0,
  user_state TEXT NOT NULL DEFAULT '',
  user_area TEXT NOT NULL DEFAULT '',
  nation_type INTEGER NOT NULL DEFAULT 0,
  language_type INTEGER NOT NULL DEFAULT 0,
  photo TEXT NOT NULL DEFAULT '',
  pushid TEXT NOT NULL DEFAULT '',
  push_type INTEGER NOT NULL DEFAULT 0,
  gold INTEGER NOT NULL DEFAULT 0,
  coupon INTEGER NOT NULL DEFAULT 0,
  xp INTEGER NOT NULL DEFAULT 0,
  level INTEGER NOT NULL DEFAULT 1,
  farm_level INTEGER NOT NULL DEFAULT 1,
  store_level INTEGER NOT NULL DEFAULT 1,
  material1 INTEGER NOT NULL DEFAULT 0,
  material2 INTEGER NOT NULL DEFAULT 0,
  material3 INTEGER NOT NULL DEFAULT 0,
  material4 INTEGER NOT NULL DEFAULT 0,
  batch_count INTEGER NOT NULL DEFAULT 0,
  day INTEGER NOT NULL DEFAULT 0,          -- the last day on which the player played
  days INTEGER NOT NULL DEFAULT 0,         -- the number of the latest daily bonus; 0: none
  guests_time INTEGER NOT NULL DEFAULT 0,  -- new sales are counted only for guests who come after this time
  -- bonus_time: when the player last took a thing's present or placed a thing that gives presents; at first,
  -- when the player entered the game
  bonus_time INTEGER NOT NULL DEFAULT 0,
  rating_time INTEGER NOT NULL DEFAULT 0,  -- the game does not ask the player to rate it before this time
  offer_time INTEGER NOT NULL DEFAULT 0,   -- neighbours do not offer the player help before this time
  luck INTEGER NOT NULL DEFAULT 0,         -- how many random numbers the player has drawn
  UNIQUE (account_id, server_num)
);
INSERT INTO sqlite_sequence VALUES ('players', 100000);  -- so that ids have six digits
CREATE INDEX players_looks ON players (looks);
CREATE INDEX players_neighbour ON players (neighbour) WHERE neighbour > 0;
CREATE INDEX players_active ON players (last_login);

CREATE TABLE photos (name TEXT PRIMARY KEY, picture TEXT NOT NULL);

CREATE TABLE push_options (
  user_id INTEGER NOT NULL REFERENCES players,
  push_no INTEGER NOT NULL,
  push_state INTEGER NOT NULL,
  PRIMARY KEY (user_id, push_no)
) WITHOUT ROWID;

-- What players own

CREATE TABLE things (  -- all that stands on farms and in restaurants
  object_key INTEGER PRIMARY KEY AUTOINCREMENT,
  user_id INTEGER NOT NULL REFERENCES players,
  object_no INTEGER NOT NULL,
  x INTEGER NOT NULL,  -- x and y: the largest coordinates of the tiles that the thing covers
  y INTEGER NOT NULL,
  direction INTEGER NOT NULL DEFAULT 0,
  installed INTEGER NOT NULL DEFAULT 1,     -- 0 while it is being built
  start_time INTEGER NOT NULL DEFAULT 0,
  end_time INTEGER NOT NULL DEFAULT 0,      -- when the crop or dish is ready; 0: there is none
  goods_no INTEGER NOT NULL DEFAULT 0,      -- the dish on a keep table
  goods_count INTEGER NOT NULL DEFAULT 0,
  sales_volume INTEGER NOT NULL DEFAULT 0,  -- servings sold since the player last collected the income
  tip_count INTEGER NOT NULL DEFAULT 0,
  present_time INTEGER NOT NULL DEFAULT 0,  -- when the wait for the thing's next present began
  message TEXT NOT NULL DEFAULT ''
);
CREATE INDEX things_user ON things (user_id, object_no);

CREATE TABLE stock (  -- objects in the storage, and items
  user_id INTEGER NOT NULL REFERENCES players,
  item_type INTEGER NOT NULL,  -- 0 objects, 2 items
  item_no INTEGER NOT NULL,
  count INTEGER NOT NULL,
  message TEXT NOT NULL DEFAULT '',  -- the text of the message board that was stored last
  PRIMARY KEY (user_id, item_type, item_no)
) WITHOUT ROWID;

CREATE TABLE unlocked (
  user_id INTEGER NOT NULL REFERENCES players,
  object_no INTEGER NOT NULL,
  PRIMARY KEY (user_id, object_no)
) WITHOUT ROWID;

CREATE TABLE courses (
  user_id INTEGER NOT NULL REFERENCES players,
  course INTEGER NOT NULL,     -- 0 main dishes, 1 side dishes, 2 drinks
  fed_until INTEGER NOT NULL,  -- guests who came until this time have bought a serving of the course
  PRIMARY KEY (user_id, course)
) WITHOUT ROWID;

CREATE TABLE orders (  -- purchases for money
  order_id TEXT PRIMARY KEY,
  user_id INTEGER NOT NULL REFERENCES players,
  item_id INTEGER NOT NULL,
  gold INTEGER NOT NULL,
  coupon INTEGER NOT NULL,
  time INTEGER NOT NULL
);

-- What players do

CREATE TABLE deeds (  -- how often a player has done something
  user_id INTEGER NOT NULL REFERENCES players,
  deed TEXT NOT NULL,
  target INTEGER NOT NULL,  -- a dish, a day or the like; 0: the sum of all; below 0: the sum of a week
  count INTEGER NOT NULL,
  PRIMARY KEY (user_id, deed, target)
) WITHOUT ROWID;
CREATE INDEX deeds_ranked ON deeds (deed, target, count);

CREATE TABLE missions (
  user_id INTEGER NOT NULL REFERENCES players,
  mission_no INTEGER NOT NULL,
  state INTEGER NOT NULL DEFAULT 0,        -- 0 new, 1 running, 2 finished by paying, 3 rewarded
  done_before INTEGER NOT NULL DEFAULT 0,  -- progress when the mission came
  PRIMARY KEY (user_id, mission_no)
) WITHOUT ROWID;

CREATE TABLE tasks (
  user_id INTEGER NOT NULL REFERENCES players,
  kind INTEGER NOT NULL,    -- 0 task of the day, 1 festival
  period INTEGER NOT NULL,  -- the number of the day or week
  no INTEGER NOT NULL,
  state INTEGER NOT NULL,   -- 0 new, 1 running, 2 rewarded
  done_before INTEGER NOT NULL,
  level INTEGER NOT NULL,   -- the player's level when the task began
  PRIMARY KEY (user_id, kind, period, no)
) WITHOUT ROWID;

CREATE TABLE awards (
  user_id INTEGER NOT NULL REFERENCES players,
  award_no INTEGER NOT NULL,
  level INTEGER NOT NULL,  -- how many of the award's four medals the player has
  PRIMARY KEY (user_id, award_no)
) WITHOUT ROWID;

CREATE TABLE redeemed (  -- promotion codes that a player has used
  user_id INTEGER NOT NULL REFERENCES players,
  no INTEGER NOT NULL,
  PRIMARY KEY (user_id, no)
) WITHOUT ROWID;

CREATE TABLE share_rewards (
  user_id INTEGER NOT NULL REFERENCES players,
  reward_no INTEGER NOT NULL,
  PRIMARY KEY (user_id, reward_no)
) WITHOUT ROWID;

CREATE TABLE answers (  -- recent answers, in case the game repeats a request
  user_id INTEGER NOT NULL REFERENCES players,
  endpoint TEXT NOT NULL,
  key TEXT NOT NULL,
  answer TEXT NOT NULL,
  time INTEGER NOT NULL,
  PRIMARY KEY (user_id, endpoint, key)
) WITHOUT ROWID;
CREATE INDEX answers_time ON answers (time);

-- What players do together

CREATE TABLE friends (  -- two rows for each friendship
  user_id INTEGER NOT NULL REFERENCES players,
  buddy_id INTEGER NOT NULL REFERENCES players,
  visited INTEGER NOT NULL DEFAULT 0,    -- when the player last visited the buddy
  since INTEGER NOT NULL DEFAULT 0,
  -- is_new: 1 for a new buddy, until the game asks for new buddies; then the time of that request
  is_new INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (user_id, buddy_id)
) WITHOUT ROWID;

CREATE TABLE helps (  -- players' help for each other, also while it is only offered
  help_no INTEGER PRIMARY KEY,
  kind INTEGER NOT NULL,  -- 0 care for a field, 1 a crew at a stove
  owner_id INTEGER NOT NULL REFERENCES players,
  helper_id INTEGER NOT NULL REFERENCES players,
  object_key INTEGER NOT NULL,
  object_no INTEGER NOT NULL,
  asked INTEGER NOT NULL,
  start_time INTEGER NOT NULL DEFAULT 0,  -- 0 until the owner accepts
  end_time INTEGER NOT NULL               -- when the offer or the work ends
);
CREATE INDEX helps_object ON helps (object_key);
CREATE INDEX helps_helper ON helps (helper_id);
CREATE INDEX helps_owner ON helps (owner_id, kind, end_time);

CREATE TABLE cares (  -- when a player last offered care to a friend: the next offer has to wait
  helper_id INTEGER NOT NULL REFERENCES players,
  owner_id INTEGER NOT NULL REFERENCES players,
  time INTEGER NOT NULL,
  PRIMARY KEY (helper_id, owner_id)
) WITHOUT ROWID;

CREATE TABLE news (
  news_no INTEGER PRIMARY KEY,
  user_id INTEGER NOT NULL REFERENCES players,
  kind INTEGER NOT NULL,  -- 0 gift, 1 crew paid, 2 crew sent home
  told INTEGER NOT NULL DEFAULT 0,
  other_id TEXT NOT NULL,
  nickname TEXT NOT NULL,
  msg_type INTEGER NOT NULL DEFAULT 0,  -- 1: from the operator
  title TEXT NOT NULL DEFAULT '',
  msg TEXT NOT NULL DEFAULT '',
  type INTEGER NOT NULL DEFAULT 0,      -- what a gift brings: 1 gold, 2 coupons, 3 objects
  object_no INTEGER NOT NULL DEFAULT 0,
  count INTEGER NOT NULL DEFAULT 0,
  xp INTEGER NOT NULL DEFAULT 0,
  gold INTEGER NOT NULL DEFAULT 0,
  time INTEGER NOT NULL
);
CREATE INDEX news_user ON news (user_id, told);

CREATE TABLE messages (
  idx_message_id INTEGER PRIMARY KEY,
  from_id INTEGER NOT NULL REFERENCES players,
  to_id INTEGER NOT NULL REFERENCES players,
  msg_content TEXT NOT NULL,
  time INTEGER NOT NULL,
  msg_isread INTEGER NOT NULL DEFAULT 0,
  from_gone INTEGER NOT NULL DEFAULT 0,  -- 1: the sender has deleted the message
  to_gone INTEGER NOT NULL DEFAULT 0     -- 1: the receiver has deleted the message
);
CREATE INDEX messages_to ON messages (to_id, msg_isread);
CREATE INDEX messages_from ON messages (from_id, to_id);

CREATE TABLE posts (  -- what visitors have written on players' boards
  idx_visitor INTEGER PRIMARY KEY AUTOINCREMENT,
  owner_id INTEGER NOT NULL REFERENCES players,
  writer_id INTEGER NOT NULL REFERENCES players,
  text TEXT NOT NULL,
  time INTEGER NOT NULL,
  visit_isread INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX posts_owner ON posts (owner_id, idx_visitor);
CREATE INDEX posts_writer ON posts (writer_id, time);
CREATE INDEX posts_unread ON posts (owner_id) WHERE visit_isread = 0;

CREATE TABLE topics (  -- topics on the boards for everybody, and replies to them
  no INTEGER PRIMARY KEY AUTOINCREMENT,
  board INTEGER NOT NULL,
  answers INTEGER NOT NULL,  -- the topic to which this text replies; 0 for a topic
  writer_id INTEGER NOT NULL REFERENCES players,
  text TEXT NOT NULL,
  language INTEGER NOT NULL,
  time INTEGER NOT NULL
);
CREATE INDEX topics_board ON topics (board, answers, no);
CREATE INDEX topics_language ON topics (board, answers, language, no);
CREATE INDEX topics_answers ON topics (answers, no);
CREATE INDEX topics_writer ON topics (writer_id, time);

CREATE TABLE blocks (
  block_no INTEGER PRIMARY KEY AUTOINCREMENT,
  user_id INTEGER NOT NULL REFERENCES players,
  other_id INTEGER NOT NULL REFERENCES players,
  kind INTEGER NOT NULL,  -- what the other may not do: 0 write on the board, 1 send messages
  UNIQUE (user_id, kind, other_id)
);

CREATE TABLE visits (
  user_id INTEGER NOT NULL REFERENCES players,  -- the owner of the restaurant
  visitor_id INTEGER NOT NULL REFERENCES players,
  day INTEGER NOT NULL,
  PRIMARY KEY (user_id, day, visitor_id)
) WITHOUT ROWID;

CREATE TABLE invitations (  -- sent to friends on the player's platform
  user_id INTEGER NOT NULL REFERENCES players,
  friend TEXT NOT NULL,
  day INTEGER NOT NULL
);
CREATE INDEX invitations_user ON invitations (user_id, friend);

-- Mini-games

CREATE TABLE bingo (
  user_id INTEGER PRIMARY KEY REFERENCES players,
  board_no INTEGER NOT NULL,
  end_time INTEGER NOT NULL,
  cells INTEGER NOT NULL  -- one bit for each cell; 1: the player has caught the cell's fish
);

CREATE TABLE egg_machines (  -- the eggs that are left in each player's machine
  user_id INTEGER PRIMARY KEY REFERENCES players,
  machine_no INTEGER NOT NULL,
  white INTEGER NOT NULL,
  silver INTEGER NOT NULL,
  gold INTEGER NOT NULL
);

CREATE TABLE egg_winners (
  winner_no INTEGER PRIMARY KEY,
  user_id INTEGER NOT NULL REFERENCES players,
  egg_index INTEGER NOT NULL,
  object_no INTEGER NOT NULL
);

CREATE TABLE voyages (  -- each player's ship among the treasure islands
  user_id INTEGER PRIMARY KEY REFERENCES players,
  spot INTEGER NOT NULL DEFAULT 0,        -- where the ship lies or, under sail, where it came from
  state INTEGER NOT NULL DEFAULT 1,       -- 1 ready, 2 sailing, 3 at a closed box, 4 after the last island
  whole_time INTEGER NOT NULL DEFAULT 0,  -- how many seconds the present voyage takes
  end_time INTEGER NOT NULL DEFAULT 0,    -- when the ship arrives or, in state 4, may sail again
  merchant INTEGER NOT NULL DEFAULT 0     -- 1: the merchant offers a trade
);

CREATE TABLE roulette (
  user_id INTEGER PRIMARY KEY REFERENCES players,
  next_time INTEGER NOT NULL
);

CREATE TABLE settings (name TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;  -- set by the operator
)";
