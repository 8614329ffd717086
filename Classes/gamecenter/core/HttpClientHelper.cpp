#include "gamecenter/core/HttpClientHelper.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "core/GCBase64P.h"
#include "data/Photo.h"
#include "engine/base/Value.h"
#include "engine/scene/Director.h"
#include "gamecenter/core/ServerSettings.h"
#include "gamecenter/widgets/GCLoadingCircle.h"

namespace {

constexpr size_t kCodePrefix = 4;  // the length of "ret="
constexpr size_t kDataPrefix = 5;  // the length of "data="
constexpr int kGood = 200;

void send(HttpMethod method, const std::string& url, const std::string& body, const HttpCallback& callback,
          const std::string& tag = {}, void (*prepare)(std::string&) = nullptr) {
  HttpClient& client = HttpClient::instance();
  client.setConnectTimeout(10);
  client.setReadTimeout(20);
  HttpRequest request;
  request.method = method;
  request.url = url;
  request.tag = tag;
  request.body = body;
  request.prepare = prepare;
  client.send(request, callback);
}

class RepeatedRequest : public Ref {
 public:
  RepeatedRequest(const std::string& url, const Json::Value& request, const HttpCallback& callback,
                  float patience)
      : url_(url), request_(request), callback_(callback), patience_(patience) {}
  void send() {
    constexpr float kSilence = 6;
    ++times_;
    next_ = waited_ + kSilence;
    HttpClientHelper::Send(url_, request_,
                           [self = Ptr(this)](const HttpResponse& response) { self->receive(response); });
  }
  void wait(float elapsed) {
    waited_ += elapsed;
    if (waited_ >= patience_ || !callback_) return giveUp();
    if (waited_ >= next_) send();
  }
  void giveUp() { end({}); }

 private:
  void receive(const HttpResponse& response) {
    int code = 0;
    Json::Value answer;
    if (HttpClientHelper::ParseData(response, code, answer)) return end(response);
    next_ = std::min(next_, waited_ + static_cast<float>(times_));
  }
  void end(const HttpResponse& response) {
    Director::instance().removeFrameStep(this);
    std::exchange(callback_, nullptr)(response);
  }
  const std::string url_;
  const Json::Value request_;
  HttpCallback callback_;
  const float patience_;
  float waited_ = 0, next_ = 0;
  int times_ = 0;
};

}  // namespace

void HttpClientHelper::SendUntilAnswered(const std::string& url, const Json::Value& request,
                                         const HttpCallback& callback, float patience) {
  const Ptr<RepeatedRequest> repeated(new RepeatedRequest(url, request, callback, patience));
  Director::instance().addFrameStep(repeated.get(), [repeated](float elapsed) { repeated->wait(elapsed); });
  GCLoadingCircle::OnBack({repeated.get(), &RepeatedRequest::giveUp});
  repeated->send();
}

HttpCallback HttpClientHelper::CancelOnBack(const HttpCallback& callback) {
  const auto waiting = std::make_shared<HttpCallback>(callback);
  GCLoadingCircle::OnBack([open = std::weak_ptr(waiting)] {
    if (const auto callback = open.lock()) std::exchange(*callback, nullptr)({});
  });
  return [waiting](const HttpResponse& response) { std::exchange(*waiting, nullptr)(response); };
}

void HttpClientHelper::Send(const std::string& url, const Json::Value& request, const HttpCallback& callback,
                            const std::string& tag) {
  std::string data;
  GCBase64P::base64_encode(Value::write(request) + "\n", data);
  send(HttpMethod::Post, url, "tag=1&size=" + std::to_string(data.size()) + "&data=" + data, callback, tag);
}

bool HttpClientHelper::ParseData(const HttpResponse& response, int& returnCode, Json::Value& answer) {
  const std::string& body = response.body;
  if (response.status != kGood || body.find("ret") == std::string::npos) return false;
  // An answer has the form "ret=CODE,size=N,data=TEXT". If it has fewer than two commas, all that follows its
  // first 5 bytes is read as TEXT.
  size_t first = std::min(body.find(','), body.size()), second = body.find(',', first + 1);
  std::string data = second == std::string::npos ? body : body.substr(second + 1);
  if (first < kCodePrefix || data.size() < kDataPrefix) return false;
  returnCode = Value::integer(body.substr(kCodePrefix, first - kCodePrefix));
  std::string text;
  if (GCBase64P::base64_decode(std::string_view(data).substr(kDataPrefix), text) < 0) return false;
  return Value::parse(text.c_str(), answer);  // c_str: a zero byte ends the text
}

void HttpClientHelper::GetPhoto(const std::string& url, const HttpCallback& callback,
                                const std::string& tag) {
  send(HttpMethod::Get, url, "", callback, tag);
}
void HttpClientHelper::GetPlayersPhoto(const std::string& url, const HttpCallback& callback,
                                       const std::string& tag) {
  send(HttpMethod::Get, url, "", callback, tag, [](std::string& photo) { photo = PlainPhoto(photo); });
}
void HttpClientHelper::GetOwnPhoto(const std::string& url, const HttpCallback& callback) {
  send(HttpMethod::Get, url, "", callback, "", [](std::string& photo) { photo = PhotoForUpload(photo); });
}
void HttpClientHelper::ParsePhoto(const HttpResponse& response, std::string& bytes) {
  if (response.status == kGood) bytes = response.body;
}
void HttpClientHelper::ParseKakaoPhoto(const HttpResponse& response, std::string& bytes) {
  ParsePhoto(response, bytes);
}

void HttpClientHelper::SendTranslate(const Json::Value& request, const HttpCallback& callback) {
  std::string url = ServerSettings::translationUrl() + "?key=" + UrlEncode(ServerSettings::translationKey());
  std::string source = Value::text(request, "source");
  if (!source.empty()) url += "&source=" + UrlEncode(source);
  url += "&target=" + UrlEncode(Value::text(request, "target"));
  const Json::Value& texts = Value::member(request, "q");
  for (size_t i = 0; texts.isArray() && i < texts.size(); ++i) {
    url += "&q=" + UrlEncode(Value::text(Value::element(texts, i)));
  }
  send(HttpMethod::Get, url, "", CancelOnBack(callback));
}

bool HttpClientHelper::ParseTranslateData(const HttpResponse& response, Json::Value& answer) {
  return response.status == kGood && !response.body.empty() && Value::parse(response.body, answer);
}

std::string HttpClientHelper::UrlEncode(const std::string& text) {
  std::string out;
  for (unsigned char c : text) {
    bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
                 c == '.' || c == '_' || c == '~';
    if (plain) {
      out += static_cast<char>(c);
    } else if (c == ' ') {
      out += '+';
    } else {
      out += {'%', ToHex(c >> 4), ToHex(c & 15)};
    }
  }
  return out;
}

char HttpClientHelper::ToHex(int value) { return "0123456789ABCDEF"[value & 15]; }
