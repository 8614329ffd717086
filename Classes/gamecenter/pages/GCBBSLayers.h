// The third tab of the community: boards for all players, with posts and replies.
#pragma once

#include <string>
#include <vector>

#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"
#include "gamecenter/widgets/GCPage.h"

class GCBBSMenuLayer : public GCTabLayer {
 public:
  static GCBBSMenuLayer* Layer();
  bool Init();
  void Open(int board);  // `board` may also be one that the menu does not list
};

// The row of a post or a reply.
class GCBBSItemNode : public Node {
 public:
  bool Init(const GCBBSItemInfo& post);
  int GetIndex() const { return post_.idx_message_id; }
  const GCBBSItemInfo& Post() const { return post_; }
  void ShowReplies(int count);
  void Activate();  // opens the replies to a post

 private:
  void askToDelete();
  void requestDelete();
  GCBBSItemInfo post_;
  Ptr<Label> replies_;
};

class GCBBSPage : public GCPage {
 public:
  virtual void ReqMore() = 0;
  virtual void Deleted(GCBBSItemNode* row) = 0;
  int GetBoard() const { return board_; }

 protected:
  static constexpr int kPage = 20;
  bool build(int board);
  void write();
  virtual int answeredPost() const { return 0; }  // the post that `write` replies to; 0: a new post
  virtual void reload() = 0;

 private:
  int board_ = 0;
};

class GCBBSListLayer : public GCBBSPage {
 public:
  static GCBBSListLayer* Layer(int board);
  bool Init(int board);
  void onEnter() override;
  void ReqMore() override;
  void Deleted(GCBBSItemNode* row) override;
  void OpenReplies(const GCBBSItemInfo& post);
  void ShowReplies(const GCBBSItemInfo& post);  // updates the number of replies in the post's row
  void reload() override { requestPosts(0, kPage); }

 private:
  void requestPosts(int index, int count);
  void chooseLanguage();
  void saveLanguage(int language);
  void choosePosts();
  void showPosts(int whose);
  Ptr<GCListLayerEx<GCBBSItemNode, GCMoreNode<GCBBSPage>, GCBBSItemInfo>> list_;
  std::vector<Ptr<MenuItem>> choices_;
  int whose_ = 0;
};

class GCBBSReplyListLayer : public GCBBSPage {
 public:
  static GCBBSReplyListLayer* Layer(const GCBBSItemInfo& post, int board);
  bool Init(const GCBBSItemInfo& post, int board);
  void onEnter() override;
  void ReqMore() override;
  void Deleted(GCBBSItemNode* row) override;

 protected:
  int answeredPost() const override { return post_.idx_message_id; }
  void reload() override { requestReplies(0); }

 private:
  void requestReplies(int index);
  GCBBSItemInfo post_;
  Ptr<GCListLayer<GCBBSItemNode, GCMoreNode<GCBBSPage>, GCBBSItemInfo>> list_;
};
