// Reports events to the analytics service.
#pragma once

#include <cstdint>

class AdBrixController {
 public:
  static void agreeTryTime();
  static void agreeCompleteTime();
  static void levelTime(int level);
  static void buy(int productNo);
  static void giftBuy(int productNo);
  static void immediateCommitRetention(int place);  // 0 farm, 1 restaurant
  static void retention(int kind, int number, int64_t unused, int64_t currency);
  static void bingoRetention();
  static void gachaRetention(int n);
  static void missionRetention();
  static void harvestRetention();
};
