// The library's HTTP server behind a door of our own: whoever is slow, on a bad line or on purpose, keeps
// neither others nor the end waiting.
#pragma once

#include <httplib.h>

#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <random>
#include <string>
#include <thread>
#include <vector>

// A thread for each caller, and then for the next one. When all places are taken, the one whom we have waited
// for longest makes room.
class HttpServer : public httplib::Server {
  struct Talk;
  struct Address;

 public:
  // It waits so long for a caller who keeps silent.
  explicit HttpServer(std::chrono::seconds patience);
  ~HttpServer() override;

  // The rest is for whoever answers, on the caller's thread.

  // A few callers of each address are at work together, and the others wait for their turn here. It comes in
  // the order of their questions, but each that a player has here already puts off his next: who piles them
  // up keeps himself waiting, and nobody for ever. Those whom we do not know, without a name, count as one
  // player.
  class Turn {
   public:
    Turn(HttpServer& server, const std::string& player);
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;
    ~Turn() { end(); }
    explicit operator bool() const { return talk_; }  // false when the caller has gone in the meantime
    void end();
    void beginAnew();  // in a second, more or less: so nobody always comes first

   private:
    void await(const std::string& player, bool isLater);
    HttpServer& server_;
    Talk* talk_ = nullptr;
  };

  // An answer stays in memory until it has been read. When all of them take more than this, the address with
  // most of them loses some.
  size_t mostUnread = 0;
  void expectAnswer(size_t bytes);

  // Lets go of the longest request that is coming in from the caller's address. False when it is his own.
  bool endLongest();

 private:
  bool process_and_close_socket(socket_t socket) override;
  socket_t nextOutside(int millis) const;
  void turnAway();
  void letIn(const std::string& name, Address& home);
  void takeIn(std::unique_ptr<Talk> newcomer);
  bool makeRoom(const Talk& newcomer);
  void letGo(Talk& talk);
  void forget(Talk& talk);
  void callNext(Address& home);
  void serve();
  void endAll();

  const std::chrono::seconds patience_;
  std::mutex mutex_;  // a crowd takes it thousands of times a second
  std::condition_variable changed_;
  std::minstd_rand draws_;
  std::map<std::string, Address> addresses_;
  std::vector<Talk*> callers_;
  size_t outside_ = 0;  // who wait to become callers
  size_t talks_ = 0;    // with callers who are leaving
  size_t unread_ = 0;   // bytes
  std::vector<std::thread> threads_;
  size_t free_ = 0;                              // of them, and no newcomer waits for these
  std::deque<std::unique_ptr<Talk>> newcomers_;  // nobody at all sends a thread home
  std::condition_variable arrived_;
};
