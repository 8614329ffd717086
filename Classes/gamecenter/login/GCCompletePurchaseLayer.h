// Sends purchases that were paid but never credited to the game server again, then starts the game.
#pragma once

#include <deque>

#include "data/Purchase.h"
#include "engine/scene/Layer.h"
#include "engine/services/Http.h"

class GCCompletePurchaseLayer : public Layer {
 public:
  static ::Layer* Layer(const std::vector<PurchaseInfo>& purchases);
  bool Init(const std::vector<PurchaseInfo>& purchases);

  void TryConsume(float);  // waits until the store has finished the last one
  void ProcessFrontPurchase();
  void OnReceive(const HttpResponse& response);
  void ConsumePurchase();
  static bool isEndPurchaseRefreshInven();

 private:
  std::deque<PurchaseInfo> queue_;
  PurchaseInfo current_;
  float waited_ = 0;     // for the store
  float patience_ = 16;  // seconds for an answer
};
