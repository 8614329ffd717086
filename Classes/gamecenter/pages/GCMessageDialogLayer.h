// The messages exchanged with one player, the latest at the bottom.
#pragma once

#include <string>

#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"
#include "gamecenter/widgets/GCPage.h"

struct GCMessagePartner {
  std::string id, nickname, photo;
  bool blocked = false;
};

class GCMessageDialogNode : public Node {
 public:
  bool Init(const GCMessageListInfo& message);
  void Trans(Node* sender);

 private:
  GCMessageListInfo message_;
};

class GCMessageDialogLayer : public GCPage {
 public:
  using Closed = Callback<void(bool written)>;
  // Requests the messages, then opens the dialog over `page`. Without an answer, `failed` is called instead.
  static void Open(Node* page, const GCMessagePartner& partner, const Closed& closed,
                   const Callback<void()>& failed = nullptr);
  bool Init(const GCMessagePartner& partner, const Closed& closed);
  void Show(const std::vector<GCMessageListInfo>& messages);
  void ReqDialog();

  void Write(Node* sender);
  void Block(Node* sender);
  void Unblock(Node* sender);
  void ConfirmBlock(Node* sender);
  void ConfirmUnblock(Node* sender);
  void Close(Node* sender) override;

 private:
  void showBlocked(bool blocked);
  void markBlocked(bool blocked);
  GCMessagePartner partner_;
  Closed closed_;
  bool written_ = false;
  Ptr<MenuItem> block_, unblock_;
  Ptr<GCListLayer<GCMessageDialogNode, GCBaseMoreNode, GCMessageListInfo>> list_;
};
