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
  float waited_ = 0;     // how long the layer has waited for the app store, in seconds
  float patience_ = 16;  // how long to wait for the game server's answer, in seconds
};
