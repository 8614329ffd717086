/*
 * Queues notices for the player, oldest first, and keeps those that have values in the settings
 * until they are read. add() fills both places, take() empties only the queue, and setRead()
 * removes only the stored row. addUnread() turns the stored rows back into queued notices.
 */
#include "data/NotifyManager.h"

#include <algorithm>
#include <utility>

#include "app/GameCenterAdaptor.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"

namespace {

void report(int level) {
  GameCenterAdaptor::SubmitScore(level);
  // Levels 5, 10 and so on up to 50 unlock achievements 0 to 9. Level 7 or 55 only submits a
  // score.
  if (level >= 5 && level <= 50 && level % 5 == 0) GameCenterAdaptor::UnlockAchievement(level / 5 - 1);
}

// --- Unread notices in the settings: {"100001": [[8, 5, 500, 1], ...]}. Each player has a list of rows. A
// row holds the type of a notice and its values.

template <class Kind>
concept IsKept = requires(Kind notice) {
  notice.values();
};

void read(const Json::Value& value, bool& out) { out = Value::truth(value); }
void read(const Json::Value& value, int& out) { out = Value::integer(value); }
void read(const Json::Value& value, int64_t& out) { out = Value::number(value); }
void read(const Json::Value& value, std::string& out) { out = Value::text(value); }

// Null for a notice without `values`.
Json::Value rowOf(Notify notice) {
  Json::Value row;
  const auto write = [&]<class Kind>(Kind& kept) {
    if constexpr (IsKept<Kind>) {
      // The type is the position in the Notify variant, so reordering its alternatives would
      // change the meaning of rows already saved.
      row.append(static_cast<int>(notice.index()));
      std::apply([&](const auto&... value) { (row.append(value), ...); }, kept.values());
    }
  };
  std::visit(write, notice);
  return row;
}

template <size_t kind>
void addIf(const Json::Value& row, std::deque<Notify>& queue) {
  if constexpr (IsKept<std::variant_alternative_t<kind, Notify>>) {
    if (Value::integer(Value::element(row, 0), -1) != static_cast<int>(kind)) return;
    std::variant_alternative_t<kind, Notify> notice;
    size_t column = 0;
    // Column 0 holds the type, so the values start at column 1. The fold runs from left to right:
    // for [8, 5, 500, 1] it reads 5, 500 and 1 in that order.
    std::apply([&](auto&... value) { (read(Value::element(row, ++column), value), ...); }, notice.values());
    if (rowOf(notice) == row) queue.push_back(notice);  // false for a row of an older version of the game
  }
}

template <size_t... kinds>
void add(const Json::Value& row, std::deque<Notify>& queue, std::index_sequence<kinds...>) {
  (addIf<kinds>(row, queue), ...);
}

// Works on a copy of the setting taken at construction, and save() writes that whole copy back.
// Use it briefly, one at a time, or a later save undoes an earlier one.
class Unread {
 public:
  explicit Unread(const std::string& player = LoginUser::Instance().getID()) : player_(player) {
    Value::parse(SettingsStore::instance().getText(kKey), players_);
    if (!players_.isObject()) players_ = Json::objectValue;
    rows_ = Value::member(players_, player_.c_str());
    if (!rows_.isArray()) rows_ = Json::arrayValue;
  }
  const Json::Value& rows() const { return rows_; }
  bool has(const Json::Value& row) const { return std::find(rows_.begin(), rows_.end(), row) != rows_.end(); }
  void add(const Json::Value& row) {
    rows_.append(row);
    save();
  }
  // Removes only the first equal row, so a notice stored twice needs two calls.
  void remove(const Json::Value& row) {
    const auto found = std::find(rows_.begin(), rows_.end(), row);
    if (found == rows_.end()) return;
    rows_.removeIndex(found.index(), nullptr);
    save();
  }

 private:
  static constexpr const char* kKey = "unread_news";
  void save() {
    // A player without rows is dropped entirely, and the setting becomes empty text once no player
    // is left.
    if (rows_.empty()) {
      players_.removeMember(player_);
    } else {
      players_[player_] = rows_;
    }
    SettingsStore::instance().setText(kKey, players_.empty() ? "" : Value::write(players_));
  }
  const std::string player_;
  Json::Value players_, rows_;
};

}  // namespace

NotifyManager& NotifyManager::Instance() {
  static NotifyManager manager;
  return manager;
}

void NotifyManager::add(Notify notify) {
  // Only add() reports a level, so notices restored by addUnread() are not reported again.
  if (const auto* levelup = std::get_if<LevelupNotify>(&notify)) report(levelup->level);
  if (const Json::Value row = rowOf(notify); !row.isNull()) Unread().add(row);
  queue_.push_back(std::move(notify));
}

// The queue must not be empty. The stored row stays, so the notice can return through addUnread()
// until it is marked as read.
Notify NotifyManager::take() {
  Notify oldest = std::move(queue_.front());
  queue_.pop_front();
  return oldest;
}

void NotifyManager::remove(const Notify& notice) {
  const auto isSame = [row = rowOf(notice)](const Notify& other) { return rowOf(other) == row; };
  if (const auto found = std::ranges::find_if(queue_, isSame); found != queue_.end()) queue_.erase(found);
  setRead(notice);
}

// Leaves the stored rows alone.
void NotifyManager::clear() { *this = {}; }

// Stores the notice without queueing it, and not twice.
void NotifyManager::keepFor(const std::string& userId, const Notify& notice) {
  Unread unread(userId);
  const Json::Value row = rowOf(notice);
  if (!unread.has(row)) unread.add(row);
}

// Does not check what is already queued, so a notice still waiting there would appear twice.
void NotifyManager::addUnread() {
  const Unread unread;
  for (const Json::Value& row : unread.rows())
    ::add(row, queue_, std::make_index_sequence<std::variant_size_v<Notify>>());
}

bool NotifyManager::isUnread(const Notify& notice) const { return Unread().has(rowOf(notice)); }

void NotifyManager::setRead(const Notify& notice) {
  Unread().remove(rowOf(notice));
  SettingsStore::instance().flush();
}
