#include "protocol/Exchange.h"

#include <iterator>
#include <memory>

#include "core/MyUtil.h"
#include "data/User.h"
#include "engine/base/Clock.h"
#include "engine/base/Value.h"
#include "protocol/GameHttpClientHelper.h"
#include "scene/Game.h"

namespace {

constexpr float kPauses[] = {1, 2, 4};  // seconds before it is asked again
constexpr int64_t kSlow = 10;           // who has waited so long for nothing asks only once more

struct Question {
  std::string endpoint;
  Json::Value request;
  std::function<void(const Reply&)> replied;
  size_t pause = 0;  // the next one
  bool isRepeated = false;
};

// Another answer than ours is as good as none.
bool isAnswer(const Json::Value& answer, const Json::Value& request) {
  return answer.isObject() &&
         (!answer.isMember("key") || Value::text(answer, "key") == Value::text(request, "key"));
}

void send(const std::shared_ptr<Question>& question) {
  Json::Value& request = question->request;
  if (request.isMember("user_key")) request["user_key"] = LoginUser::Instance().getUserKey();
  const auto receive = [question, sent = Clock::epochSeconds()](const HttpResponse& response) {
    int code = 0;
    Reply reply{.isRepeated = question->isRepeated};
    reply.isLost = !GameHttpClientHelper::ParseData(response, code, reply.answer) ||
                   !isAnswer(reply.answer, question->request);
    Game* game = Game::getInstance();
    if (!reply.isLost || !game || question->pause >= std::size(kPauses)) return question->replied(reply);
    question->isRepeated = true;
    if (Clock::epochSeconds() - sent >= kSlow) question->pause = std::size(kPauses) - 1;
    const std::string name = fmtStr("again %p", static_cast<void*>(question.get()));
    game->scheduleOnce(
        name, [question](float) { send(question); }, kPauses[question->pause++]);
  };
  GameHttpClientHelper::Send(question->endpoint, request, receive, Value::text(request, "key"));
}

}  // namespace

void exchange(const std::string& endpoint, const Json::Value& request,
              const std::function<void(const Reply&)>& replied, bool mayRepeat) {
  const size_t pause = mayRepeat ? 0 : std::size(kPauses);
  send(std::make_shared<Question>(Question{endpoint, request, replied, pause}));
}
