#include "gamecenter/core/GCNotifyManager.h"

#include "engine/base/Value.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "platform/PlatformCalls.h"

namespace {

constexpr int kText = 1, kEnding = 3, kPicture = 5;

// What the kinds of answers carry. A timed text shows only while its flag is set.
struct Kind {
  int text;  // the notice type of its text, 0: none
  bool timed, pictures;
};
constexpr Kind kKinds[] = {{0, false, false},       {kText, false, false},  {kText, true, false},
                           {kEnding, false, false}, {kEnding, true, false}, {0, false, true},
                           {kText, false, true}};
constexpr int kKindCount = sizeof kKinds / sizeof *kKinds;

std::vector<GCNotificationInfo> readNotices(const Json::Value& answer, const Kind& kind) {
  std::vector<GCNotificationInfo> notices;
  GCNotificationInfo notice;
  if (kind.text != 0) {
    notice.type = kind.text;
    notice.title = Value::text(answer, "title");
    notice.comment = Value::text(answer, "comment");
    if (kind.timed) notice.timeNotify = gcNumber(answer, "time_notify");
    if (!kind.timed || notice.timeNotify == 1) notices.push_back(notice);
  }
  const Json::Value& pictures = Value::member(answer, "image_array");
  for (size_t i = 0; kind.pictures && pictures.isArray() && i < pictures.size(); ++i) {
    notice.type = kPicture;
    notice.imageUrl = Value::text(Value::element(pictures, i), "image_url");
    notice.imageLink = Value::text(Value::element(pictures, i), "image_link");
    notices.push_back(notice);
  }
  return notices;
}

}  // namespace

GCNotifyManager& GCNotifyManager::Instance() {
  static GCNotifyManager manager;
  return manager;
}

void GCNotifyManager::Init() {
  url_ = GCGameCenterInfo::Instance().GetLoginAddress() + "get_notify_info.php";
}

void GCNotifyManager::Check(const Callback<void(const std::vector<GCNotificationInfo>&)>& notices,
                            const Callback<void()>& none, const Callback<void()>& failed) {
  GCLoadingCircle::Show();
  notices_ = notices;
  none_ = none;
  failed_ = failed;
  Json::Value request;
  request["market_id"] = getMarketIdPLT();
  request["user_id"] = GCGameCenterInfo::Instance().GetClientUserID();
  HttpClientHelper::Send(url_, request, {this, &GCNotifyManager::CheckCallback});
}

void GCNotifyManager::CheckCallback(const HttpResponse& response) {
  GCLoadingCircle::Hide();
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer)) return failed_();
  GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  info.MaxNumFriends(Value::integer(answer, "friend_limit", 150));
  int result = gcNumber(answer, "result");
  int type = gcNumber(answer, "notify_type");
  if ((result != 1 && result != 3) || type < 0 || type >= kKindCount) return failed_();

  GCNotificationInfo target;
  target.imageUrl = Value::text(answer, "img_url");
  target.salesFlag = gcNumber(answer, "sales_flag");
  target.inappNo = gcNumber(answer, "inapp_no");
  info.SetTargetNotifyData(target);

  const Kind& kind = kKinds[type];
  std::vector<GCNotificationInfo> notices = readNotices(answer, kind);
  // An empty list of pictures is still a list.
  if (notices.empty() && !kind.pictures) return none_();
  notices_(notices);
}
