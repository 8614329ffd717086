#include "protocol/Exchange.h"

#include <algorithm>
#include <climits>
#include <memory>
#include <utility>
#include <vector>

#include "data/Totals.h"
#include "data/User.h"
#include "engine/base/Value.h"
#include "protocol/GameHttpClientHelper.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"

namespace {

constexpr int kNever = INT_MAX;
// By patience, in seconds: when it ends, and how much silence is too much. A line that fails says so at once
// or within half a minute; whoever waits under a wheel cannot wait for that.
constexpr struct {
  int end, silence;
} kPaces[] = {{kNever, kNever}, {5, kNever}, {16, 6}, {30, kNever}, {kNever, kNever}};
constexpr int kLongestPause = 60;

int changesBegun = 0;

struct Asked {
  const Exchange question;
  const bool isAtHome;
  int seconds = 0;  // that the player has waited
  int times = 0, next = 0;
  bool isResting = false;  // until the player is at home again

  // When it was asked first.
  const bool wasQuiet = !isChangeUnderWay();
  const int changesBefore = changesBegun, totalsBefore = NewTotals::getCount();

  bool isOpenChange() const {
    return question.isChange && !isResting && seconds < kPaces[kAsLongAsOneWaits].end;
  }
  int pause() const { return std::min(1 << std::min(times - 1, 6), kLongestPause); }
};
using Open = std::shared_ptr<Asked>;

std::vector<Open> open;
std::vector<void (*)()> wanted;  // when it is quiet
bool wholeTotals = false;

bool isOpen(const Open& asked) { return std::find(open.begin(), open.end(), asked) != open.end(); }

// Another answer than ours is as good as none.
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
  wholeTotals = asked->wasQuiet && !isChangeUnderWay() &&
                changesBegun == asked->changesBefore + question.isChange &&
                NewTotals::getCount() == asked->totalsBefore;
  // The answer may be an old one, and what it tells beside the change overtaken. Or new totals held the
  // change already.
  const bool isOld = asked->times > 1 || NewTotals::getCount() != asked->totalsBefore;
  question.replied(reply);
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

void exchange(const Exchange& question) {
  const Game* game = Game::getInstance();
  const Open asked(new Asked{.question = question, .isAtHome = !game || !game->isVisiting()});
  changesBegun += question.isChange;
  open.push_back(asked);
  send(asked);
}

bool isChangeUnderWay() {
  return std::any_of(open.begin(), open.end(), [](const Open& asked) { return asked->isOpenChange(); });
}

bool areTotalsWhole() { return wholeTotals; }

void whenQuiet(void (*ask)()) {
  if (std::find(wanted.begin(), wanted.end(), ask) == wanted.end()) wanted.push_back(ask);
}

void askAgain() {
  for (const Open& asked : std::vector(open)) {
    if (asked->isResting || !isOpen(asked)) continue;
    ++asked->seconds;
    if (asked->seconds >= kPaces[asked->question.patience].end) {
      end(asked, {.isLost = true});
    } else if (asked->seconds >= asked->next) {
      send(asked);
    }
  }
  askWanted();
}

void leaveQuestions() {
  wanted.clear();
  std::erase_if(open, [](const Open& asked) {
    asked->isResting = true;
    return asked->question.patience != kForever || !asked->isAtHome;
  });
}

void resumeQuestions() {
  const std::string& player = LoginUser::Instance().getID();
  std::erase_if(open, [&](const Open& asked) {
    return asked->isResting && Value::text(asked->question.fields, "user_id") != player;
  });
  for (const Open& asked : open) {
    if (std::exchange(asked->isResting, false)) asked->next = asked->seconds;
  }
}
