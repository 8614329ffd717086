// Constants and switches from the game server, and how many seconds its clock is ahead of the device's.
#pragma once

#include <cstdint>

class ServerDefine {
 public:
  static ServerDefine& Instance();

  struct Values {
    bool buyCoupon = true;
    int careTimeSec = 0;
    int batchHarvestFillCost = 0, batchHarvestFillCount = 0;
    int batchHarvestHelpFillCost = 0, batchHarvestHelpFillCount = 0;
    int sellSaveTimeSec = 0, minSalesSettlementCount = 0;
    int weather = 0;
    bool promotion = false, tnkAd = false, tapJoyAd = false, facebookShare = true;
    int64_t differenceServerTime = 0;
  };
  void set(const Values& values) { values_ = values; }
  void setWeather(int weather) { values_.weather = weather; }
  void setOld(bool promotionOrla, bool promotionQuiz) {
    orla_ = promotionOrla;
    quiz_ = promotionQuiz;
  }

  bool getIsBuyCouponEnabled() const { return values_.buyCoupon; }
  int getCareTimeSec() const { return values_.careTimeSec; }
  int getBatchHarvestFillCost() const { return values_.batchHarvestFillCost; }
  int getBatchHarvestFillCount() const { return values_.batchHarvestFillCount; }
  int getBatchHarvestHelpFillCost() const { return values_.batchHarvestHelpFillCost; }
  int getBatchHarvestHelpFillCount() const { return values_.batchHarvestHelpFillCount; }
  int getSellSaveTimeSec() const { return values_.sellSaveTimeSec; }
  int getMinSalesSettlementCount() const { return values_.minSalesSettlementCount; }
  int getWeather() const { return values_.weather; }
  bool getIsPromotionEnabled() const { return values_.promotion; }
  bool getIsTnkAdEnabled() const { return values_.tnkAd; }
  bool getIsTapJoyAdEnabled() const { return values_.tapJoyAd; }
  bool getIsFacebookShareEnabled() const { return values_.facebookShare; }
  bool getIsOldPromotionEnabledOrla() const { return orla_; }
  bool getIsOldPromotionEnabledQuiz() const { return quiz_; }
  int64_t getDiffrenceServerTime() const { return values_.differenceServerTime; }

 private:
  Values values_;
  bool orla_ = false, quiz_ = false;
};
