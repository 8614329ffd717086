#include "minigame/Purse.h"

#include <algorithm>

#include "core/Contract.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "engine/base/Value.h"
#include "ui/MyView.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr float kCouponsRoom = 80;
std::vector<int> charms() {
  const CollectionData* collection = DataManager::Instance().getCollectionData(kCharmCollection);
  return collection ? collection->getRequiredItemList() : std::vector<int>();
}
}  // namespace

Purse* Purse::create(const std::string& game) { return make<Purse>(game); }

bool Purse::init(const std::string& game) {
  if (!initWithFrame(game + "_info_table.png")) return false;
  readPictureFromRight(this);
  game_ = game;
  for (size_t i = 0; i < charms().size(); ++i) {
    Sprite* charm = Sprite::create();
    MyView::addChildNode(this, charm, {23 + 20 * static_cast<float>(i), 38});
    charm->setScale(0.9f);
    charms_.push_back(charm);
    showCharm(i);
  }
  const char* font = "fonts/numw_14x18.fnt";
  sets_ = MyView::createNumberWithIconMulti(getSets(), font);
  MyView::addChildNode(this, sets_, {53, 16});
  coupons_ = MyView::createNumberWithIconMulti(LoginUser::Instance().getCoupon(), font);
  MyView::addChildNode(this, coupons_, {152, 16});
  MyView::fitNumber(coupons_, kCouponsRoom);
  LoginUser::Instance().attachCoupon(this);
  ItemInven::Instance().attach(this);
  return true;
}

Purse::~Purse() {
  LoginUser::Instance().detachCoupon(this);
  ItemInven::Instance().detach(this);
}

void Purse::showCharm(size_t index) {
  const int no = charms()[index];
  const char* lacking = ItemInven::Instance().is(no) ? "" : "_e";
  charms_[index]->setFrame(fillText("%s_infoicon_item%d%s.png", {game_, no, lacking}));
}

void Purse::onCouponUpdate(int64_t coupons) {
  MyView::updateNumberWithMulti(coupons_, coupons);
  MyView::fitNumber(coupons_, kCouponsRoom);
}

void Purse::onItemInvenUpdate(int no, int) {
  const std::vector<int> all = charms();
  const auto charm = std::find(all.begin(), all.end(), no);
  if (charm == all.end()) return;
  showCharm(charm - all.begin());
  MyView::updateNumberWithMulti(sets_, getSets());
}

int Purse::getSets() { return ItemInven::Instance().getMinNumByCollection(kCharmCollection); }

void Purse::pay(int sets) {
  for (int no : charms()) ItemInven::Instance().add(no, -sets);
}

void Purse::read(const Json::Value& answer) {
  LoginUser::Instance().setCoupon(Value::number(answer, "cur_coupon"));
  int index = 0;
  for (int no : charms())
    ItemInven::Instance().set(no, Value::integer(answer, fillText("item_%d", {++index}).c_str()));
}
