// The second tab of a player's page: the board on which visitors write.
#pragma once

#include <string>

#include "engine/graphics/Label.h"
#include "engine/ui/Menu.h"
#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"

class GCBoardCommentNode : public Node {
 public:
  bool Init(const GCBoardComment& post);
  int GetIndex() const { return post_.idx_visitor; }
  const std::string& WriterID() const { return post_.user_id; }
  void ShowBlocked(bool blocked);

  void Trans(Node* sender);
  void Delete(Node* sender);
  void Block(Node* sender);
  void Unblock(Node* sender);
  void ConfirmDelete(Node* sender);
  void ConfirmBlock(Node* sender);
  void ConfirmUnblock(Node* sender);

 private:
  GCBoardComment post_;
  Ptr<MenuItem> block_, unblock_;
};

class GCBoardListLayer : public GCTabLayer {
 public:
  static GCBoardListLayer* Layer();
  bool Init();
  void Active() override;
  void Clear() override;
  void ReqRefreshList() { requestPosts(0, kPage); }
  void ReqMore() { requestPosts(list_->LastIndex(), kPage); }

  void ShowBlockList(Node* sender);
  void Write(Node* sender);
  // Shows the button "Unblock" (if `blocked`) or "Block" in all posts of this writer.
  void MarkBlock(const std::string& writerId, bool blocked);
  void Deleted(GCBoardCommentNode* row);

 private:
  static constexpr int kPage = 20;
  void requestPosts(int index, int count);
  Ptr<GCListLayer<GCBoardCommentNode, GCMoreNode<GCBoardListLayer>, GCBoardComment>> list_;
  Ptr<MenuItem> blockList_, write_;
  Ptr<Label> heading_;
  bool needsLoad_ = true;
};
