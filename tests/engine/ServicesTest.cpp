#include <SDL_mixer.h>
#include <gtest/gtest.h>
#include <httplib.h>
#include <sys/stat.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/services/Audio.h"
#include "engine/services/Files.h"
#include "engine/services/Http.h"
#include "engine/services/SettingsStore.h"
#include "support/Play.h"

namespace fs = std::filesystem;

TEST(Files, NamesStayInTheirDirectory) {
  for (const char* name : {"", "/etc/passwd", "../secret", "a/../../b", "a\\..\\b", "a/.."}) {
    EXPECT_FALSE(staysInside(name)) << name;
  }
  for (const char* name : {"a.png", "image/a.png", "..a/b", "a..b"}) EXPECT_TRUE(staysInside(name)) << name;
}

TEST(Files, ThePackageIsFoundBehindTheSearchPath) {
  Play play;
  Files& files = Files::instance();
  std::string root = files.getWritablePath();
  ASSERT_TRUE(files.write(root + "package/a.txt", "packaged"));
  ASSERT_TRUE(files.write(root + "package/b.txt", "packaged"));
  ASSERT_TRUE(files.write(root + "newer/a.txt", "newer"));
  files.setPackagePath(root + "package");
  files.setSearchPath(root + "newer");
  std::string text;
  EXPECT_TRUE(files.read("a.txt", text));
  EXPECT_EQ(text, "newer");
  EXPECT_TRUE(files.read("b.txt", text));
  EXPECT_EQ(text, "packaged");
  EXPECT_FALSE(files.read("../newer/a.txt", text));
  EXPECT_FALSE(files.exists("newer"));
  files.setSearchPath("");
}

TEST(Files, AFailedWriteLeavesTheOldFile) {
  Play play;
  std::string place = Files::instance().getWritablePath() + "place";
  ASSERT_TRUE(Files::instance().write(place + "/file", "old"));
  EXPECT_FALSE(Files::instance().write(place, "a directory stands there"));
  EXPECT_EQ(std::distance(fs::directory_iterator(place), fs::directory_iterator()), 1);
}

TEST(SettingsStore, KeepsItsValuesPrivate) {
  Play play;
  std::string file = Files::instance().getWritablePath() + "kept.json";
  SettingsStore& store = SettingsStore::instance();
  store.open(file);
  EXPECT_EQ(store.getInt("missing", -1), -1);
  store.setBool("yes", true);
  store.setInt("number", -5);
  const std::string odd = "\"\xff\n\t\xe4\xbd\xa0 =";
  store.setText("text", odd);
  store.open(file);  // writes the changed settings, then reads them from the file
  EXPECT_TRUE(store.getBool("yes"));
  EXPECT_EQ(store.getInt("number"), -5);
  EXPECT_EQ(store.getText("text"), odd);
  struct stat state;
  ASSERT_EQ(stat(file.c_str(), &state), 0);
  EXPECT_EQ(state.st_mode & 0777, 0600u);
}

TEST(SettingsStore, PutsADamagedFileAside) {
  Play play;
  std::string file = Files::instance().getWritablePath() + "kept.json";
  for (const char* text : {"{\"a\":", "[1]", "{\"a\":{}}", ""}) {
    ASSERT_TRUE(Files::instance().write(file, text));
    SettingsStore::instance().open(file);
    EXPECT_EQ(SettingsStore::instance().getText("a", "none"), "none");
    std::string aside;
    EXPECT_TRUE(Files::instance().read(file + ".damaged", aside));
    EXPECT_EQ(aside, text);
  }
}

namespace {

class HttpTest : public testing::Test {
 protected:
  HttpTest() {
    server_.Post("/echo",
                 [](const httplib::Request& in, httplib::Response& out) { out.set_content(in.body, "x/y"); });
    server_.Get("/wish", [](const httplib::Request& in, httplib::Response& out) {
      out.set_content(in.get_header_value("Accept-Encoding"), "x/y");
    });
    server_.Get("/slow", [this](const httplib::Request&, httplib::Response&) {
      ++slow_;
      while (!stopping_) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    server_.Get("/long", [](const httplib::Request&, httplib::Response& out) {
      out.set_content(std::string(5000, 'x'), "x/y");
    });
    server_.Get("/endless", [](const httplib::Request&, httplib::Response& out) {
      out.set_chunked_content_provider("x/y", [](size_t, httplib::DataSink& sink) {
        const std::string more(1 << 20, 'x');
        return sink.write(more.data(), more.size());
      });
    });
    server_.Get("/to-file", [](const httplib::Request&, httplib::Response& out) {
      out.set_redirect("file:///etc/passwd");
    });
    server_.new_task_queue = [] { return new httplib::ThreadPool(20); };
    port_ = server_.bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { server_.listen_after_bind(); });
  }
  ~HttpTest() override {
    HttpClient::destroy();
    stopping_ = true;
    server_.stop();
    thread_.join();
  }

  HttpRequest get(const std::string& path) const {
    HttpRequest request;
    request.method = HttpMethod::Get;
    request.url =
        path.find("://") == std::string::npos ? "http://127.0.0.1:" + std::to_string(port_) + path : path;
    request.tag = path;
    return request;
  }
  HttpResponse fetch(const HttpRequest& request) {
    HttpResponse answer;
    int calls = 0;
    HttpClient::instance().send(request, [&](const HttpResponse& response) {
      answer = response;
      ++calls;
    });
    EXPECT_EQ(calls, 0) << "never from inside send";
    waitFor([&] { return calls > 0; });
    EXPECT_EQ(calls, 1);
    return answer;
  }
  void waitFor(const std::function<bool()>& done) {
    for (int i = 0; i < 100'000 && !done(); ++i) {
      play_.frame(0);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(done());
  }

  Play play_;
  httplib::Server server_;
  std::thread thread_;
  std::atomic<bool> stopping_ = false;
  std::atomic<int> slow_ = 0;  // how many requests for /slow have arrived
  int port_ = 0;
};

}  // namespace

TEST_F(HttpTest, AnswersComeBackWithTheirTag) {
  HttpRequest request = get("/echo");
  request.method = HttpMethod::Post;
  request.body = std::string("a\0b&=%", 6);
  HttpResponse answer = fetch(request);
  EXPECT_TRUE(answer.success);
  EXPECT_EQ(answer.status, 200);
  EXPECT_EQ(answer.body, request.body);
  EXPECT_EQ(answer.request.tag, "/echo");
  EXPECT_EQ(fetch(get("/wish")).body, "gzip") << "answers come packed";
}

TEST_F(HttpTest, FailuresSayWhy) {
  const struct {
    HttpRequest request;
    int status;
  } cases[] = {{get("/missing"), 404},
               {get("/to-file"), 0},
               {get("/endless"), 0},
               {get("file:///etc/passwd"), 0},
               {get("http://127.0.0.1:1/"), 0},
               {get("no address://"), 0}};
  for (const auto& [request, status] : cases) {
    HttpResponse answer = fetch(request);
    EXPECT_FALSE(answer.success) << request.tag;
    EXPECT_EQ(answer.status, status) << request.tag;
    EXPECT_EQ(answer.error.empty(), status != 0) << request.tag;
    EXPECT_EQ(answer.request.tag, request.tag);
  }
}

TEST_F(HttpTest, ASlowTransferDelaysNoOtherAndEndsInTime) {
  int late = 0;
  const auto askSlowly = [&](int longest) {
    HttpClient::instance().setConnectTimeout(longest);
    HttpClient::instance().setReadTimeout(longest);
    HttpClient::instance().send(
        get("/slow"), [&](const HttpResponse& answer) { late += answer.status == 0 && !answer.success; });
  };
  for (int i = 0; i < 10; ++i) {
    askSlowly(1000);
    // Waits until the server has taken the request: only a few new connections fit into its queue.
    waitFor([&] { return slow_ > i; });
  }
  HttpRequest quick = get("/echo");
  quick.method = HttpMethod::Post;
  EXPECT_TRUE(fetch(quick).success);
  EXPECT_EQ(late, 0);
  askSlowly(1);
  waitFor([&] { return late == 1; });
  EXPECT_TRUE(play_.engine().isBusy());
  stopping_ = true;
  waitFor([&] { return !play_.engine().isBusy(); });
  EXPECT_EQ(late, 1);
}

TEST_F(HttpTest, PreparingAnAnswerDelaysNoOther) {
  static std::atomic<bool> mayEnd = false;
  HttpRequest work = get("/long");
  work.prepare = [](std::string& body) {
    while (!mayEnd) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    body.resize(3);
  };
  std::string prepared;
  HttpClient::instance().send(work, [&](const HttpResponse& answer) { prepared = answer.body; });
  EXPECT_EQ(fetch(get("/long")).body.size(), 5000u);
  EXPECT_EQ(prepared, "");
  EXPECT_TRUE(play_.engine().isBusy());
  mayEnd = true;
  waitFor([&] { return prepared == "xxx"; });
}

TEST_F(HttpTest, ADestroyedClientDropsItsAnswers) {
  int calls = 0;
  for (const char* path : {"/slow", "/long", "no address"}) {
    HttpClient::instance().send(get(path), [&](const HttpResponse&) { ++calls; });
  }
  HttpClient::destroy();
  fetch(get("/long"));
  EXPECT_EQ(calls, 0);
}

TEST(Audio, EqualSoundsAtOneMomentAreHeardOnce) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Play play;
  Audio& audio = Audio::instance();
  audio.setSilent(false);
  const std::string star = "download/files/fluidImage/sounds/ui_dropharvest.ogg";
  for (int i = 0; i < 9; ++i) audio.playEffect(star);
  EXPECT_EQ(Mix_Playing(-1), 1);
  Clock::advance(0.1);
  audio.playEffect(star);
  EXPECT_EQ(Mix_Playing(-1), 2);
  audio.setSilent(true);
}

TEST(Audio, ASilentPieceLastsAsLongAsItIs) {
  Play play;
  Audio& audio = Audio::instance();
  const std::string piece = "client_sounds/bgm_intro.ogg";
  audio.playMusic("client_sounds/missing.ogg", true);
  EXPECT_FALSE(audio.isMusicPlaying());
  audio.playMusic(piece, false);
  EXPECT_TRUE(audio.isMusicPlaying());
  audio.pauseMusic();
  Clock::advance(300);
  EXPECT_TRUE(audio.isMusicPlaying());
  audio.resumeMusic();
  Clock::advance(300);
  EXPECT_FALSE(audio.isMusicPlaying());
  audio.playMusic(piece, true);
  Clock::advance(300);
  EXPECT_TRUE(audio.isMusicPlaying());
  audio.stopMusic();
  EXPECT_FALSE(audio.isMusicPlaying());
}
