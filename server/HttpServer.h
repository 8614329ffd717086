// The library's HTTP server behind a door of our own: whoever is slow, on a bad line or on purpose, keeps
// neither others nor the end waiting.
#pragma once

#include <httplib.h>

#include <chrono>
#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

// A thread for each caller. When all places are taken, the one whom we have waited for longest makes room.
class HttpServer : public httplib::Server {
 public:
  // It waits so long for a caller who keeps silent.
  explicit HttpServer(std::chrono::seconds patience);
  ~HttpServer() override;

 private:
  struct Talk;

  bool process_and_close_socket(socket_t socket) override;
  bool makeRoom(const std::string& address);
  void converse(Talk& talk);
  void endAll();

  const std::chrono::seconds patience_;
  std::mutex mutex_;
  std::condition_variable changed_;
  std::list<std::unique_ptr<Talk>> talks_;
  std::thread ended_;  // the latest; whoever ends next waits for it, so that nobody new has to
};
