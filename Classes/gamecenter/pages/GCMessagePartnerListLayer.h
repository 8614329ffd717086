// The third tab, on the player's own page: with whom there are messages. A tap on a row opens them.
#pragma once

#include <string>

#include "engine/ui/Menu.h"
#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"

class GCMessagePartnerNode : public Node {
 public:
  bool Init(const GCMessageInfo& partner);
  int GetIndex() const { return partner_.idx_message_id; }
  const std::string& ID() const { return partner_.buddy_id; }
  void Activate();
  void ShowBlocked(bool blocked);

  void Block(Node* sender);
  void Unblock(Node* sender);
  void Delete(Node* sender);
  void ConfirmBlock(Node* sender);
  void ConfirmUnblock(Node* sender);
  void ConfirmDelete(Node* sender);

 private:
  void ask(int text, void (GCMessagePartnerNode::*yes)(Node*));
  GCMessageInfo partner_;
  Ptr<MenuItem> block_, unblock_;
  Ptr<Node> newMark_;
};

// Its rows are large: a slow finger opens them too, and one that slips a little.
class GCMessagePartnerView : public ScrollViewEx<GCMessagePartnerNode> {
 protected:
  bool isTap(const Touch& touch, bool dragged, float seconds) const override;
};

class GCMessagePartnerListLayer : public GCTabLayer {
 public:
  static GCMessagePartnerListLayer* Layer();
  bool Init();
  void Active() override;  // always from the server: the latest message stands first
  void Clear() override { list_->Clear(); }
  void ReqMore() { request(list_->LastIndex(), kPage); }
  void ReqRefresh() { request(0, kPage); }

  void Deleted(GCMessagePartnerNode* row);
  void DialogClosed(bool written);
  void MarkBlock(const std::string& id, bool blocked);
  void UpdateNewState();
  void ShowRejectList(Node* sender);

 private:
  static constexpr int kPage = 20;
  void request(int index, int count);
  Ptr<GCListLayer<GCMessagePartnerNode, GCMoreNode<GCMessagePartnerListLayer>, GCMessageInfo,
                  GCMessagePartnerView>>
      list_;
};
