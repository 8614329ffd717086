// Tells the game server about purchases that were paid but not yet credited, then starts the game.
#pragma once

#include <deque>

#include "data/Purchase.h"
#include "engine/scene/Layer.h"
#include "engine/services/Http.h"

class GCCompletePurchaseLayer : public Layer {
 public:
  static ::Layer* Layer(const std::vector<PurchaseInfo>& purchases);
  bool Init(const std::vector<PurchaseInfo>& purchases);

  void TryConsume(float);
  void ProcessFrontPurchase();
  void OnReceive(const HttpResponse& response);
  void ConsumePurchase();
  static bool isEndPurchaseRefreshInven();

 private:
  std::deque<PurchaseInfo> queue_;
  PurchaseInfo current_;
  float waited_ = 0;     // for the store, in seconds
  float patience_ = 16;  // for an answer of the server, in seconds
};
