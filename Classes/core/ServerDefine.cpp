#include "core/ServerDefine.h"

ServerDefine& ServerDefine::Instance() {
  static ServerDefine define;
  return define;
}

void ServerDefine::set(bool buyCoupon, int careTime, int batchCost, int batchCount, int batchHelpCost,
                       int batchHelpCount, int sellSaveTime, int minSalesSettlement, int weather,
                       bool promotion, bool tnkAd, bool tapJoyAd, bool facebookShare,
                       int64_t differenceServerTime) {
  buyCoupon_ = buyCoupon;
  careTime_ = careTime;
  batchCost_ = batchCost;
  batchCount_ = batchCount;
  batchHelpCost_ = batchHelpCost;
  batchHelpCount_ = batchHelpCount;
  sellSaveTime_ = sellSaveTime;
  minSalesSettlement_ = minSalesSettlement;
  weather_ = weather;
  promotion_ = promotion;
  tnkAd_ = tnkAd;
  tapJoyAd_ = tapJoyAd;
  facebookShare_ = facebookShare;
  differenceServerTime_ = differenceServerTime;
}

void ServerDefine::setOld(bool promotionOrla, bool promotionQuiz) {
  promotionOrla_ = promotionOrla;
  promotionQuiz_ = promotionQuiz;
}
