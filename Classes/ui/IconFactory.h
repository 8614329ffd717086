// Makes particle effects, and icons for the records of the design data.
#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"

// `no` is the number of the record whose icon is wanted. The functions return null if the picture is missing.
class IconFactory {
 public:
  static void preloadFixedObjectIcon();  // loads the sheets that createFixedObjectIcon needs
  static Sprite* createFixedObjectIcon(int no, float scale);
  static Sprite* createAreaExpandIcon(int no, float scale);
  static Sprite* createCollectionIcon(int no, float scale);
  static Sprite* createChargeIcon(int no, float scale);
  enum { kGold = 100, kCoupons = 200 };  // for createChargeIcon: a picture of gold or coupons
  static Sprite* createFoodIcon(int no, float scale);
  static Sprite* createEmptyFoodIcon(int no, float scale);
  static Sprite* createItemIcon(int no, float scale);
  static Sprite* createMaterialIconByType(int type, float scale);
  static Sprite* createMaterialIcon(int no, float scale);
  static Sprite* createMissionIcon(int no, float scale);
  static Sprite* createDailySubMissionIcon(int no, float scale);
};

class ParticleFactory {
 public:
  enum Effect : int {
    kCare,
    kCareEnd,
    kCrew,
    kCrewEnd,
    kHarvest,
    kPartHarvest,
    kFoodHarvest,
    kXp,
    kGold,
    kCoupon,
    kCouponsSpent
  };
  static ParticleSystem* create(int effect);
};
