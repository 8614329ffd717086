// The bingo board: 25 fish in a square, and a prize at one end of each of the twelve lines.
#pragma once

#include <vector>

#include "engine/graphics/Label.h"
#include "minigame/MiniGameNote.h"
#include "ui/DrawLayer.h"

// A fish of the bingo, shown as a ball with a number and a colour.
class BingoBall : public Node {
 public:
  static constexpr int kColours = 3;
  static BingoBall* create(int number, int colour, const Prize& prize = {});
  bool init(int number, int colour, const Prize& prize);
  void setCaught(bool caught);
  bool isCaught() const { return caught_; }
  int getNumber() const { return number_; }
  int getColour() const { return colour_; }

 private:
  Ptr<Sprite> picture_;
  int number_ = 0, colour_ = 0;
  bool caught_ = true;
};

class BingoBoard : public Layer {
 public:
  static constexpr int kSide = 5, kCells = kSide * kSide, kLines = 2 * kSide + 2;
  static BingoBoard* create();
  bool init() override;

  void set(int no, const std::vector<int>& caught);  // `caught` lists the cells of caught fish, 1 to 25
  int getNo() const { return no_; }
  void open(int cell);  // marks the fish in this cell (0 to 24) as caught
  int getOpenCount() const;
  std::vector<int> getCaughtNumbers() const;
  std::vector<int> getCaughtColours() const;  // colours with no fish left to catch
  bool isFull() const { return getOpenCount() == kCells; }
  // Lines 0 to 4 are the columns from the left, 5 to 9 the rows from the top, 10 and 11 the diagonals.
  bool isComplete(int line) const;
  Point getCellPosition(int cell) const;
  void setRemainTime(int64_t seconds);

 private:
  void addPrize(int line);
  void markComplete();
  int no_ = 0;
  std::vector<Ptr<BingoBall>> balls_;
  std::vector<Ptr<Node>> marks_;
  Ptr<DrawLayer> lines_;
  Ptr<Node> content_;
  Ptr<Label> time_;
};
