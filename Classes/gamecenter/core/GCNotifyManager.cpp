#include "gamecenter/core/GCNotifyManager.h"

#include "core/Contract.h"
#include "engine/base/Value.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/PlatformCalls.h"

namespace {

constexpr int kText = 1, kEnding = 3, kPicture = 5;

// The notices that an answer brings, depending on its "notify_type", which is the index in `kKinds`. Those of
// a timed kind show only if the answer's "time_notify" is 1.
struct Kind {
  int text;  // the GCNotificationInfo::type of the text notice, or 0 if there is none
  bool timed, pictures;
};
constexpr Kind kKinds[] = {{0, false, false},       {kText, false, false},  {kText, true, false},
                           {kEnding, false, false}, {kEnding, true, false}, {0, false, true},
                           {kText, false, true}};
constexpr int kKindCount = sizeof kKinds / sizeof *kKinds;

enum class Outcome { Notices, None, Failed };

// Reads the notices from the login server's answer. The limit on friends and the sale of the day, which are
// in the same answer, are stored in GCGameCenterInfo.
Outcome read(const HttpResponse& response, std::vector<GCNotificationInfo>& notices) {
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer)) return Outcome::Failed;
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.MaxNumFriends(Value::integer(answer, "friend_limit", 150));
  const int result = gcNumber(answer, "result");
  if (result != Result::Ok && result != 3) return Outcome::Failed;

  GCNotificationInfo target;
  target.imageUrl = Value::text(answer, "img_url");
  target.salesFlag = gcNumber(answer, "sales_flag");
  target.inappNo = gcNumber(answer, "inapp_no");
  info.SetTargetNotifyData(target);

  const int type = gcNumber(answer, "notify_type"), time = gcNumber(answer, "time_notify");
  if (type == 0) return Outcome::None;
  if (type < 0 || type >= kKindCount) return Outcome::Failed;
  const Kind& kind = kKinds[type];
  if (kind.timed && time != 1) return time == 0 ? Outcome::None : Outcome::Failed;

  GCNotificationInfo notice;
  if (kind.text != 0) {
    notice.type = kind.text;
    notice.title = Value::text(answer, "title");
    notice.comment = Value::text(answer, "comment");
    notice.timeNotify = kind.timed ? time : 0;
    notices.push_back(notice);
  }
  const Json::Value& pictures = Value::member(answer, "image_array");
  for (size_t i = 0; kind.pictures && pictures.isArray() && i < pictures.size(); ++i) {
    notice.type = kPicture;
    notice.imageUrl = Value::text(Value::element(pictures, i), "image_url");
    notice.imageLink = Value::text(Value::element(pictures, i), "image_link");
    notices.push_back(notice);
  }
  return Outcome::Notices;
}

}  // namespace

GCNotifyManager& GCNotifyManager::Instance() {
  static GCNotifyManager manager;
  return manager;
}

void GCNotifyManager::Init() {
  url_ = GCGameCenterInfo::Instance().GetLoginAddress() + "get_notify_info.php";
}

void GCNotifyManager::Check(const Callback<void(const std::vector<GCNotificationInfo>&)>& found,
                            const Callback<void()>& none, const Callback<void()>& failed) {
  GCLoadingCircle::Show();
  Json::Value request;
  request["market_id"] = getMarketIdPLT();
  request["user_id"] = GCGameCenterInfo::Instance().GetClientUserID();
  HttpClientHelper::SendUntilAnswered(url_, request, [=](const HttpResponse& response) {
    GCLoadingCircle::Hide();
    std::vector<GCNotificationInfo> notices;
    const Outcome outcome = read(response, notices);
    if (outcome == Outcome::Notices) return found(notices);
    if (outcome == Outcome::None) return none();
    failed();
  });
}
