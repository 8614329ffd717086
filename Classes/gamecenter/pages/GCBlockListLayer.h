// Lists whom the player has blocked from writing on the board or sending messages, with buttons to unblock.
#pragma once

#include <optional>
#include <string>

#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"
#include "gamecenter/widgets/GCPage.h"

struct GCBlockedPlayer {
  GCBlockedPlayer(const GCBoardBlockInfo& row)
      : index(row.idx_visitor_reject), id(row.target_id), nickname(row.nickname), photo(row.user_photo) {}
  GCBlockedPlayer(const GCMessageBlockInfo& row)
      : index(row.idx_reject),
        id(row.buddy_id),
        nickname(row.nickname),
        photo(row.user_photo),
        isSender(true) {}
  int index;
  std::string id, nickname, photo;
  bool isSender = false;  // of messages, not a visitor
};

class GCBlockNode : public Node {
 public:
  bool Init(const GCBlockedPlayer& player);
  int GetIndex() const { return player_->index; }
  void Delete(Node* sender);
  void ConfirmDelete(Node* sender);

 private:
  std::optional<GCBlockedPlayer> player_;
};

class GCBlockListLayer : public GCPage {
 public:
  enum class Of { Board, Messages };
  using Unblocked = Callback<void(const std::string&)>;  // gets the id of the unblocked player
  static GCBlockListLayer* Layer(Of of, const Unblocked& unblocked);
  bool Init(Of of, const Unblocked& unblocked);
  std::string Question() const;  // asked before a player is unblocked
  void ReqMore();
  void ReqUnblock(GCBlockNode* row, const std::string& id);
  void onEnter() override;

 private:
  template <class Request, class Record>
  void requestPlayers();
  void setRowHeight(float height);
  Of of_ = Of::Board;
  Unblocked unblocked_;
  Ptr<GCList2Layer<GCBlockNode, GCMoreNode<GCBlockListLayer>, GCBlockedPlayer>> list_;
};

// The fields of a request that blocks or unblocks a writer on the player's board.
Json::Value GCBoardBlockData(const std::string& writerId);
