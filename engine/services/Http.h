// Sends HTTP requests, many at once. The answers come on the main thread.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Callback.h"

enum class HttpMethod { Get, Post };

struct HttpRequest {
  HttpMethod method = HttpMethod::Post;
  std::string url;  // http or https
  std::string tag;  // not sent, but given to the callback
  std::string body;
  Ptr<Ref> userData;
  // Optional: changes the body of a successful answer before the callback gets it. Runs on another thread.
  void (*prepare)(std::string& body) = nullptr;
};

struct HttpResponse {
  HttpRequest request;
  bool success = false;  // status 200 to 299
  int status = 0;        // 0 without a complete answer
  std::string error;
  std::string body;
};

using HttpCallback = Callback<void(const HttpResponse&)>;

class HttpClient {
 public:
  static HttpClient& instance();
  static void destroy();  // ends all transfers and drops their callbacks
  ~HttpClient();

  void setConnectTimeout(int seconds);  // 10 unless set
  void setReadTimeout(int seconds);     // 20 unless set
  void send(const HttpRequest& request, const HttpCallback& callback);
  int getPendingCount() const;  // requests whose callback has not been called yet
  int countTransfers() const;   // requests on which other threads are still working

 private:
  HttpClient();
  struct Worker;
  std::shared_ptr<Worker> worker_;
  int connectTimeout_ = 10, readTimeout_ = 20;
};

bool isWebAddress(const std::string& url);  // http or https
