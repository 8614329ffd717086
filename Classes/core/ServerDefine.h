// Constants and switches that the game server sends with its login answer, and how far its clock is ahead.
#pragma once

#include <cstdint>

class ServerDefine {
 public:
  static ServerDefine& Instance();

  void set(bool buyCoupon, int careTime, int batchCost, int batchCount, int batchHelpCost, int batchHelpCount,
           int sellSaveTime, int minSalesSettlement, int weather, bool promotion, bool tnkAd, bool tapJoyAd,
           bool facebookShare, int64_t differenceServerTime);
  void setOld(bool promotionOrla, bool promotionQuiz);

  bool getIsBuyCouponEnabled() const { return buyCoupon_; }
  int getCareTimeSec() const { return careTime_; }
  int getBatchHarvestFillCost() const { return batchCost_; }
  int getBatchHarvestFillCount() const { return batchCount_; }
  int getBatchHarvestHelpFillCost() const { return batchHelpCost_; }
  int getBatchHarvestHelpFillCount() const { return batchHelpCount_; }
  int getSellSaveTimeSec() const { return sellSaveTime_; }
  int getMinSalesSettlementCount() const { return minSalesSettlement_; }
  int getWeather() const { return weather_; }
  bool getIsPromotionEnabled() const { return promotion_; }
  bool getIsTnkAdEnabled() const { return tnkAd_; }
  bool getIsTapJoyAdEnabled() const { return tapJoyAd_; }
  bool getIsFacebookShareEnabled() const { return facebookShare_; }
  bool getIsOldPromotionEnabledOrla() const { return promotionOrla_; }
  bool getIsOldPromotionEnabledQuiz() const { return promotionQuiz_; }
  int64_t getDiffrenceServerTime() const { return differenceServerTime_; }

 private:
  bool buyCoupon_ = true, promotion_ = false, tnkAd_ = false, tapJoyAd_ = false, facebookShare_ = true;
  bool promotionOrla_ = false, promotionQuiz_ = false;
  int careTime_ = 0, batchCost_ = 0, batchCount_ = 0, batchHelpCost_ = 0, batchHelpCount_ = 0;
  int sellSaveTime_ = 0, minSalesSettlement_ = 0, weather_ = 0;
  int64_t differenceServerTime_ = 0;
};
