// Stands in for the game's account, login, game, image and file servers, all behind one port.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

class LocalServer {
 public:
  struct Options {
    std::string address = "127.0.0.1";
    int port = 0;                            // 0: any free port
    std::filesystem::path dataDirectory;     // accounts and players; made when missing
    std::filesystem::path contentDirectory;  // what the content maker wrote for servers ("content.server")
    std::function<int64_t()> clock;          // seconds since 1970, called on any thread; empty: the system's
    std::function<int64_t()> millis;         // measures the delay of late answers; real time when empty
    std::string storeKey;                    // signs store purchases; by default readStoreKey(dataDirectory)
    bool trustsAnyId = false;                // accepts platform ids without a proof, which some phones lack
  };

  // Ways to misbehave. Only Error keeps the request from being done; the others spoil its answer.
  enum class Fault { None, Late, CutOff, Empty, NotJson, WrongKinds, Error };

  LocalServer();
  ~LocalServer();

  // False when the port is taken or the data cannot be opened; getTrouble() says which, for people to read.
  bool start(const Options& options);
  const std::string& getTrouble() const { return trouble; }
  // Starts again with the last options, on the same port.
  bool start() { return start(Options(latest)); }
  void stop();  // keeps the port reserved for the next start

  int port() const;
  // "http://127.0.0.1:8080/": the base address of all five servers.
  std::string address() const;

  // Changes a setting of the operator; README.md lists them. An empty value counts as none.
  void set(const std::string& name, const std::string& value);

  // Sets the fault of one endpoint or file ("user_login.php", "noti_us.txt"), or of all with "".
  void setFault(const std::string& endpoint, Fault fault,
                std::chrono::milliseconds late = std::chrono::seconds(3));
  // Simulates a bad line: on average one in `oneIn` requests, or its answer, is lost or late; 0 ends it. The
  // same seed spoils the same requests. The server's clock measures the delays, so game time must go on.
  void setLine(int oneIn, unsigned seed = 1);
  int getHeld() const;  // how many requests and answers are being delayed

  // Runs a line of a script such as "fault all late 500"; README.md lists the commands. Returns false when
  // the line makes no sense or the server is not running.
  bool command(const std::string& line);

 private:
  struct Running;
  class KeptPort;
  std::unique_ptr<Running> running;
  std::unique_ptr<KeptPort> kept;  // set while the server is stopped
  Options latest;
  std::string trouble;
};
