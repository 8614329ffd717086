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

  void TryConsume(float);  // sends the next purchase when the store is ready, or after 10 seconds
  void ProcessFrontPurchase();
  void OnReceive(const HttpResponse& response);
  void ConsumePurchase();
  static bool isEndPurchaseRefreshInven();

 private:
  std::deque<PurchaseInfo> queue_;
  PurchaseInfo current_;
  float waited_ = 0;     // seconds spent waiting for the store
  float patience_ = 16;  // seconds to wait for an answer of the server
};
