#include <fcntl.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <atomic>
#include <thread>

#include "Client.h"
#include "server/Database.h"

namespace {

struct Program {
  pid_t pid = 0;
  std::string address;

  explicit Program(const std::filesystem::path& data) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return;
    pid = fork();
    if (pid == 0) {
      dup2(ends[1], STDOUT_FILENO);
      execl(SERVER_PROGRAM, "server", "--data", data.c_str(), "--content", CONTENT, nullptr);
      _exit(127);
    }
    close(ends[1]);
    for (char c; read(ends[0], &c, 1) == 1 && c != '\n';) address += c;
    close(ends[0]);
  }
  int end(int signal) const {
    int status = 0;
    kill(pid, signal);
    waitpid(pid, &status, 0);
    return status;
  }
};

// Kills the server `delay` milliseconds after it has answered twice.
class Killer {
 public:
  Killer(const Program& program, int delay)
      : thread_([=, this, &program] {
          while (answered < 2) std::this_thread::sleep_for(std::chrono::milliseconds(1));
          std::this_thread::sleep_for(std::chrono::milliseconds(delay));
          program.end(SIGKILL);
        }) {}
  ~Killer() {
    answered = 2;
    thread_.join();
  }
  std::atomic<int> answered = 0;

 private:
  std::thread thread_;
};

TEST_F(ServerTest, KilledWhileWritingKeepsWhatItAnswered) {
  std::filesystem::path data = options.dataDirectory / "killed";
  std::vector<std::string> players;
  for (int round = 0; round < 4; ++round) {
    Program program(data);
    ASSERT_NE("", program.address);
    Killer killer(program, 37 * round);
    for (int i = 0;; ++i) {
      std::string body = frame(writeJson(profile("P" + std::to_string(round) + "." + std::to_string(i))));
      Json::Value answer = unpack(fetch(program.address + "user_sign_up.php", &body));
      if (answer.isNull()) break;
      EXPECT_EQ("1", answer["result"].asString());
      players.push_back(answer["user_id"].asString());
      ++killer.answered;
    }
  }
  EXPECT_GT(players.size(), 4u);

  Program program(data);
  EXPECT_EQ(0, program.end(SIGTERM));
  Database db;
  ASSERT_TRUE(db.open(data / "server.db"));
  EXPECT_EQ("ok", db.row("PRAGMA integrity_check")["integrity_check"].asString());
  EXPECT_TRUE(db.row("PRAGMA foreign_key_check").isNull());
  for (const std::string& player : players) {
    EXPECT_FALSE(db.row(("SELECT 1 FROM players WHERE user_id = " + player).c_str()).isNull());
  }
}

// Games store the server's address, so it must stay the same when the server starts again.
TEST_F(ServerTest, TheProgramKeepsItsAddress) {
  const std::filesystem::path data = options.dataDirectory / "kept";
  bool isKept = false;
  for (int i = 0; i < 5 && !isKept; ++i) {  // another test may take the port in between
    const Program first(data);
    first.end(SIGTERM);
    const Program again(data), beside(data);
    isKept = first.address == again.address;
    EXPECT_EQ("", beside.address) << "the port is taken";
    again.end(SIGTERM);
    beside.end(SIGTERM);
  }
  EXPECT_TRUE(isKept);
}

// After a kill the server still has every purchase that it answered, and at most one that it did not answer.
TEST_F(ServerTest, KilledInTheMiddleOfPlayForgetsNothing) {
  const std::filesystem::path data = options.dataDirectory / "killed";
  auto program = std::make_unique<Program>(data);
  auto post = [&](const std::string& endpoint, const Json::Value& request) {
    std::string body = frame(writeJson(request));
    return unpack(fetch(program->address + endpoint, &body));
  };
  Json::Value player = post("user_sign_up.php", profile("Mina"));
  player["from"] = 1;
  int tiles = 0;
  for (int round = 0; round < 4; ++round) {
    Json::Value home = post("login.php", player);
    ASSERT_EQ("1", home["result"].asString());
    player["user_key"] = home["user_key"];
    const int there = static_cast<int>(home["farm_b_list"].size());
    EXPECT_TRUE(there == tiles || there == tiles + 1) << there << " tiles, and " << tiles << " were answered";
    EXPECT_EQ(std::to_string(700 - 20 * there), home["gold"].asString());
    tiles = there;
    auto killer = std::make_unique<Killer>(*program, 23 * round * round);
    Json::Value tile =
        json("{'area_type':0,'object_key':0,'object_no':200000,'object_state':0,'object_direction':0}");
    tile["user_id"] = home["user_id"];
    tile["user_key"] = home["user_key"];
    for (;; ++tiles, ++killer->answered) {
      tile["key"] = 1000 * round + tiles + 1;
      tile["x"] = 1 + tiles % 8 * 2;
      tile["y"] = 1 + tiles / 8 * 2;
      const Json::Value answer = post("object_install.php", tile);
      if (answer["result"] != "1") break;
    }
    killer.reset();
    program = std::make_unique<Program>(data);
  }
  EXPECT_GT(tiles, 2);
  program->end(SIGTERM);
}

}  // namespace
