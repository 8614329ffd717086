// The HTTP client: many transfers at once on workers, answers on the main thread.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Callback.h"

enum class HttpMethod { Get, Post };

struct HttpRequest {
  HttpMethod method = HttpMethod::Post;
  std::string url;  // http and https only; anything else fails
  std::string tag;  // comes back with the answer, also on failures
  std::string body;
  Ptr<Ref> userData;
  size_t maxBytes = 32u << 20;  // a longer answer fails
  // Works on the body of a good answer before anybody gets it, on a thread where it may take its time.
  void (*prepare)(std::string& body) = nullptr;
};

struct HttpResponse {
  HttpRequest request;
  bool success = false;  // an answer with status 200 to 299 came
  int status = 0;        // 0 when there was no answer
  std::string error;
  std::string body;
};

using HttpCallback = Callback<void(const HttpResponse&)>;

class HttpClient {
 public:
  // Made on first use. `destroy` ends all transfers without callbacks.
  static HttpClient& instance();
  static void destroy();
  ~HttpClient();

  void setConnectTimeout(int seconds);  // 10 unless set; for transfers started afterwards
  void setReadTimeout(int seconds);     // 20 unless set; every transfer ends within both
  // Calls back exactly once, never from inside `send`; an answer for a target that has gone is dropped. The
  // client never retries.
  void send(const HttpRequest& request, const HttpCallback& callback);
  int getPendingCount() const;  // sent and not yet called back
  int countTransfers() const;   // whose answers are still to come from the worker

 private:
  HttpClient();
  struct Worker;
  std::shared_ptr<Worker> worker_;
  int connectTimeout_ = 10, readTimeout_ = 20;
};

bool isWebAddress(const std::string& url);  // http or https
