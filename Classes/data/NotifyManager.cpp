#include "data/NotifyManager.h"

#include "app/GameCenterAdaptor.h"

namespace {

// Every fifth level up to 50 is an achievement, from number 0 on.
void report(int level) {
  GameCenterAdaptor::SubmitScore(level);
  if (level >= 5 && level <= 50 && level % 5 == 0) GameCenterAdaptor::UnlockAchievement(level / 5 - 1);
}

}  // namespace

NotifyManager& NotifyManager::Instance() {
  static NotifyManager manager;
  return manager;
}

void NotifyManager::add(Notify notify) {
  if (const auto* levelup = std::get_if<LevelupNotify>(&notify)) report(levelup->level);
  queue_.push_back(std::move(notify));
}

Notify NotifyManager::take() {
  Notify oldest = std::move(queue_.front());
  queue_.pop_front();
  return oldest;
}

void NotifyManager::clear() { *this = {}; }
