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

constexpr int kMostOutside = 400;  // until we take them in
constexpr size_t kMostCallers = 500, kMostFromOneAddress = 400, kMostThreads = 1000;
constexpr size_t kAtOnce = 3;         // callers of one address
constexpr milliseconds kPutOff(500);  // by each question that the player has there already
constexpr size_t kCrowd = 20;         // at one address
constexpr milliseconds kLook(300);    // whether who waits is still there
constexpr Clock::duration kMostPatience = seconds(60);
constexpr size_t kBytesASecond = 8000;       // whoever is as fast never tries our patience
constexpr size_t kLongestRequest = 800'000;  // a photo, and room for the head
constexpr size_t kLongestHead = 16 * 1024;   // what stands before a photo; it takes far more room than its
constexpr size_t kLongestHeadLine = 1000;    // bytes. The first line may be longer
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
  // Since when it has kept us waiting; never while the other end waits for us.
  Clock::time_point silentSince() const { return silentSince_; }
  size_t received() const { return received_; }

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
    return size == 1 && isTooMuch(*bytes) ? -1 : static_cast<ssize_t>(count);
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
  // Whether the other end still listens, as far as one can know.
  bool isOpen() const {
    pollfd line{socket_, POLLRDHUP, 0};
    return poll(&line, 1, 0) == 0;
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
    silentSince_ = before;
    pollfd line{socket_, event, 0};
    const int ready = poll(&line, 1, static_cast<int>(patience_ / milliseconds(1)));
    silentSince_ = Clock::time_point::max();
    patience_ = std::max(Clock::duration::zero(), patience_ - (Clock::now() - before));
    return ready > 0;
  }
  // Only heads are read byte by byte.
  bool isTooMuch(char next) {
    ++headBytes_;
    ++lineBytes_;
    if (next == '\n') {
      ++headLines_;
      lineBytes_ = 0;
    }
    return headBytes_ > kLongestHead || (headLines_ > 0 && lineBytes_ > kLongestHeadLine);
  }
  void calmDown(size_t bytes) {
    const Clock::duration more = patience_ + milliseconds(bytes * 1000 / kBytesASecond);
    patience_ = std::max(patience_, std::min(kMostPatience, more));
  }

  const int socket_;
  std::string address_;
  int port_ = 0;
  mutable Clock::duration patience_;
  mutable std::atomic<Clock::time_point> silentSince_ = Clock::time_point::max();
  std::array<char, 16384> heard_;
  size_t next_ = 0, end_ = 0;  // of what has been heard and not read yet
  std::atomic<size_t> received_ = 0;
  size_t headBytes_ = 0, lineBytes_ = 0, headLines_ = 0;
};

}  // namespace

struct HttpServer::Talk {
  Talk(int socket, Clock::duration patience) : line(socket, patience) {}
  Line line;
  bool isLeaving = false;
  enum { Speaks, Waits, IsAtWork } turn = Speaks;
  std::string player;
  Clock::time_point came, due;
  std::condition_variable called;
  size_t unread = 0;  // bytes of the answer
  static thread_local Talk* current;
};
thread_local HttpServer::Talk* HttpServer::Talk::current = nullptr;

static const auto addressOf = [](const auto& talk) { return talk.line.address(); };
static const auto playerOf = [](const auto& talk) { return talk.player; };

HttpServer::HttpServer(std::chrono::seconds patience) : patience_(patience) {
  new_task_queue = [this] {
    // The library lets only five wait outside, and turns others away for a second or more. But when thousands
    // stand there, everybody else stands behind them.
    ::listen(svr_sock_, kMostOutside);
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
  std::unique_lock lock(mutex_);
  // Whoever comes waits outside until those who have to go are gone.
  changed_.wait(lock, [this] { return talks_.size() < kMostThreads; });
  Talk& talk = *talks_.emplace_back(std::make_unique<Talk>(socket, patience_));
  if (makeRoom(talk.line.address())) {
    try {
      if (free_ == 0) {
        threads_.emplace_back([this] { serve(); });
      } else {
        --free_;
      }
      newcomers_.push_back(&talk);
      arrived_.notify_one();
      return true;
    } catch (const std::system_error&) {  // the machine has no thread left
    }
  }
  talks_.pop_back();
  close(socket);
  return false;
}

// Those of one name who take most together, in the order in which they came.
template <class Name, class Size>
std::vector<HttpServer::Talk*> HttpServer::greediest(const std::vector<Talk*>& talks, Name name, Size size) {
  std::map<std::string, size_t> places;
  std::vector<std::pair<size_t, std::vector<Talk*>>> groups;
  for (Talk* talk : talks) {
    const size_t place = places.try_emplace(name(*talk), groups.size()).first->second;
    if (place == groups.size()) groups.emplace_back();
    groups[place].first += size(*talk);
    groups[place].second.push_back(talk);
  }
  return std::ranges::max_element(groups, {}, [](const auto& group) { return group.first; })->second;
}

// Who has kept us waiting for a moment goes first, and so does who has done it longest where most have not
// asked yet. Then, of those who play, whose turn would come last; of the others anybody, since we cannot tell
// them apart.
bool HttpServer::makeRoom(const std::string& address) {
  std::vector<Talk*> all, neighbours;  // the newcomer too
  for (const auto& talk : talks_) {
    if (talk->isLeaving) continue;
    all.push_back(talk.get());
    if (talk->line.address() == address) neighbours.push_back(talk.get());
  }
  // Who closes the game right after a sale has left when we take him in; but hundreds who do that want
  // nothing.
  if (neighbours.size() > kCrowd && !all.back()->line.isOpen()) return false;
  const bool isCrowd = neighbours.size() > kMostFromOneAddress;
  if (!isCrowd && all.size() <= kMostCallers) return true;
  const auto mostSilent = [](const std::vector<Talk*>& talks) {
    return *std::ranges::min_element(talks, {}, [](const Talk* talk) { return talk->line.silentSince(); });
  };
  Talk* leaving = mostSilent(isCrowd ? neighbours : all);
  const Clock::duration moment = Clock::duration(patience_) / 15;  // that newcomers need to speak
  if (leaving->line.silentSince() > Clock::now() - moment) {
    const std::vector<Talk*> fullest = greediest(all, addressOf, [](const Talk&) { return 1; });
    const std::vector<Talk*>& crowd = fullest.size() < 2 * neighbours.size() ? neighbours : fullest;
    std::vector<Talk*> players, others;
    for (Talk* talk : crowd) {
      if (talk->turn == Talk::Waits) (talk->player.empty() ? others : players).push_back(talk);
    }
    if (players.size() + others.size() <= crowd.size() / 2) {
      leaving = mostSilent(crowd);
    } else if (players.size() > others.size()) {
      leaving = *std::ranges::max_element(players, {}, &Talk::due);
    } else {
      leaving = others[draws_() % others.size()];
    }
  }
  letGo(*leaving);
  return true;
}

void HttpServer::letGo(Talk& talk) {
  talk.isLeaving = true;
  ::shutdown(talk.line.socket(), SHUT_RDWR);
  talk.called.notify_one();
}

HttpServer::Turn::Turn(HttpServer& server, const std::string& player)
    : server_(server), talk_(Talk::current) {
  std::unique_lock lock(server.mutex_);
  talk_->player = player;
  talk_->came = talk_->due = Clock::now();
  const size_t others = std::ranges::count(server.questionsAt(talk_->line.address()), player, &Talk::player);
  talk_->due += std::min(others, kCrowd) * kPutOff;
  talk_->turn = Talk::Waits;
  server.callNext(talk_->line.address());
  while (talk_->turn == Talk::Waits && !talk_->isLeaving && talk_->line.isOpen())
    talk_->called.wait_for(lock, kLook);
  if (talk_->turn == Talk::IsAtWork) return;
  talk_->turn = Talk::Speaks;
  talk_ = nullptr;
}

void HttpServer::Turn::end() {
  if (!talk_) return;
  std::lock_guard lock(server_.mutex_);
  talk_->turn = Talk::Speaks;
  server_.callNext(std::exchange(talk_, nullptr)->line.address());
}

std::vector<HttpServer::Talk*> HttpServer::questionsAt(const std::string& address) const {
  std::vector<Talk*> questions;
  for (const auto& talk : talks_) {
    const bool isLeft = talk->turn == Talk::Waits && talk->isLeaving;
    if (talk->turn != Talk::Speaks && !isLeft && talk->line.address() == address)
      questions.push_back(talk.get());
  }
  return questions;
}

void HttpServer::callNext(const std::string& address) {
  std::vector<Talk*> waiting = questionsAt(address);
  const size_t atWork = std::erase_if(waiting, [](const Talk* talk) { return talk->turn == Talk::IsAtWork; });
  if (atWork >= kAtOnce || waiting.empty()) return;
  // One time in three it is whoever has waited longest: else who is put off could wait for ever.
  const auto when = draws_() % 3 == 0 ? &Talk::came : &Talk::due;
  Talk* next = *std::ranges::min_element(waiting, {}, [when](const Talk* talk) { return talk->*when; });
  next->turn = Talk::IsAtWork;
  next->called.notify_one();
}

void HttpServer::expectAnswer(size_t bytes) {
  std::lock_guard lock(mutex_);
  Talk::current->unread = bytes;
  const auto unread = [](const Talk& talk) { return talk.unread; };
  while (true) {
    std::vector<Talk*> answered;
    size_t all = 0;
    for (const auto& talk : talks_) {
      if (talk->isLeaving || talk->unread == 0) continue;
      answered.push_back(talk.get());
      all += talk->unread;
    }
    if (all <= mostUnread) return;
    letGo(*greediest(greediest(answered, addressOf, unread), playerOf, unread).front());
  }
}

bool HttpServer::endLongest() {
  std::lock_guard lock(mutex_);
  Talk* longest = Talk::current;
  for (const auto& talk : talks_) {
    const bool isComing = !talk->isLeaving && talk->turn == Talk::Speaks && talk->unread == 0;
    if (isComing && talk->line.address() == longest->line.address() &&
        talk->line.received() > longest->line.received())
      longest = talk.get();
  }
  if (longest == Talk::current) return false;
  letGo(*longest);
  return true;
}

void HttpServer::serve() {
  std::unique_lock lock(mutex_);
  while (true) {
    arrived_.wait(lock, [this] { return !newcomers_.empty(); });
    Talk* talk = Talk::current = newcomers_.front();
    newcomers_.pop_front();
    if (!talk) return;
    lock.unlock();
    bool isClosed = false;
    process_request(talk->line, true, isClosed, nullptr);
    lock.lock();
    letGo(*talk);
    close(talk->line.socket());
    talks_.remove_if([talk](const auto& other) { return other.get() == talk; });
    ++free_;
    changed_.notify_all();
  }
}

// Nobody is listened to any more, but an answer still goes out if that takes no time.
void HttpServer::endAll() {
  std::unique_lock lock(mutex_);
  for (const int side : {SHUT_RD, SHUT_RDWR}) {
    for (const auto& talk : talks_) ::shutdown(talk->line.socket(), side);
    changed_.wait_for(lock, milliseconds(500), [this] { return talks_.empty(); });
  }
  changed_.wait(lock, [this] { return talks_.empty(); });
  newcomers_.assign(threads_.size(), nullptr);
  arrived_.notify_all();
  lock.unlock();
  for (std::thread& thread : threads_) thread.join();
}
