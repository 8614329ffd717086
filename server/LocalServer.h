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
    std::function<int64_t()> millis;         // measures the delay of Fault::Late; empty: real time
    std::string storeKey;                    // checks purchases and sign-ins; empty: the key in dataDirectory
    bool trustsAnyId = false;                // accepts platform ids without a proof: some phones give none
  };

  // With Error the server does not carry out the request. The other faults only spoil or delay the answer.
  enum class Fault { None, Late, CutOff, Empty, NotJson, WrongKinds, Error };

  LocalServer();
  ~LocalServer();

  // False when the port is taken, or the data or the content cannot be opened; getTrouble() says which, for
  // people to read.
  bool start(const Options& options);
  const std::string& getTrouble() const { return trouble; }
  // Starts again with the last options, on the same port.
  bool start() { return start(Options(latest)); }
  void stop();  // keeps the port reserved for the next start

  int port() const;
  std::string address() const;  // such as "http://127.0.0.1:8080/"

  // Changes an operator's setting; server/README.md lists the settings. An empty value counts as unset.
  void set(const std::string& name, const std::string& value);

  // Sets the fault of one endpoint or file ("user_login.php", "noti_us.txt"), or of all with "".
  void setFault(const std::string& endpoint, Fault fault,
                std::chrono::milliseconds late = std::chrono::seconds(3));
  // Simulates a bad line: on average one in `oneIn` requests is lost or late. 0 ends this.
  // The same seed spoils the same requests.
  void setLine(int oneIn, unsigned seed = 1);
  int countLateRequests() const;

  // Runs a command such as "fault all late 500"; server/README.md lists all. False when the command fails.
  bool command(const std::string& line);

 private:
  struct Running;
  class KeptPort;
  std::unique_ptr<Running> running;
  std::unique_ptr<KeptPort> kept;
  Options latest;
  std::string trouble;
};
