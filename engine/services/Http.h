// Sends HTTP requests, many at once, on a thread of its own. The answers come on the main thread.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Callback.h"

enum class HttpMethod { Get, Post };

struct HttpRequest {
  HttpMethod method = HttpMethod::Post;
  std::string url;  // http and https only; anything else fails
  std::string tag;  // not sent, but given to the callback
  std::string body;
  Ptr<Ref> userData;
  // Optional: changes the body of a good answer before the callback gets it. May take long, since it runs on
  // another thread.
  void (*prepare)(std::string& body) = nullptr;
};

struct HttpResponse {
  HttpRequest request;
  bool success = false;  // an answer with status 200 to 299 came
  int status = 0;        // 0 without a complete answer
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
  void setReadTimeout(int seconds);     // 20 unless set; a transfer may take the sum of both timeouts
  // Calls back once, also after a failure, but never from inside `send`. Nothing is called when the
  // callback's target has been destroyed. A failed request is not sent again.
  void send(const HttpRequest& request, const HttpCallback& callback);
  int getPendingCount() const;  // requests whose callback has not been called yet
  int countTransfers() const;   // requests that the worker has not finished yet

 private:
  HttpClient();
  struct Worker;
  std::shared_ptr<Worker> worker_;
  int connectTimeout_ = 10, readTimeout_ = 20;
};

bool isWebAddress(const std::string& url);  // http or https
