#include "engine/services/Http.h"

#include <curl/curl.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/scene/Director.h"

namespace {

// What the other threads need for a request. Has no counted objects (Ref.h), because only the main thread may
// use those.
struct Transfer {
  int number = 0;
  HttpMethod method = HttpMethod::Post;
  std::string url, body;
  void (*prepare)(std::string&) = nullptr;
  long connectTimeout = 0, readTimeout = 0;
  std::string answer;
};

struct Outcome {
  int status = 0;
  std::string error, body;
};

bool isGood(int status) { return status >= 200 && status < 300; }

size_t takeBytes(char* bytes, size_t size, size_t count, void* user) {
  auto* transfer = static_cast<Transfer*>(user);
  if (transfer->answer.size() > 32 << 20) return 0;  // ends the transfer
  transfer->answer.append(bytes, size * count);
  return size * count;
}

// Leaves out the "Expect" header, which would delay the body by a second with some servers.
curl_slist* plainHeaders() {
  static curl_slist* headers = curl_slist_append(nullptr, "Expect:");
  return headers;
}

CURL* openTransfer(Transfer* transfer) {
  CURL* handle = curl_easy_init();
  if (!handle) return nullptr;
  curl_easy_setopt(handle, CURLOPT_PRIVATE, transfer);
  curl_easy_setopt(handle, CURLOPT_URL, transfer->url.c_str());
  curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // the program can end without waiting for a DNS look-up
  curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, transfer->connectTimeout);
  curl_easy_setopt(handle, CURLOPT_TIMEOUT, transfer->connectTimeout + transfer->readTimeout);
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, plainHeaders());
  curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "gzip");
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, takeBytes);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer);
  if (transfer->method == HttpMethod::Post) {
    curl_easy_setopt(handle, CURLOPT_POST, 1L);
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer->body.size()));
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer->body.data());
  }
  return handle;
}

Outcome judge(CURL* handle, CURLcode code, Transfer& transfer) {
  if (code != CURLE_OK) return {0, curl_easy_strerror(code), {}};
  long status = 0;
  curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
  return {static_cast<int>(status), {}, std::move(transfer.answer)};
}

std::unique_ptr<HttpClient>& shared() {
  static std::unique_ptr<HttpClient> client;
  return client;
}

}  // namespace

struct HttpClient::Worker : std::enable_shared_from_this<Worker> {
  // `waiting` and `lastNumber` are for the main thread only.
  struct Waiting {
    HttpRequest request;
    HttpCallback callback;
  };
  std::map<int, Waiting> waiting;
  int lastNumber = 0;
  std::thread thread, workshop;  // `workshop` calls HttpRequest::prepare

  // Shared between the threads.
  std::mutex mutex;
  std::vector<std::unique_ptr<Transfer>> queue;
  // By request number, so that answers which are ready together are delivered in the order of the requests.
  std::map<int, Outcome> done;
  std::atomic<int> underWay = 0;
  std::deque<std::pair<std::unique_ptr<Transfer>, Outcome>> unprepared;
  std::condition_variable toPrepare;
  bool stopping = false;
  CURLM* multi = curl_multi_init();

  ~Worker() {
    stop();
    curl_multi_cleanup(multi);
  }

  void start(std::unique_ptr<Transfer> transfer) {
    {
      std::lock_guard lock(mutex);
      queue.push_back(std::move(transfer));
    }
    if (!thread.joinable()) thread = std::thread([this] { run(); });
    curl_multi_wakeup(multi);
  }

  void stop() {
    if (!thread.joinable()) return;
    {
      std::lock_guard lock(mutex);
      stopping = true;
    }
    curl_multi_wakeup(multi);
    toPrepare.notify_all();
    thread.join();
    if (workshop.joinable()) workshop.join();
  }

  void run() {
    std::map<CURL*, std::unique_ptr<Transfer>> running;
    while (takeQueue(running)) {
      int active = 0;
      curl_multi_perform(multi, &active);
      finishDone(running);
      curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    for (auto& [handle, transfer] : running) close(handle);
  }

  bool takeQueue(std::map<CURL*, std::unique_ptr<Transfer>>& running) {
    std::vector<std::unique_ptr<Transfer>> fresh;
    {
      std::lock_guard lock(mutex);
      if (stopping) return false;
      fresh.swap(queue);
    }
    for (auto& transfer : fresh) {
      CURL* handle = openTransfer(transfer.get());
      if (handle && curl_multi_add_handle(multi, handle) == CURLM_OK) {
        running[handle] = std::move(transfer);
      } else {
        curl_easy_cleanup(handle);
        report(transfer->number, {0, "no transfer can be started", {}});
      }
    }
    return true;
  }

  void finishDone(std::map<CURL*, std::unique_ptr<Transfer>>& running) {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      CURL* handle = message->easy_handle;
      auto transfer = std::move(running[handle]);
      running.erase(handle);
      Outcome outcome = judge(handle, message->data.result, *transfer);
      close(handle);
      if (transfer->prepare && isGood(outcome.status)) {
        prepareLater(std::move(transfer), std::move(outcome));
      } else {
        report(transfer->number, std::move(outcome));
      }
    }
  }

  void prepareLater(std::unique_ptr<Transfer> transfer, Outcome outcome) {
    if (!workshop.joinable()) workshop = std::thread([this] { prepareAll(); });
    std::lock_guard lock(mutex);
    unprepared.emplace_back(std::move(transfer), std::move(outcome));
    toPrepare.notify_all();
  }

  void prepareAll() {
    std::unique_lock lock(mutex);
    while (true) {
      toPrepare.wait(lock, [this] { return stopping || !unprepared.empty(); });
      if (stopping) return;
      auto [transfer, outcome] = std::move(unprepared.front());
      unprepared.pop_front();
      lock.unlock();
      transfer->prepare(outcome.body);
      report(transfer->number, std::move(outcome));
      lock.lock();
    }
  }

  void close(CURL* handle) {
    curl_multi_remove_handle(multi, handle);
    curl_easy_cleanup(handle);
  }

  // Can be called on any thread.
  void report(int number, Outcome outcome) {
    {
      std::lock_guard lock(mutex);
      done[number] = std::move(outcome);
    }
    Director::instance().post([worker = weak_from_this()] {
      if (auto alive = worker.lock()) alive->deliver();
    });
    --underWay;
  }

  void deliver() {
    std::map<int, Outcome> outcomes;
    {
      std::lock_guard lock(mutex);
      outcomes.swap(done);
    }
    for (auto& [number, outcome] : outcomes) answer(number, std::move(outcome));
  }

  void answer(int number, Outcome outcome) {
    auto entry = waiting.find(number);
    if (entry == waiting.end()) return;
    Waiting done = std::move(entry->second);
    waiting.erase(entry);
    HttpResponse response;
    response.request = std::move(done.request);
    response.status = outcome.status;
    response.success = isGood(outcome.status);
    response.error = std::move(outcome.error);
    response.body = std::move(outcome.body);
    done.callback(response);
  }
};

HttpClient::HttpClient() {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)ready;
  worker_ = std::make_shared<Worker>();
}

HttpClient::~HttpClient() {
  worker_->waiting.clear();  // so that no callback is called any more
  worker_->stop();
}

HttpClient& HttpClient::instance() {
  if (!shared()) shared().reset(new HttpClient);
  return *shared();
}

void HttpClient::destroy() { shared().reset(); }

void HttpClient::setConnectTimeout(int seconds) { connectTimeout_ = seconds; }
void HttpClient::setReadTimeout(int seconds) { readTimeout_ = seconds; }
int HttpClient::getPendingCount() const { return static_cast<int>(worker_->waiting.size()); }
int HttpClient::countTransfers() const { return worker_->underWay; }

void HttpClient::send(const HttpRequest& request, const HttpCallback& callback) {
  int number = ++worker_->lastNumber;
  worker_->waiting[number] = {request, callback};
  ++worker_->underWay;
  if (!isWebAddress(request.url)) {
    worker_->report(number, {0, "not a web address", {}});
    return;
  }
  auto transfer = std::make_unique<Transfer>();
  transfer->number = number;
  transfer->method = request.method;
  transfer->url = request.url;
  transfer->body = request.body;
  transfer->prepare = request.prepare;
  transfer->connectTimeout = connectTimeout_;
  transfer->readTimeout = readTimeout_;
  worker_->start(std::move(transfer));
}
