#include "LocalServer.h"

#include <glib.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <future>
#include <map>
#include <mutex>
#include <sstream>
#include <thread>
#include <unordered_map>
#include <utility>

#include "Classes/core/Languages.h"
#include "Content.h"
#include "Database.h"
#include "Frame.h"
#include "Request.h"
#include "StoreReceipt.h"
#include "Trouble.h"
#include "requests/Families.h"
#include "requests/Operator.h"
#include "requests/Shared.h"

namespace {

constexpr size_t kLongestBody = 700'000;  // bytes; enough for a request with a photo
constexpr int kCallersAtOnce = 32;
constexpr int kPatience = 5;  // seconds that the server waits for a caller who neither sends nor receives
constexpr int kBadRequest = 400, kForbidden = 403, kNotFound = 404, kTooLarge = 413, kServerError = 500;

}  // namespace

struct LocalServer::Running {
  explicit Running(Options wanted) : options(std::move(wanted)) {}

  Options options;
  std::string home;
  Database db;
  Content content;
  std::unordered_map<std::string, Request> requests;
  std::mutex work;  // guards `db`
  Trouble trouble;
  httplib::Server http;
  int listener = -1;
  std::thread thread;
  std::promise<void> isReady;

  // The address by which the caller reached this server, perhaps through a proxy that encrypts the way.
  std::string homeFor(const httplib::Request& in) const {
    if (!in.has_header("Host")) return home;
    const bool isEncrypted = in.get_header_value("X-Forwarded-Proto") == "https";
    return (isEncrypted ? "https://" : "http://") + in.get_header_value("Host") + "/";
  }

  void answerPost(const httplib::Request& in, httplib::Response& out, const httplib::ContentReader& read) {
    const std::string endpoint = in.matches[1];
    std::string body;  // read piece by piece, since httplib itself refuses forms above 8 KB
    const bool isWhole = read([&body](const char* more, size_t count) {
      body.append(more, count);
      return body.size() <= kLongestBody;
    });
    if (!isWhole) return fail(out, kTooLarge);
    const Trouble::Luck luck = trouble.drawLuck(endpoint);
    if (luck == Trouble::Luck::Unheard) return hangUp(out);
    bool isAwaited = luck != Trouble::Luck::HeardLate || trouble.hold(options.clock);
    const std::optional<Json::Value> fields = readRequestFrame(body);
    if (!fields) return fail(out, kBadRequest);
    if (trouble.faultOf(endpoint) == Fault::Error) return fail(out, kServerError);
    std::unique_lock lock(work);
    Call call{db, content, options.storeKey, options.trustsAnyId};
    call.in["now"] = options.clock();
    call.in["home"] = homeFor(in);
    Json::Value answer = answerRequest(requests.at(endpoint), *fields, call);
    lock.unlock();
    trouble.spoil(endpoint, answer);
    if (luck == Trouble::Luck::AnsweredLate) isAwaited = trouble.hold(options.clock);
    if (luck == Trouble::Luck::Unanswered || !isAwaited) return hangUp(out);
    const bool isJson = trouble.faultOf(endpoint) != Fault::NotJson;
    send(endpoint, out, writeAnswerFrame(isJson ? writeJson(answer) : "no JSON at all"), "text/plain");
  }

  bool operate(const std::string& line) {
    std::lock_guard lock(work);
    Call call{db, content, options.storeKey, options.trustsAnyId};
    call.in["now"] = options.clock();
    db.begin();
    const bool done = ::operate(call, line);
    return db.end(done) && done;
  }

  void sendFile(const std::string& name, httplib::Response& out, const std::string& bytes, const char* type) {
    if (bytes.empty()) return fail(out, kNotFound);
    const Fault fault = trouble.faultOf(name);
    const bool isGarbage = fault == Fault::NotJson || fault == Fault::WrongKinds;
    send(name, out, isGarbage ? "not what was asked for" : bytes, type);
  }

  void send(const std::string& name, httplib::Response& out, std::string body, const char* type) {
    switch (trouble.faultOf(name)) {
      case Fault::Error:
        return fail(out, kServerError);
      case Fault::Empty:
        return;
      case Fault::Late:
        trouble.delay(name, options.millis);
        break;
      case Fault::CutOff: {
        size_t whole = body.size();
        body.resize(whole / 2);
        return out.set_content_provider(whole, type, [body](size_t offset, size_t, httplib::DataSink& sink) {
          if (offset == 0) sink.write(body.data(), body.size());
          return false;
        });
      }
      default:
        break;
    }
    out.set_content(std::move(body), type);
  }

  static void hangUp(httplib::Response& out) {
    out.set_content_provider(1, "text/plain", [](size_t, size_t, httplib::DataSink&) { return false; });
  }
  static void fail(httplib::Response& out, int status) { out.status = status; }

  void addFiles() {
    using In = const httplib::Request&;
    using Out = httplib::Response&;
    static const std::map<std::string, const char*> types = {
        {"zip", "application/zip"}, {"png", "image/png"}, {"jpg", "image/jpeg"}};
    http.Get(R"(/noti_(\w+)\.txt)", [this](In in, Out out) {
      int language = kLanguageCount;
      while (language > 0 && in.matches[1] != languageCode(language)) --language;
      std::lock_guard lock(work);
      const std::string text = language ? maintenanceText(db, content, language) : "";
      sendFile(in.path.substr(1), out, text, "text/plain; charset=utf-8");
    });
    http.Get(R"(/(?:packages|pictures)/(\w+\.(zip|png|jpg)))", [this](In in, Out out) {
      sendFile(in.matches[1], out, content.file(in.path.substr(1)), types.at(in.matches[2]));
    });
    http.Get(R"(/photo/(\w+\.(png|jpg)))", [this](In in, Out out) {
      Json::Value values;
      values["name"] = in.matches[1].str();
      std::unique_lock lock(work);
      const Json::Value photo = db.row("SELECT picture FROM photos WHERE name = :name", values);
      lock.unlock();
      sendFile("photo", out, textOf(photo["picture"]), types.at(in.matches[2]));
    });
    http.Get("/language/translate/v2", [this](In in, Out out) {
      if (in.get_param_value("key").empty()) return fail(out, kForbidden);
      const int language = findLanguage(in.get_param_value("target"));
      const std::string text =
          content.translated(in.get_param_value("q"), language ? language : kEnglishLanguage);
      // The game expects a text that is escaped for HTML, as the real translation service sends it.
      const std::unique_ptr<char, void (*)(void*)> escaped(g_markup_escape_text(text.c_str(), -1), g_free);
      Json::Value answer;
      answer["data"]["translations"][0]["translatedText"] = escaped.get();
      sendFile("translate", out, writeJson(answer), "application/json");
    });
    const auto addPage = [this](const char* address, const char* page) {
      http.Get(address, [this, page](In, Out out) {
        sendFile(page, out, content.file(page), "text/html; charset=utf-8");
      });
    };
    addPage("/store.html", "store.html");
    addPage("/free_event1_page.php", "rating.html");
  }

  void setUpHttp() {
    http.new_task_queue = [this] {
      auto* threads = new httplib::ThreadPool(kCallersAtOnce);
      isReady.set_value();
      return threads;
    };
    // Closes each connection after its first answer. An idle connection would occupy one of the threads.
    http.set_keep_alive_max_count(1);
    http.set_read_timeout(kPatience);
    http.set_write_timeout(kPatience);
    http.set_payload_max_length(kLongestBody);
    http.set_tcp_nodelay(true);
    http.set_socket_options([this](socket_t socket) {
      listener = socket;
      // Replaces httplib's own options, which would let two servers share a port.
      const int yes = 1;
      setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http.Post(R"(/(\w+\.php))",
              [this](const httplib::Request& in, httplib::Response& out, const httplib::ContentReader& read) {
                if (!requests.contains(in.matches[1]) || in.is_multipart_form_data())
                  return fail(out, kNotFound);
                answerPost(in, out, read);
              });
    addFiles();
  }

  // A game that went on with the old content would show other prices than the server takes.
  void endSessionsAfterUpdate() {
    Json::Value values;
    values["packages"] = writeJson(content.packages());
    db.change(R"(
        UPDATE players SET user_key = ''
        WHERE :packages NOT IN (SELECT value FROM settings WHERE name = 'packages'))",
              values);
    db.change("INSERT OR REPLACE INTO settings VALUES ('packages', :packages)", values);
  }

  // Returns why the start failed, or "".
  std::string start() {
    std::error_code error;
    std::filesystem::create_directories(options.dataDirectory, error);
    if (error) return options.dataDirectory.string() + ": " + error.message();
    if (!db.open(options.dataDirectory / "server.db")) return db.getTrouble();
    if (options.storeKey.empty()) options.storeKey = readStoreKey(options.dataDirectory);
    if (!options.clock) options.clock = [] { return time(nullptr); };
    content.open(options.contentDirectory);
    if (!db.attachContent(options.contentDirectory))
      return "the content in " + options.contentDirectory.string() +
             " is missing or too old; ./play makes build/content.server anew";
    for (auto family : kFamilies) {
      for (Request& request : family()) requests.emplace(request.endpoint, std::move(request));
    }
    setUpHttp();
    if (options.port == 0) {
      options.port = http.bind_to_any_port(options.address);
    } else if (!http.bind_to_port(options.address, options.port)) {
      return "port " + std::to_string(options.port) + " is taken, or " + options.address +
             " is no address of this computer";
    }
    if (options.port <= 0) return options.address + " is no address of this computer";
    endSessionsAfterUpdate();
    ::listen(listener, SOMAXCONN);  // httplib lets only five callers wait
    home = "http://" + options.address + ":" + std::to_string(options.port) + "/";
    thread = std::thread([this] { http.listen_after_bind(); });
    // Waits until the server has created its threads: g++ 14's sanitizers fail when the caller of start()
    // creates threads at the same time.
    isReady.get_future().wait();
    return "";
  }

  ~Running() {
    trouble.end();
    http.stop();
    if (thread.joinable()) thread.join();
  }
};

class LocalServer::KeptPort {
 public:
  explicit KeptPort(int port) {
    const int yes = 1;
    sockaddr_in any{};
    any.sin_family = AF_INET;
    any.sin_port = htons(static_cast<uint16_t>(port));
    // Lets the server bind the port while this socket still holds it.
    setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    bind(socket_, reinterpret_cast<sockaddr*>(&any), sizeof any);
  }
  ~KeptPort() { close(socket_); }
  KeptPort(const KeptPort&) = delete;

 private:
  const int socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

LocalServer::LocalServer() = default;
LocalServer::~LocalServer() = default;

bool LocalServer::start(const Options& options) {
  stop();
  running = std::make_unique<Running>(options);
  trouble = running->start();
  if (!trouble.empty()) {
    running.reset();
    return false;
  }
  kept.reset();
  latest = running->options;
  return true;
}

void LocalServer::stop() {
  if (!running) return;
  running.reset();
  kept = std::make_unique<KeptPort>(latest.port);
}

int LocalServer::port() const { return running ? running->options.port : 0; }
std::string LocalServer::address() const { return running ? running->home : ""; }

void LocalServer::set(const std::string& name, const std::string& value) {
  if (!running) return;
  std::lock_guard lock(running->work);
  Json::Value values;
  values["name"] = name;
  values["value"] = value;
  running->db.change("INSERT OR REPLACE INTO settings VALUES (:name, :value)", values);
}

void LocalServer::setFault(const std::string& endpoint, Fault fault, std::chrono::milliseconds late) {
  if (running) running->trouble.setFault(endpoint, fault, late);
}
void LocalServer::setLine(int oneIn, unsigned seed) {
  if (running) running->trouble.setLine(oneIn, seed);
}
int LocalServer::countLateRequests() const { return running ? running->trouble.countLateRequests() : 0; }

bool LocalServer::command(const std::string& line) {
  static const std::map<std::string, Fault> faults = {
      {"none", Fault::None},   {"late", Fault::Late},       {"cut-off", Fault::CutOff},
      {"empty", Fault::Empty}, {"no-json", Fault::NotJson}, {"wrong-kinds", Fault::WrongKinds},
      {"error", Fault::Error},
  };
  std::istringstream words(line);
  std::string verb, name, value;
  words >> verb >> name >> std::ws;
  if (verb == "start") return start();
  if (!running) return false;
  if (verb == "stop") {
    stop();
  } else if (verb == "set" && !name.empty()) {
    std::getline(words, value);
    set(name, value);
  } else if (verb == "line") {
    setLine(std::atoi(name.c_str()));
  } else if (verb == "fault") {
    int late = 0;
    if (!(words >> value >> late)) late = 3000;
    if (!faults.contains(value)) return false;
    setFault(name == "all" ? "" : name, faults.at(value), std::chrono::milliseconds(late));
  } else {
    return running->operate(line);
  }
  return true;
}
