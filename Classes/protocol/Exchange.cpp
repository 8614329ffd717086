#include "protocol/Exchange.h"

#include <algorithm>
#include <memory>
#include <sstream>
#include <utility>
#include <vector>

#include "core/Contract.h"
#include "core/MyUtil.h"
#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "protocol/GameHttpClientHelper.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"

namespace {

// Most requests are sent again after so many seconds without an answer.
constexpr int kSilence = 6;
constexpr int kLongestPause = 60;
constexpr int kLongestPauseWhileWaiting = 4;  // so a player who waits goes on soon after the line is back
// By its key the server recognises a repeated request, but only for some hours. Later it would carry out a
// change a second time. So after so many seconds without an answer, as after a night in the background, the
// player enters the game anew.
constexpr int64_t kLongestAge = 60 * 60;

int changesSent = 0;

struct Sent {
  const Exchange request;
  const bool isOld;  // repeats an earlier request whose answer was lost
  int seconds = 0;   // how long the request has waited
  int times = 0;     // how often the request was sent
  int next = 0;      // the request is sent again when `seconds` reaches this
  const int64_t since = Clock::epochSeconds();

  const bool wasAlone = !isChangeUnderWay();
  const int changesBefore = changesSent;
  const int totalsBefore = isOld ? -1 : NewTotals::getCount();  // with -1, it always counts as overtaken

  bool isOpenChange() const { return request.isChange && seconds < kAsLongAsOneWaits; }
  bool isTooOld() const { return request.isChange && Clock::epochSeconds() > since + kLongestAge; }
  int pause() const {
    const int longest = request.patience == kForever ? kLongestPause : kLongestPauseWhileWaiting;
    return std::min(1 << std::min(times - 1, 6), longest);
  }
};
using Open = std::shared_ptr<Sent>;

std::vector<Open> open;
std::vector<void (*)()> waiting;
bool currentTotals = false, overtaken = false;

// The name of the setting that lists the requests whose answers are still needed.
constexpr const char* kNotes = "unheard";

std::string noteOf(const Exchange& request) {
  return request.endpoint + "/" + Value::text(request.fields, "user_id") + "/" +
         Value::text(request.fields, "key");
}
void keepNotes(const std::string& notes) {
  SettingsStore::instance().setText(kNotes, notes);
  SettingsStore::instance().flush();
}
void addNote(const Exchange& request) {
  keepNotes(SettingsStore::instance().getText(kNotes) + noteOf(request) + " ");
}
void removeNote(const Exchange& request) {
  std::string others;
  std::istringstream notes(SettingsStore::instance().getText(kNotes));
  for (std::string note; notes >> note;) {
    if (note != noteOf(request)) others += note + " ";
  }
  keepNotes(others);
}
// Finds an earlier request to the endpoint that still needs its answer and is not under way now. Returns the
// request's key, or "" if there is no such request.
std::string oldKey(const std::string& endpoint) {
  const std::string start = endpoint + "/" + LoginUser::Instance().getID() + "/";
  std::istringstream notes(SettingsStore::instance().getText(kNotes));
  for (std::string note; notes >> note;) {
    const auto isIt = [&](const Open& sent) { return noteOf(sent->request) == note; };
    if (note.starts_with(start) && std::none_of(open.begin(), open.end(), isIt))
      return note.substr(start.size());
  }
  return "";
}

bool isOpen(const Open& sent) { return std::find(open.begin(), open.end(), sent) != open.end(); }

bool isAnswer(const Json::Value& answer, const Json::Value& request) {
  return answer.isObject() &&
         (!answer.isMember("key") || Value::text(answer, "key") == Value::text(request, "key"));
}

void callWaiting() {
  const Game* game = Game::getInstance();
  if (waiting.empty() || isChangeUnderWay() || !game || game->getState() != Game::kRunning) return;
  for (const auto function : std::exchange(waiting, {})) function();
}

void end(const Open sent, const Exchange::Reply& reply) {
  std::erase(open, sent);
  const Exchange& request = sent->request;
  const bool isDone = !reply.isLost && Value::integer(reply.answer, "result") < Result::SystemCheck;
  if (isDone && request.needsAnswer) removeNote(request);
  overtaken = NewTotals::getCount() != sent->totalsBefore;
  currentTotals = sent->wasAlone && !isChangeUnderWay() &&
                  changesSent == sent->changesBefore + request.isChange && !overtaken;
  const bool mayBeOutdated = sent->times > 1 || overtaken;  // a repeated request gets a stored answer
  request.replied(reply);
  // Saves the unread notices that `replied` may have added (NotifyManager.h), so that they survive a crash.
  SettingsStore::instance().flush();
  if (request.isChange && mayBeOutdated && !reply.isLost) requests::catchUp();
  callWaiting();
}

void send(const Open& sent) {
  const Exchange& request = sent->request;
  Json::Value fields = request.fields;
  if (fields.isMember("user_key")) fields["user_key"] = LoginUser::Instance().getUserKey();
  ++sent->times;
  // The network may take half a minute to report that it has failed: too long for a player who waits.
  sent->next = request.patience == kForever ? kForever : sent->seconds + kSilence;
  const auto receive = [sent](const HttpResponse& response) {
    if (!isOpen(sent)) return;
    int code = 0;
    Exchange::Reply reply;
    if (GameHttpClientHelper::ParseData(response, code, reply.answer) &&
        isAnswer(reply.answer, sent->request.fields))
      return end(sent, reply);
    if (!Game::getInstance()) return end(sent, {.isLost = true});
    sent->next = sent->seconds + sent->pause();
  };
  GameHttpClientHelper::Send(request.endpoint, fields, receive, Value::text(fields, "key"));
}

}  // namespace

void sendRepeatedly(Exchange request) {
  const Game* game = Game::getInstance();
  const std::string key = request.needsAnswer && game && !game->isVisiting() ? oldKey(request.endpoint) : "";
  if (!key.empty()) {
    request.fields["key"] = MyUtil::Atoll(key);
  } else if (request.needsAnswer) {
    addNote(request);
  }
  const Open sent(new Sent{.request = std::move(request), .isOld = !key.empty()});
  changesSent += sent->request.isChange;
  open.push_back(sent);
  send(sent);
}

bool isChangeUnderWay() {
  return std::any_of(open.begin(), open.end(), [](const Open& sent) { return sent->isOpenChange(); });
}

bool areTotalsCurrent() { return currentTotals; }
bool isOvertaken() { return overtaken; }

void afterChanges(void (*function)()) {
  if (std::find(waiting.begin(), waiting.end(), function) == waiting.end()) waiting.push_back(function);
}

void repeatRequests() {
  for (const Open& sent : std::vector(open)) {
    if (!isOpen(sent)) continue;
    ++sent->seconds;
    if (sent->isTooOld()) return Game::getInstance()->reconnect();
    if (sent->seconds >= sent->request.patience) {
      end(sent, {.isLost = true});
    } else if (sent->seconds >= sent->next) {
      send(sent);
    }
  }
  callWaiting();
}

void dropRequests() {
  waiting.clear();
  open.clear();
}

bool isAnswerMissing(const std::string& endpoint) { return !oldKey(endpoint).empty(); }
