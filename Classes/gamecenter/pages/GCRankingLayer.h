// The second tab of the community: rankings of this week, among friends and of all time.
#pragma once

#include <vector>

#include "engine/ui/Menu.h"
#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCList.h"

class GCRankingNode : public Node {
 public:
  bool Init(const GCRankingInfo& row);
};

class GCRankingLayer : public GCTabLayer {
 public:
  static GCRankingLayer* Layer();
  bool Init();
  void Active() override;
  void ReqMore();

 private:
  void show(int category, int scope);
  void add(std::vector<GCRankingInfo> rows, const std::vector<GCRankingInfo>& own);
  std::vector<Ptr<ToggleItem>> categories_, scopes_;
  Ptr<GCListLayer<GCRankingNode, GCMoreNode<GCRankingLayer>, GCRankingInfo>> list_;
  int category_ = 0, ranked_ = 0;
};
