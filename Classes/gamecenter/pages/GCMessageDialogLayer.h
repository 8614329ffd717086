// The messages exchanged with one player, the latest at the end.
#pragma once

#include <string>

#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"
#include "gamecenter/widgets/GCPage.h"

struct GCMessagePartner {
  std::string id, nickname, photo;
  bool blocked = false;
};

// One message. Its parts are made when it first comes into sight: there may be hundreds.
class GCMessageDialogNode : public Node {
 public:
  bool Init(const GCMessageListInfo& message);
  void setVisible(bool visible) override;
  void Trans(Node* sender);

 private:
  void build();
  GCMessageListInfo message_;
  bool built_ = false;
};

class GCMessageDialogLayer : public GCPage {
 public:
  using Closed = Callback<void(bool written)>;
  // Asks for the messages, then opens over the page. When nothing opens because the server cannot be reached,
  // the other callback comes.
  static void Open(Node* page, const GCMessagePartner& partner, const Closed& closed,
                   const Callback<void()>& failed = nullptr);
  bool Init(const GCMessagePartner& partner, const Closed& closed);
  void Show(const std::vector<GCMessageListInfo>& messages);

  void Write(Node* sender);
  void Block(Node* sender);
  void Unblock(Node* sender);
  void ConfirmBlock(Node* sender);
  void ConfirmUnblock(Node* sender);
  void Close(Node* sender) override;

 private:
  void ReqDialog();
  void showBlocked(bool blocked);
  void markBlocked(bool blocked);
  GCMessagePartner partner_;
  Closed closed_;
  bool written_ = false;
  Ptr<MenuItem> block_, unblock_;
  Ptr<GCListLayer<GCMessageDialogNode, GCBaseMoreNode, GCMessageListInfo>> list_;
};
