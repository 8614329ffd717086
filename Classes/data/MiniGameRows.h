// Boards, prices and prizes of the mini-games.
#pragma once

#include "data/DBData.h"

constexpr int bingoRecordNo(int board, int cellOrLine) { return board * 10000 + cellOrLine; }

// Base for tables with several rows per board. The number starts as the board number alone, which
// those rows share, so finish() has to make it unique before the record enters a DataTable.
class BoardRow : public DBData {
 public:
  static constexpr const char* kKey = "board_no";

 protected:
  // Must run only once per record, because it reads the board number from the field it overwrites.
  // A second call would turn 30012 into 300120012.
  void addToNo(int cellOrLine) { no_ = bingoRecordNo(no_, cellOrLine); }
};

#define BINGO_REWARD_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "bingo_no", getBingoNo)       \
  COLUMN(Int, "reward_type", getRewardType) \
  COLUMN(Int, "reward_value", getRewardValue)
// finish() depends on bingo_no, so the columns have to be read before it is called.
class MiniBingoBingoRewardData : public BoardRow {
  DATA_RECORD(BINGO_REWARD_COLUMNS)
  void finish() { addToNo(getBingoNo()); }
};

#define BINGO_BOARD_COLUMNS(COLUMN, GROUP)  \
  COLUMN(Int, "board_index", getBoardIndex) \
  COLUMN(Int, "fish_no", getFishiNo)        \
  COLUMN(Int, "fish_color", getFishColor)   \
  COLUMN(Int, "reward_type", getRewardType) \
  COLUMN(Int, "reward_value", getRewardValue)
class MiniBingoBoardData : public BoardRow {
  DATA_RECORD(BINGO_BOARD_COLUMNS)
  void finish() { addToNo(getBoardIndex()); }
};

#define BINGO_BOARD_REWARD_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "reward_type", getRewardType)       \
  COLUMN(Int, "reward_no", getRewardNo)           \
  COLUMN(Int, "reward_value", getRewardValue)
// Derives from DBData directly and has no finish(), so its number remains the plain board number
// and a DataTable keeps one record per board.
class MiniBingoBoardRewardData : public DBData {
  DATA_RECORD(BINGO_BOARD_REWARD_COLUMNS)
  static constexpr const char* kKey = "board_no";
};

#define BINGO_COST_COLUMNS(COLUMN, GROUP)           \
  COLUMN(Int, "color_help", getColorHelp)           \
  COLUMN(Int, "number_help", getNumberHelp)         \
  COLUMN(Int, "collection_play", getCollectionPlay) \
  COLUMN(Int, "coupon_play", getCouponPlay)
class MiniBingoCostData : public DBData {
  DATA_RECORD(BINGO_COST_COLUMNS)
};

#define GACHA_REWARD_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "egg_type", getEggType)       \
  COLUMN(Int, "order_no", getOrderNo)       \
  COLUMN(Int, "reward_type", getRewardType) \
  COLUMN(Int, "reward_no", getRewardNo)     \
  COLUMN(Int, "reward_value", getRewardValue)
class MiniGachaRewardData : public DBData {
  DATA_RECORD(GACHA_REWARD_COLUMNS)
};

// Rows about the treasure islands and the roulette, which DataManager::runQueryShipData and the functions
// after it read.
struct TreaSureShipData {
  int no = 0;
  std::string animation;
};
struct TreaSureShipSmallSpotData {
  int no = 0, spot = 0, spotOrder = 0, x = 0, y = 0;
};
struct TreaSureShipBigSpotData {
  int no = 0, spot = 0, shipNo = 0;
};
struct TreaSureIlandData {
  int no = 0, spot = 0, x = 0, y = 0;
  std::string animation;
};
struct RouletteData {
  int sectorNo = 0, startAngle = 0, endAngle = 0;
};
