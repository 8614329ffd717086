#include "protocol/Exchange.h"

#include <algorithm>
#include <climits>
#include <memory>
#include <sstream>
#include <utility>
#include <vector>

#include "core/Contract.h"
#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "protocol/GameHttpClientHelper.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"

namespace {

constexpr int kNever = INT_MAX;
// For each Patience, in seconds: when to give up, and after how much silence to send the request again. The
// network may take half a minute to report that it has failed: too long for a player who looks at a wheel.
constexpr struct {
  int end, silence;
} kPaces[] = {{kNever, kNever}, {5, kNever}, {16, 6}, {16, 6}, {30, 6}, {kNever, kNever}, {kNever, kNever}};
constexpr int kLongestPause = 60;
constexpr int64_t kLongestSleep = 60 * 60;  // of the phone; after a night the server knows the key no more

int changesBegun = 0;

struct Asked {
  const Exchange question;
  const bool isOld;  // from before the scene, or the program, began
  int seconds = 0;   // that the player has waited
  int times = 0, next = 0;
  const int64_t since = Clock::epochSeconds();

  // When it was asked first.
  const bool wasQuiet = !isChangeUnderWay();
  const int changesBefore = changesBegun, totalsBefore = isOld ? -1 : NewTotals::getCount();

  bool isOpenChange() const { return question.isChange && seconds < kPaces[kAsLongAsOneWaits].end; }
  bool isOver() const {
    const int end = kPaces[question.patience].end;
    return seconds >= end || (end != kNever && Clock::epochSeconds() > since + kLongestSleep);
  }
  int pause() const { return std::min(1 << std::min(times - 1, 6), kLongestPause); }
};
using Open = std::shared_ptr<Asked>;

std::vector<Open> open;
std::vector<void (*)()> wanted;  // when it is quiet
bool wholeTotals = false, overtaken = false;

// Notes of the requests that need their answer even when the scene or the program has ended in between. The
// settings keep them. The session's key is no part of them.
constexpr const char* kUnheard = "unheard";

bool isKept(const Exchange& question) {
  return question.patience == kOrNextTime || question.patience == kUntilHeard;
}
std::string noteOf(const Exchange& question) {
  return question.endpoint + "/" + Value::text(question.fields, "user_id") + "/" +
         Value::text(question.fields, "key");
}
void keepNotes(const std::string& notes) {
  SettingsStore::instance().setText(kUnheard, notes);
  SettingsStore::instance().flush();
}
void addNote(const Exchange& question) {
  keepNotes(SettingsStore::instance().getText(kUnheard) + noteOf(question) + " ");
}
void removeNote(const Exchange& question) {
  std::string others;
  std::istringstream notes(SettingsStore::instance().getText(kUnheard));
  for (std::string note; notes >> note;) {
    if (note != noteOf(question)) others += note + " ";
  }
  keepNotes(others);
}
// Of one that nobody is asking now; or none.
std::string unheardKey(const std::string& endpoint) {
  const std::string start = endpoint + "/" + LoginUser::Instance().getID() + "/";
  std::istringstream notes(SettingsStore::instance().getText(kUnheard));
  for (std::string note; notes >> note;) {
    const auto isIt = [&](const Open& asked) { return noteOf(asked->question) == note; };
    if (note.starts_with(start) && std::none_of(open.begin(), open.end(), isIt))
      return note.substr(start.size());
  }
  return "";
}

bool isOpen(const Open& asked) { return std::find(open.begin(), open.end(), asked) != open.end(); }

// An answer with the key of another request does not count.
bool isAnswer(const Json::Value& answer, const Json::Value& request) {
  return answer.isObject() &&
         (!answer.isMember("key") || Value::text(answer, "key") == Value::text(request, "key"));
}

void askWanted() {
  const Game* game = Game::getInstance();
  if (wanted.empty() || isChangeUnderWay() || !game || game->getState() != Game::kRunning) return;
  for (const auto ask : std::exchange(wanted, {})) ask();
}

void end(const Open asked, const Exchange::Reply& reply) {
  std::erase(open, asked);
  const Exchange& question = asked->question;
  const bool isHeard = !reply.isLost && Value::integer(reply.answer, "result") < Result::SystemCheck;
  if (isHeard && isKept(question)) removeNote(question);
  overtaken = NewTotals::getCount() != asked->totalsBefore;
  wholeTotals = asked->wasQuiet && !isChangeUnderWay() &&
                changesBegun == asked->changesBefore + question.isChange && !overtaken;
  // After a repeated request the answer may be old, and its totals with it. And when newer totals have come
  // in between, they may have contained the change already. In both cases the game asks for new totals.
  const bool isOld = asked->times > 1 || overtaken;
  question.replied(reply);
  SettingsStore::instance().flush();  // news wait there
  if (question.isChange && isOld && !reply.isLost) requests::catchUp();
  askWanted();
}

void send(const Open& asked) {
  Json::Value fields = asked->question.fields;
  if (fields.isMember("user_key")) fields["user_key"] = LoginUser::Instance().getUserKey();
  ++asked->times;
  const int silence = kPaces[asked->question.patience].silence;
  asked->next = silence == kNever ? kNever : asked->seconds + silence;
  const auto receive = [asked](const HttpResponse& response) {
    if (!isOpen(asked)) return;  // an earlier one has been answered
    int code = 0;
    Exchange::Reply reply;
    if (GameHttpClientHelper::ParseData(response, code, reply.answer) &&
        isAnswer(reply.answer, asked->question.fields))
      return end(asked, reply);
    if (asked->question.patience == kOnce || !Game::getInstance()) return end(asked, {.isLost = true});
    asked->next = asked->seconds + asked->pause();
  };
  GameHttpClientHelper::Send(asked->question.endpoint, fields, receive, Value::text(fields, "key"));
}

}  // namespace

void exchange(Exchange question) {
  const Game* game = Game::getInstance();
  const std::string oldKey =
      isKept(question) && game && !game->isVisiting() ? unheardKey(question.endpoint) : "";
  if (!oldKey.empty()) {
    question.fields["key"] = oldKey;
  } else if (isKept(question)) {
    addNote(question);
  }
  const Open asked(new Asked{.question = std::move(question), .isOld = !oldKey.empty()});
  changesBegun += asked->question.isChange;
  open.push_back(asked);
  send(asked);
}

bool isChangeUnderWay() {
  return std::any_of(open.begin(), open.end(), [](const Open& asked) { return asked->isOpenChange(); });
}

bool areTotalsWhole() { return wholeTotals; }
bool isOvertaken() { return overtaken; }

void whenQuiet(void (*ask)()) {
  if (std::find(wanted.begin(), wanted.end(), ask) == wanted.end()) wanted.push_back(ask);
}

void askAgain() {
  for (const Open& asked : std::vector(open)) {
    if (!isOpen(asked)) continue;
    ++asked->seconds;
    if (asked->isOver()) {
      end(asked, {.isLost = true});
    } else if (asked->seconds >= asked->next) {
      send(asked);
    }
  }
  askWanted();
}

void leaveQuestions() {
  wanted.clear();
  open.clear();
}

bool isUnheard(const std::string& endpoint) { return !unheardKey(endpoint).empty(); }
