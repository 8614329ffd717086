#include "data/AwardManager.h"

#include "core/MyUtil.h"

std::unique_ptr<Award> Award::create(int no, int level, int state, int count) {
  auto award = std::make_unique<Award>();
  award->no_ = no;
  award->set(level, state, count);
  return award;
}

void Award::set(int level, int state, int count) {
  level_ = level;
  state_ = state;
  count_ = count;
  notify();
}

void Award::notify() {
  observers_.notify([this](IAwardObserver* observer) { observer->onUpdate(this); });
}

AwardManager& AwardManager::Instance() {
  static AwardManager manager;
  return manager;
}

Award* AwardManager::get(int no) const {
  for (const auto& award : awards_) {
    if (award->getNo() == no) return award.get();
  }
  return nullptr;
}

ScriptMenuManager& ScriptMenuManager::Instance() {
  static ScriptMenuManager manager;
  return manager;
}

SaleMarketManager& SaleMarketManager::Instance() {
  static SaleMarketManager manager;
  return manager;
}

void SaleMarketManager::set(bool open, int64_t start, int64_t end) {
  open_ = open;
  start_ = start;
  end_ = end;
}

bool SaleMarketManager::isOpen() const {
  return open_ && start_ >= 1 && end_ >= 1 && MyUtil::gettimeofdaysec() < end_;
}

int64_t SaleMarketManager::getRemainTimeSec() const {
  return std::max<int64_t>(0, end_ - MyUtil::gettimeofdaysec());
}
