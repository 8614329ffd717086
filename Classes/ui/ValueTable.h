// Price tags: a number with the icon of its currency.
#pragma once

#include "engine/graphics/Label.h"
#include "engine/graphics/Sprite.h"

class ValueTable : public Sprite {
 public:
  using Sprite::init;
  virtual bool init(const char* frame, const std::string& font);
  virtual void setIcon(Sprite* icon);

 protected:
  void fitNumber();
  Ptr<BitmapLabel> number_;

 private:
  Ptr<Sprite> icon_;
};

class NumValueTable : public ValueTable {
 public:
  using ValueTable::init;
  virtual bool init(const char* frame, const std::string& font, int64_t value, bool separators);
  virtual bool initWithUSD(const char* frame, const std::string& font, float dollars, bool separators);
  void setValue(int64_t value);
  void setValueUSD(float dollars);  // shows the price as "2.99$"
  double getValue() const { return value_; }

 private:
  double value_ = 0;
  bool separators_ = false;
};

class GoldMenuItemValueTable : public NumValueTable {
 public:
  static GoldMenuItemValueTable* create(int64_t value);
  using NumValueTable::init;
  virtual bool init(int64_t value);
};

class CouponMenuItemValueTable : public NumValueTable {
 public:
  static CouponMenuItemValueTable* create(int64_t value);
  using NumValueTable::init;
  virtual bool init(int64_t value);
};

class CashMenuItemValueTable : public NumValueTable {
 public:
  static CashMenuItemValueTable* create(float price);  // shows the price without its decimals
  static CashMenuItemValueTable* createUSD(float dollars);
  using NumValueTable::init;
  virtual bool init(float price);
  virtual bool initUSD(float dollars);
};
