// The third tab of the player's own page: a list of conversations. A tap on a row opens its messages.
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
  void askAboutPartner(int text, void (GCMessagePartnerNode::*yes)(Node*));
  GCMessageInfo partner_;
  Ptr<MenuItem> block_, unblock_;
  Ptr<Node> newMark_;
};

// A scroll view in which a touch opens a row even if it lasts long or the finger slips a little.
class GCMessagePartnerView : public ScrollViewEx<GCMessagePartnerNode> {
 protected:
  bool isTap(const Touch& touch, bool dragged, float seconds) const override;
};

class GCMessagePartnerListLayer : public GCTabLayer {
 public:
  static GCMessagePartnerListLayer* Layer();
  bool Init();
  void Active() override;
  void Clear() override { list_->Clear(); }
  void ReqMore() { requestPartners(list_->LastIndex(), kPage); }
  void ReqRefresh();

  void Deleted(GCMessagePartnerNode* row);
  void DialogClosed(bool written);
  void MarkBlock(const std::string& id, bool blocked);
  void UpdateNewState();
  void ShowRejectList(Node* sender);

 private:
  static constexpr int kPage = 20;
  void requestPartners(int index, int count);
  Ptr<GCListLayer<GCMessagePartnerNode, GCMoreNode<GCMessagePartnerListLayer>, GCMessageInfo,
                  GCMessagePartnerView>>
      list_;
};
