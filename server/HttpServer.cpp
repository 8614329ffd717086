#include "HttpServer.h"

#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <map>
#include <ranges>
#include <thread>
#include <utility>
#include <vector>

namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;
using Clock = std::chrono::steady_clock;

constexpr size_t kMostUnseen = 400;  // newcomers
constexpr milliseconds kOutside(
    300);  // for a crowd's newcomers, however many; then others give up their places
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

// So many, or this part of the files that we may open: each caller takes one, and often a second.
size_t atMost(size_t many, int part) {
  static const size_t all = [] {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    return files.rlim_cur;
  }();
  return std::min<size_t>(many, all / part);
}

using EndOfLine = int (*)(int, sockaddr*, socklen_t*);

std::pair<std::string, int> nameOf(int socket, EndOfLine end) {
  sockaddr_storage address{};
  socklen_t length = sizeof address;
  char host[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
  auto* any = reinterpret_cast<sockaddr*>(&address);
  if (end(socket, any, &length) != 0) return {};
  // A home has a whole network of these, and one machine takes a new one whenever it likes.
  auto& wide = reinterpret_cast<sockaddr_in6&>(address).sin6_addr;
  if (address.ss_family == AF_INET6 && !IN6_IS_ADDR_V4MAPPED(&wide)) std::fill_n(wide.s6_addr + 8, 8, 0);
  if (getnameinfo(any, length, host, sizeof host, port, sizeof port, NI_NUMERICHOST | NI_NUMERICSERV) != 0)
    return {};
  return {host, std::atoi(port)};
}

// Waiting for the other end takes patience, and every byte that gets through gives some back: a slow phone
// may take its time, but not who sends a byte now and then.
class Line : public httplib::Stream {
 public:
  Line(int socket, std::string address, Clock::duration patience)
      : socket_(socket), address_(std::move(address)), patience_(patience) {}
  ~Line() override { close(socket_); }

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
    port = nameOf(socket_, getpeername).second;
  }
  void get_local_ip_and_port(std::string& ip, int& port) const override {
    std::tie(ip, port) = nameOf(socket_, getsockname);
  }
  socket_t socket() const override { return socket_; }

 private:
  bool await(short event) const {
    const Clock::time_point before = Clock::now();
    silentSince_ = before - silence_;
    pollfd line{socket_, event, 0};
    const int ready = poll(&line, 1, static_cast<int>(patience_ / milliseconds(1)));
    silentSince_ = Clock::time_point::max();
    const Clock::duration waited = Clock::now() - before;
    patience_ = std::max(Clock::duration::zero(), patience_ - waited);
    silence_ += waited;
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
    const Clock::duration worth = milliseconds(bytes * 1000 / kBytesASecond);
    patience_ = std::max(patience_, std::min(kMostPatience, patience_ + worth));
    silence_ = std::max(Clock::duration::zero(), silence_ - milliseconds(bytes));  // a photo may be slow
  }

  const int socket_;
  const std::string address_;
  mutable Clock::duration patience_;
  mutable Clock::duration silence_{};  // a byte now and then does not end it
  mutable std::atomic<Clock::time_point> silentSince_ = Clock::time_point::max();
  std::array<char, 16384> heard_;
  size_t next_ = 0, end_ = 0;  // of what has been heard and not read yet
  std::atomic<size_t> received_ = 0;
  size_t headBytes_ = 0, lineBytes_ = 0, headLines_ = 0;
};

}  // namespace

struct HttpServer::Talk {
  Talk(int socket, const std::string& address, Address& itsHome, Clock::duration patience)
      : line(socket, address, patience), home(itsHome) {}
  Line line;
  Address& home;
  bool isLeaving = false;
  enum { Speaks, Waits, IsAtWork } turn = Speaks;
  std::string player;
  Clock::time_point came, due;
  std::condition_variable called;
  size_t unread = 0;  // bytes of the answer
  bool hasAsked() const { return came != Clock::time_point(); }
  static thread_local Talk* current;
};
thread_local HttpServer::Talk* HttpServer::Talk::current = nullptr;

struct HttpServer::Address {
  std::deque<int> outside;
  Clock::time_point nextPlace;  // somebody gives it up then
  size_t talks = 0;
  std::vector<Talk*> callers;               // without those who are leaving
  std::vector<Talk*> waiting;               // of these, for their turn
  std::map<std::string, size_t> questions;  // that each player has here
  size_t atWork = 0;

  void endQuestion(Talk& talk) {
    if (talk.turn == Talk::IsAtWork) --atWork;
    if (talk.turn == Talk::Waits) std::erase(waiting, &talk);
    talk.turn = Talk::Speaks;
    const auto count = questions.find(talk.player);
    if (--count->second == 0) questions.erase(count);
  }
};

HttpServer::HttpServer(std::chrono::seconds patience) : patience_(patience) {
  new_task_queue = [this] {
    // The library lets only five stand there, and turns others away for a second or more.
    ::listen(svr_sock_, kMostUnseen);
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

// Who comes to a full address waits outside, and keeps nobody waiting but those behind him. If he drove out
// another at once, a crowd would be back as fast, and we were busy with nothing else.
bool HttpServer::process_and_close_socket(socket_t socket) {
  do {
    // All together, since the lock may be long in coming.
    std::vector<std::pair<std::string, int>> newcomers;
    while (socket != INVALID_SOCKET) {
      newcomers.emplace_back(nameOf(socket, getpeername).first, socket);
      socket = newcomers.size() < atMost(kMostUnseen, 8) ? nextOutside(0) : INVALID_SOCKET;
    }
    std::unique_lock lock(mutex_);
    for (const auto& [name, newcomer] : newcomers) {
      addresses_[name].outside.push_back(newcomer);
      ++outside_;
    }
    for (auto& [name, home] : addresses_) letIn(name, home);
    std::erase_if(addresses_,
                  [](const auto& home) { return home.second.talks == 0 && home.second.outside.empty(); });
    while (outside_ > atMost(8000, 4)) turnAway();
    if (outside_ == 0) return true;
    lock.unlock();
    socket = nextOutside(1);
  } while (svr_sock_ != INVALID_SOCKET);
  return true;
}

socket_t HttpServer::nextOutside(int millis) const {
  pollfd door{svr_sock_, POLLIN, 0};
  return poll(&door, 1, millis) > 0 ? accept(door.fd, nullptr, nullptr) : INVALID_SOCKET;
}

// Somebody of the longest queue, by lot, since we know nobody there.
void HttpServer::turnAway() {
  const auto length = [](const auto& address) { return address.second.outside.size(); };
  std::deque<int>& queue = std::ranges::max_element(addresses_, {}, length)->second.outside;
  std::swap(queue[draws_() % queue.size()], queue.back());
  close(queue.back());
  queue.pop_back();
  --outside_;
}

void HttpServer::letIn(const std::string& name, Address& home) {
  const Clock::time_point now = Clock::now();
  while (!home.outside.empty() && talks_ < kMostThreads) {
    const bool isFull = home.callers.size() >= atMost(kMostFromOneAddress, 5) ||
                        (callers_.size() >= atMost(kMostCallers, 4) && home.callers.size() >= kCrowd);
    if (isFull && now < home.nextPlace) return;
    const Clock::duration each = kOutside / home.outside.size();
    if (isFull) home.nextPlace = now + std::max<Clock::duration>(each, milliseconds(1));
    takeIn(std::make_unique<Talk>(home.outside.front(), name, home, patience_));
    home.outside.pop_front();
    --outside_;
  }
}

void HttpServer::takeIn(std::unique_ptr<Talk> newcomer) {
  Talk& talk = *newcomer;
  ++talk.home.talks;
  ++talks_;
  talk.home.callers.push_back(&talk);
  callers_.push_back(&talk);
  if (makeRoom(talk)) {
    try {
      if (free_ == 0) {
        threads_.emplace_back([this] { serve(); });
      } else {
        --free_;
      }
      newcomers_.push_back(std::move(newcomer));
      return arrived_.notify_one();
    } catch (const std::system_error&) {  // the machine has no thread left
    }
  }
  forget(talk);
}

// Who has kept us waiting for a moment goes first, and so does who has done it longest where most have not
// asked yet. Then, of those who play, whose turn would come last; of the others anybody, since we cannot tell
// them apart. False when it is the newcomer who goes.
bool HttpServer::makeRoom(const Talk& newcomer) {
  const Address& home = newcomer.home;
  // Who closes the game right after a sale has left when we take him in; but hundreds who do that want
  // nothing.
  if (home.callers.size() > kCrowd && !newcomer.line.isOpen()) return false;
  const bool isCrowd = home.callers.size() > atMost(kMostFromOneAddress, 5);
  if (!isCrowd && callers_.size() <= atMost(kMostCallers, 4)) return true;
  const auto silence = [](const Talk* talk) { return talk->line.silentSince(); };
  const Clock::duration moment = Clock::duration(patience_) / 15;  // that newcomers need to speak
  const Clock::time_point now = Clock::now();
  // Whose phone has no network for some moments is not in a crowd's way. But who says nothing for longer is
  // in everybody's, however few share his address.
  const auto order = [&](const Talk* talk) {
    return std::pair(talk->home.callers.size() <= kCrowd && silence(talk) > now - 5 * moment, silence(talk));
  };
  Talk* leaving = *std::ranges::min_element(isCrowd ? home.callers : callers_, {}, order);
  if (leaving->line.silentSince() > now - moment) {
    const Address& fullest = std::ranges::max_element(addresses_, {}, [](const auto& address) {
                               return address.second.callers.size();
                             })->second;
    const Address& crowd = fullest.callers.size() < 2 * home.callers.size() ? home : fullest;
    std::vector<Talk*> players, others;
    for (Talk* talk : crowd.waiting) (talk->player.empty() ? others : players).push_back(talk);
    if (crowd.waiting.size() <= crowd.callers.size() / 2) {
      // On a busy machine hundreds may not have got to speak at all: then the last to come.
      const auto speech = [&](const Talk* talk) { return std::pair(talk->hasAsked(), silence(talk)); };
      leaving = *std::ranges::min_element(crowd.callers | std::views::reverse, {}, speech);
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
  std::erase(talk.home.callers, &talk);
  std::erase(callers_, &talk);
  unread_ -= talk.unread;
  if (talk.turn != Talk::Waits) return;
  talk.home.endQuestion(talk);
  talk.called.notify_one();
}

void HttpServer::forget(Talk& talk) {
  if (!talk.isLeaving) letGo(talk);
  --talks_;
  --talk.home.talks;
}

HttpServer::Turn::Turn(HttpServer& server, const std::string& player) : server_(server) {
  await(player, false);
}

void HttpServer::Turn::beginAnew() {
  end();
  await(std::string(Talk::current->player), true);
}

void HttpServer::Turn::await(const std::string& player, bool isLater) {
  std::unique_lock lock(server_.mutex_);
  Talk& talk = *Talk::current;
  if (talk.isLeaving) return;
  size_t& questions = talk.home.questions[player];
  talk.player = player;
  talk.came = Clock::now() + milliseconds(isLater ? 500 + server_.draws_() % 1000 : 0);
  talk.due = talk.came + std::min(questions++, kCrowd) * kPutOff;
  talk.turn = Talk::Waits;
  talk.home.waiting.push_back(&talk);
  server_.callNext(talk.home);
  while (talk.turn == Talk::Waits) {
    if (talk.line.isOpen()) {
      talk.called.wait_for(lock, kLook);
      server_.callNext(talk.home);  // for whom it was too early before
    } else {
      talk.home.endQuestion(talk);
    }
  }
  if (talk.turn == Talk::IsAtWork) talk_ = &talk;
}

void HttpServer::Turn::end() {
  if (!talk_) return;
  std::lock_guard lock(server_.mutex_);
  Address& home = talk_->home;
  home.endQuestion(*std::exchange(talk_, nullptr));
  server_.callNext(home);
}

void HttpServer::callNext(Address& home) {
  const Clock::time_point now = Clock::now();
  auto ready = home.waiting | std::views::filter([now](const Talk* talk) { return talk->came <= now; });
  if (home.atWork >= kAtOnce || ready.empty()) return;
  // One time in three it is whoever has waited longest: else who is put off could wait for ever.
  const auto when = draws_() % 3 == 0 ? &Talk::came : &Talk::due;
  Talk* next = *std::ranges::min_element(ready, {}, [when](const Talk* talk) { return talk->*when; });
  next->turn = Talk::IsAtWork;
  next->called.notify_one();
  std::erase(home.waiting, next);
  ++home.atWork;
}

void HttpServer::expectAnswer(size_t bytes) {
  std::lock_guard lock(mutex_);
  if (Talk::current->isLeaving) return;
  Talk::current->unread += bytes;
  unread_ += bytes;
  while (unread_ > mostUnread) {
    const auto unreadAt = [](const auto& address) {
      size_t all = 0;
      for (const Talk* talk : address.second.callers) all += talk->unread;
      return all;
    };
    const std::vector<Talk*>& callers = std::ranges::max_element(addresses_, {}, unreadAt)->second.callers;
    std::map<std::string, size_t> players;
    for (const Talk* talk : callers) players[talk->player] += talk->unread;
    const std::string greediest =
        std::ranges::max_element(players, {}, [](const auto& player) { return player.second; })->first;
    letGo(**std::ranges::find_if(
        callers, [&greediest](const Talk* talk) { return talk->unread > 0 && talk->player == greediest; }));
  }
}

bool HttpServer::endLongest() {
  std::lock_guard lock(mutex_);
  Talk* longest = Talk::current;
  for (Talk* talk : longest->home.callers) {
    const bool isUnheard = talk->turn != Talk::IsAtWork && talk->unread == 0;
    if (isUnheard && talk->line.received() > longest->line.received()) longest = talk;
  }
  if (longest == Talk::current) return false;
  letGo(*longest);
  return true;
}

void HttpServer::serve() {
  while (true) {
    std::unique_lock lock(mutex_);
    arrived_.wait(lock, [this] { return !newcomers_.empty(); });
    const std::unique_ptr<Talk> talk = std::move(newcomers_.front());
    newcomers_.pop_front();
    if (!talk) return;
    lock.unlock();
    Talk::current = talk.get();
    bool isClosed = false;
    // The library packs for whoever wishes it. Its other ways than this one take a hundred times as long, and
    // 10 MB each.
    process_request(talk->line, true, isClosed, [](httplib::Request& in) {
      const bool isWished = in.get_header_value("Accept-Encoding").find("gzip") != std::string::npos;
      in.headers.erase("Accept-Encoding");
      if (isWished) in.set_header("Accept-Encoding", "gzip");
    });
    lock.lock();
    forget(*talk);
    ++free_;
    changed_.notify_all();
    lock.unlock();  // before the line is closed, which takes longer
  }
}

// Nobody is listened to any more, but an answer still goes out if that takes no time.
void HttpServer::endAll() {
  std::unique_lock lock(mutex_);
  for (auto& [name, home] : addresses_) std::ranges::for_each(std::exchange(home.outside, {}), ::close);
  for (const int side : {SHUT_RD, SHUT_RDWR}) {
    for (const Talk* talk : callers_) ::shutdown(talk->line.socket(), side);
    changed_.wait_for(lock, milliseconds(500), [this] { return talks_ == 0; });
  }
  changed_.wait(lock, [this] { return talks_ == 0; });
  newcomers_.resize(threads_.size());
  arrived_.notify_all();
  lock.unlock();
  for (std::thread& thread : threads_) thread.join();
}
