// A board game: a courier rides along 63 tiles.
#pragma once

#include <functional>

#include "core/CustomSuperAnimNode.h"
#include "engine/ui/ScrollView.h"
#include "ui/SheetUse.h"

class DiceBoard : public Node {
 public:
  static constexpr int kTiles = 63, kLast = kTiles - 1;
  static DiceBoard* create();
  bool init() override;
  static Point getTilePosition(int tile);

  void placePiece(int tile);
  void movePiece(int tile, const std::function<void()>& arrived);
  int getTile() const { return tile_; }
  Node* getPiece() const { return piece_; }

 private:
  void face(int tile);
  void step();
  Ptr<CustomSuperAnimNode> piece_;
  int tile_ = 0, goal_ = 0;
  std::function<void()> arrived_;
};

// Only tests open this screen.
class DiceGame : public ColorLayer {
 public:
  static DiceGame* create(int startTile);
  bool init(int startTile);
  void placePiece(int tile);
  void movePiece(int tile);
  void throwDice(int number) { movePiece(board_->getTile() + number); }
  DiceBoard* getBoard() const { return board_; }
  ScrollView* getView() const { return view_; }

 private:
  void follow(float elapsed);
  FixedSheet sheet_{"images/minigame/dice/dice.plist"};
  Ptr<ScrollView> view_;
  Ptr<DiceBoard> board_;
};
