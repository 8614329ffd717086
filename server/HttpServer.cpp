#include "HttpServer.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <map>
#include <thread>
#include <utility>
#include <vector>

namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;
using Clock = std::chrono::steady_clock;

constexpr size_t kMostCallers = 500, kMostFromOneAddress = 400;
constexpr Clock::duration kMostPatience = seconds(60);
constexpr size_t kBytesASecond = 8000;       // whoever is as fast never tries our patience
constexpr size_t kLongestRequest = 800'000;  // a photo, and room for the head
constexpr int kBytesUnderWay = 64 * 1024;    // few, so that we see how fast they leave

// The library promises no way to see who calls before a thread is busy with him, nor to let go of somebody
// who keeps us waiting. So this door stands on three inner parts, the same in all of Debian 12:
// `process_and_close_socket`, `process_request` and `svr_sock_`. With another version look at them again.
static_assert(std::string_view(CPPHTTPLIB_VERSION) == "0.11.4");

// The library hands each new connection over here, on the thread that takes them in.
class Door : public httplib::TaskQueue {
 public:
  explicit Door(std::function<void()> close) : close_(std::move(close)) {}
  void enqueue(std::function<void()> welcome) override { welcome(); }
  void shutdown() override { close_(); }

 private:
  std::function<void()> close_;
};

using EndOfLine = int (*)(int, sockaddr*, socklen_t*);

std::pair<std::string, int> nameOf(int socket, EndOfLine end) {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  char host[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
  auto* any = reinterpret_cast<sockaddr*>(&address);
  if (end(socket, any, &length) != 0 ||
      getnameinfo(any, length, host, sizeof host, port, sizeof port, NI_NUMERICHOST | NI_NUMERICSERV) != 0)
    return {};
  return {host, std::atoi(port)};
}

// Waiting for the other end takes patience, and every byte that gets through gives some back: a slow phone
// may take its time, but not who sends a byte now and then.
class Line : public httplib::Stream {
 public:
  Line(int socket, Clock::duration patience) : socket_(socket), patience_(patience) {
    std::tie(address_, port_) = nameOf(socket, getpeername);
  }

  const std::string& address() const { return address_; }
  // When our patience ends unless something comes; never while the other end waits for us.
  Clock::time_point givenUpAt() const { return givenUpAt_; }

  ssize_t read(char* bytes, size_t size) override {
    if (next_ == end_) {
      if (received_ > kLongestRequest || !await(POLLIN)) return -1;
      const ssize_t count = recv(socket_, heard_.data(), heard_.size(), MSG_DONTWAIT);
      if (count <= 0) return count;
      next_ = 0;
      end_ = static_cast<size_t>(count);
      received_ += end_;
      calmDown(end_);
    }
    const size_t count = std::min(size, end_ - next_);
    std::copy_n(heard_.data() + next_, count, bytes);
    next_ += count;
    return static_cast<ssize_t>(count);
  }
  ssize_t write(const char* bytes, size_t size) override {
    for (size_t sent = 0; sent < size;) {
      if (!await(POLLOUT)) return -1;
      const ssize_t count = send(socket_, bytes + sent, size - sent, MSG_DONTWAIT | MSG_NOSIGNAL);
      if (count <= 0) return -1;
      sent += static_cast<size_t>(count);
      calmDown(static_cast<size_t>(count));
    }
    return static_cast<ssize_t>(size);
  }
  bool is_readable() const override { return await(POLLIN); }
  bool is_writable() const override { return await(POLLOUT); }
  void get_remote_ip_and_port(std::string& ip, int& port) const override {
    ip = address_;
    port = port_;
  }
  void get_local_ip_and_port(std::string& ip, int& port) const override {
    std::tie(ip, port) = nameOf(socket_, getsockname);
  }
  socket_t socket() const override { return socket_; }

 private:
  bool await(short event) const {
    const Clock::time_point before = Clock::now();
    givenUpAt_ = before + patience_;
    pollfd line{socket_, event, 0};
    const int ready = poll(&line, 1, static_cast<int>(patience_ / milliseconds(1)));
    givenUpAt_ = Clock::time_point::max();
    patience_ = std::max(Clock::duration::zero(), patience_ - (Clock::now() - before));
    return ready > 0;
  }
  void calmDown(size_t bytes) {
    const Clock::duration more = patience_ + milliseconds(bytes * 1000 / kBytesASecond);
    patience_ = std::max(patience_, std::min(kMostPatience, more));
  }

  const int socket_;
  std::string address_;
  int port_ = 0;
  mutable Clock::duration patience_;
  mutable std::atomic<Clock::time_point> givenUpAt_ = Clock::time_point::max();
  std::array<char, 16384> heard_;
  size_t next_ = 0, end_ = 0;  // of what has been heard and not read yet
  size_t received_ = 0;
};

}  // namespace

struct HttpServer::Talk {
  Talk(int socket, Clock::duration patience) : line(socket, patience) {}
  Line line;
  std::thread thread;
  bool isLeaving = false;
};

HttpServer::HttpServer(std::chrono::seconds patience) : patience_(patience) {
  new_task_queue = [this] {
    // The library lets only five wait outside, and turns others away for a second or more.
    ::listen(svr_sock_, SOMAXCONN);
    return new Door([this] { endAll(); });
  };
  set_tcp_nodelay(true);
  set_socket_options([](socket_t socket) {
    // Two servers must not share a port, as the library's own choice would let them.
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &kBytesUnderWay, sizeof kBytesUnderWay);
  });
}
HttpServer::~HttpServer() = default;

bool HttpServer::process_and_close_socket(socket_t socket) {
  std::lock_guard lock(mutex_);
  Talk& talk = *talks_.emplace_back(std::make_unique<Talk>(socket, patience_));
  if (makeRoom(talk.line.address())) {
    try {
      talk.thread = std::thread([this, &talk] { converse(talk); });
      return true;
    } catch (const std::system_error&) {  // the machine has no thread left
    }
  }
  talks_.pop_back();
  close(socket);
  return false;
}

// Who keeps us waiting has to go before anybody who waits for an answer.
bool HttpServer::makeRoom(const std::string& address) {
  std::vector<Talk*> all, neighbours;  // the newcomer too
  for (const auto& talk : talks_) {
    if (talk->isLeaving) continue;
    all.push_back(talk.get());
    if (talk->line.address() == address) neighbours.push_back(talk.get());
  }
  const bool isCrowd = neighbours.size() > kMostFromOneAddress;
  if (!isCrowd && all.size() <= kMostCallers) return true;
  Talk* slowest = *std::ranges::min_element(isCrowd ? neighbours : all, {},
                                            [](const Talk* talk) { return talk->line.givenUpAt(); });
  if (slowest->line.givenUpAt() == Clock::time_point::max()) {
    if (isCrowd) return false;
    std::map<std::string, size_t> places;
    for (const Talk* talk : all) ++places[talk->line.address()];
    const auto& [fullest, count] =
        *std::ranges::max_element(places, {}, [](const auto& house) { return house.second; });
    if (count < 2 * neighbours.size()) return false;
    // The last one there has hardly begun to wait.
    slowest = *std::ranges::find_if(all.rbegin(), all.rend(),
                                    [&](const Talk* talk) { return talk->line.address() == fullest; });
  }
  slowest->isLeaving = true;
  ::shutdown(slowest->line.socket(), SHUT_RDWR);
  return true;
}

void HttpServer::converse(Talk& talk) {
  bool isClosed = false;
  process_request(talk.line, true, isClosed, nullptr);
  std::unique_lock lock(mutex_);
  ::shutdown(talk.line.socket(), SHUT_RDWR);
  close(talk.line.socket());
  std::thread before = std::exchange(ended_, std::move(talk.thread));
  talks_.remove_if([&talk](const auto& other) { return other.get() == &talk; });
  changed_.notify_all();
  lock.unlock();
  if (before.joinable()) before.join();
}

// Nobody is listened to any more, but an answer still goes out if that takes no time.
void HttpServer::endAll() {
  std::unique_lock lock(mutex_);
  for (const int side : {SHUT_RD, SHUT_RDWR}) {
    for (const auto& talk : talks_) ::shutdown(talk->line.socket(), side);
    changed_.wait_for(lock, milliseconds(500), [this] { return talks_.empty(); });
  }
  changed_.wait(lock, [this] { return talks_.empty(); });
  std::thread last = std::move(ended_);
  lock.unlock();
  if (last.joinable()) last.join();
}
