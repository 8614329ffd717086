// The numbers at the edge of the screen: gold, coupons, level, materials, pollution and popularity.
// Each of them updates itself when its value changes.
#pragma once

#include <array>

#include "data/User.h"
#include "engine/ui/Menu.h"
#include "ui/Gauge.h"
#include "ui/LabelSprite.h"

class GameUI : public Node {
 public:
  void setEnabled(bool enabled);
  virtual void effect() {}  // makes the icon of gold, coupons or the level sparkle

 protected:
  bool initWithTable(const char* frame, const ItemCallback& tapped);
  void celebrate(Node* icon, int particles);
  Ptr<Menu> menu_;
};

class LoginUserGoldGameUI : public GameUI, public IGoldObserver {
 public:
  static LoginUserGoldGameUI* create();
  LoginUserGoldGameUI() { LoginUser::Instance().attachGold(this); }
  ~LoginUserGoldGameUI() override { LoginUser::Instance().detachGold(this); }
  bool init() override;
  void set(int64_t gold);
  void onGoldUpdate(int64_t gold) override { set(gold); }
  void effect() override;

 private:
  Ptr<Sprite> icon_;
  Ptr<BitmapLabel> number_;
};

class CouponGameUI : public GameUI, public ICouponObserver {
 public:
  ~CouponGameUI() override { user_.detachCoupon(this); }
  using Node::init;
  bool init(const ItemCallback& tapped);
  void set(int64_t coupons);
  void onCouponUpdate(int64_t coupons) override { set(coupons); }
  void effect() override;

 protected:
  explicit CouponGameUI(User& user) : user_(user) { user_.attachCoupon(this); }

 private:
  User& user_;
  Ptr<Sprite> icon_;
  Ptr<BitmapLabel> number_;
};

class LoginUserCouponGameUI : public CouponGameUI {
 public:
  // The picture shows a plus sign, unless `tapped` is null.
  static LoginUserCouponGameUI* create(const ItemCallback& tapped);
  LoginUserCouponGameUI() : CouponGameUI(LoginUser::Instance()) {}
};

// The coupons of the visited buddy. No screen shows them.
class BuddyUserCouponGameUI : public CouponGameUI {
 public:
  static BuddyUserCouponGameUI* create();
  BuddyUserCouponGameUI() : CouponGameUI(BuddyUser::Instance()) {}
};

class LevelGameUI : public GameUI, public ILevelObserver {
 public:
  ~LevelGameUI() override { user_.detachLevel(this); }
  void set(int level, int64_t xp);
  void onLevelUpdate(int level, int64_t xp) override { set(level, xp); }
  void effect() override;

 protected:
  explicit LevelGameUI(User& user) : user_(user) { user_.attachLevel(this); }
  bool init(bool showsXp);

 private:
  User& user_;
  Ptr<Sprite> icon_;
  Ptr<ClipSprite> gauge_;
  Ptr<BitmapLabel> level_, missingXp_;
};

class LoginUserLevelGameUI : public LevelGameUI {
 public:
  static LoginUserLevelGameUI* create();
  LoginUserLevelGameUI() : LevelGameUI(LoginUser::Instance()) {}
  bool init() override { return LevelGameUI::init(true); }
};

class BuddyUserLevelGameUI : public LevelGameUI {
 public:
  static BuddyUserLevelGameUI* create();
  BuddyUserLevelGameUI() : LevelGameUI(BuddyUser::Instance()) {}
  bool init() override { return LevelGameUI::init(false); }
};

// Shows how much the player has of each material, and how full the storage for materials is.
class LoginUserMaterialGameUI : public GameUI, public IMaterialObserver {
 public:
  static LoginUserMaterialGameUI* create(const ItemCallback& tapped);
  LoginUserMaterialGameUI() { LoginUser::Instance().attachMaterial(this); }
  ~LoginUserMaterialGameUI() override { LoginUser::Instance().detachMaterial(this); }
  using Node::init;
  bool init(const ItemCallback& tapped);
  void onMaterialUpdate(int first, int second, int third, int fourth, int volume) override;

 private:
  Ptr<ClipSprite> storage_;
  std::array<Ptr<BitmapLabel>, 4> numbers_;
};

// Unlocks an achievement at 100, the next one at 200, and so on up to 1000.
class HundredsAchievement {
 public:
  explicit HundredsAchievement(int firstNo) : firstNo_(firstNo) {}
  void update(int value);

 private:
  int firstNo_, hundred_ = 0;
};

// How much pollution the farm can still take.
class LoginUserPollutionGameUI : public GameUI, public IPollutionObserver {
 public:
  static LoginUserPollutionGameUI* create(const ItemCallback& tapped);
  LoginUserPollutionGameUI() { LoginUser::Instance().attachPollution(this); }
  ~LoginUserPollutionGameUI() override { LoginUser::Instance().detachPollution(this); }
  using Node::init;
  bool init(const ItemCallback& tapped);
  void onPollutionUpdate(int pollution, int disinfection) override;

 private:
  Ptr<ClipSprite> gauge_;
  Ptr<BitmapLabel> number_;
  HundredsAchievement achievement_{10};
};

// The restaurant's popularity. A tap switches to the number of guests in an hour, and back.
class LoginUserPopularGameUI : public GameUI, public IPopularObserver {
 public:
  static LoginUserPopularGameUI* create(const ItemCallback& tapped);
  LoginUserPopularGameUI() { LoginUser::Instance().attachPopular(this); }
  ~LoginUserPopularGameUI() override { LoginUser::Instance().detachPopular(this); }
  using Node::init;
  bool init(const ItemCallback& tapped);
  void onPopularUpdate(int maxPopular, int customerTime) override;
  void toggle() { showMode(1 - mode_); }

 private:
  void showMode(int mode);
  int mode_ = 0;
  std::array<Ptr<LabelSprite>, 2> icons_;
  std::array<Ptr<BitmapLabel>, 2> numbers_;
  HundredsAchievement achievement_{20};
};

// How many players have the visited buddy as a friend. No screen shows it.
class BuddyUserFollowerGameUI : public GameUI, public IFollowerObserver {
 public:
  static BuddyUserFollowerGameUI* create();
  BuddyUserFollowerGameUI() { BuddyUser::Instance().attachFollower(this); }
  ~BuddyUserFollowerGameUI() override { BuddyUser::Instance().detachFollower(this); }
  bool init() override;
  void onFollowerUpdate(int count) override;

 private:
  Ptr<BitmapLabel> number_;
};
