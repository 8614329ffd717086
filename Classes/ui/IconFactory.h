// Turns record numbers into small pictures, and effect numbers into particles.
#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"

// Each loads the sheet it needs; null without a record or a picture.
class IconFactory {
 public:
  static void preloadFixedObjectIcon();  // all sheets of placed objects; createFixedObjectIcon loads none
  static Sprite* createFixedObjectIcon(int no, float scale);
  static Sprite* createAreaExpandIcon(int no, float scale);
  static Sprite* createCollectionIcon(int no, float scale);
  static Sprite* createChargeIcon(int no, float scale);
  enum { kGold = 100, kCoupons = 200 };  // for createChargeIcon: a plain picture of each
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
