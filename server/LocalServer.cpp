#include "LocalServer.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <fstream>
#include <list>
#include <map>
#include <mutex>
#include <random>
#include <sstream>
#include <thread>
#include <unordered_map>
#include <utility>

#include "Classes/core/Languages.h"
#include "Content.h"
#include "Database.h"
#include "Frame.h"
#include "HttpServer.h"
#include "Request.h"
#include "StoreReceipt.h"
#include "requests/Families.h"
#include "requests/Operator.h"
#include "requests/Shared.h"
#include "requests/Translation.h"

namespace {

constexpr size_t kLongestBody = 700'000;  // a request with a photo
constexpr size_t kLongestPath = 100;
constexpr size_t kLight = 64 * 1024;   // a request without a photo
constexpr size_t kMostKnown = 40'000;  // sessions and devices that we remember
constexpr size_t kMostKeys = 6;        // of them, of one player
// Bytes of an address's requests, while they come in and wait. All its lines with an ordinary photo each have
// less: when it is too much, one is longer than that.
constexpr size_t kMostPending = 32 << 20;
constexpr int kMostTries = 15;  // to find a place, a second each; games hang up after 20
constexpr int kBadRequest = 400, kForbidden = 403, kNotFound = 404, kTooLarge = 413, kServerError = 500;

int64_t systemClock() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

// Everything but the result becomes something that nobody expects there.
void mixUpKinds(Json::Value& answer) {
  for (const std::string& name : answer.getMemberNames()) {
    Json::Value& value = answer[name];
    if (name == "result") continue;
    if (value.isString()) {
      value = Json::Value(Json::arrayValue);
      value.append(Json::Value(Json::objectValue));
    } else {
      value = "?";
    }
  }
}

bool isNumber(const Json::Value& value) {
  return value.isNumeric() || (value.isString() && std::to_string(numberOf(value)) == value.asString());
}

// One in so many numbers becomes a wild one, and now and then a list goes on and on. The game still knows its
// answer: the result stays, and the key.
void goWild(Json::Value& value, int oneIn, std::mt19937& draws) {
  static const Json::Value wild[] = {INT32_MAX,
                                     INT32_MIN,
                                     Json::Int64(9e18),
                                     "-9000000000000000000",
                                     1e308,
                                     "-1e308",
                                     "",
                                     "abc",
                                     Json::Value(),
                                     -1,
                                     0,
                                     65536};
  constexpr Json::ArrayIndex kLong = 300;
  const auto happens = [&](int rarely) { return draws() % static_cast<unsigned>(oneIn * rarely) == 0; };
  if (value.isArray()) {
    if (!value.empty() && happens(10)) {
      while (value.size() < kLong) value.append(Json::Value(value[value.size() / 2]));
    }
    for (Json::Value& entry : value) goWild(entry, oneIn, draws);
  } else if (value.isObject()) {
    for (const std::string& name : value.getMemberNames()) {
      if (name != "result" && name != "key") goWild(value[name], oneIn, draws);
    }
  } else if (isNumber(value) && happens(1)) {
    value = wild[draws() % std::size(wild)];
  }
}

}  // namespace

struct LocalServer::Running {
  explicit Running(Options wanted) : options(std::move(wanted)) {}

  Options options;
  std::string home;
  Database db;
  Content content;
  std::unordered_map<std::string, Request> requests;
  std::mutex work;  // one request at a time: database and content belong to it
  HttpServer http{options.patience};
  std::thread thread;

  struct Trouble {
    Fault fault = Fault::None;
    std::chrono::milliseconds late{};
  };
  std::map<std::string, Trouble> troubles;
  std::mutex troubleLock;
  std::condition_variable leaving;
  bool stopping = false;

  Trouble troubleOf(const std::string& endpoint) {
    std::lock_guard lock(troubleLock);
    auto found = troubles.find(endpoint);
    if (found == troubles.end()) found = troubles.find("");
    return found == troubles.end() ? Trouble() : found->second;
  }

  enum class Luck { Good, Unheard, HeardLate, Unanswered, AnsweredLate };
  std::atomic<int> lost = 0;
  unsigned lineSeed = 0;
  std::map<std::string, unsigned> asked;  // so often; the luck of an endpoint depends on no other

  Luck drawLuck(const std::string& endpoint) {
    if (lost <= 0) return Luck::Good;
    std::lock_guard lock(troubleLock);
    std::seed_seq seed{lineSeed, static_cast<unsigned>(std::hash<std::string>()(endpoint)),
                       ++asked[endpoint]};
    std::mt19937 draws(seed);
    return draws() % static_cast<unsigned>(lost) == 0 ? static_cast<Luck>(1 + draws() % 4) : Luck::Good;
  }

  std::atomic<int> wild = 0;
  std::atomic<unsigned> wildSeed = 0;

  // What is late waits for a clock that somebody may steer. Once that has gone on far enough it counts no
  // more, though its thread may need a moment to see it.
  std::list<std::function<bool()>> held;

  void holdUntil(std::unique_lock<std::mutex>& lock, const std::function<int64_t()>& clock, int64_t time) {
    const auto isOver = [&clock, time] { return clock() >= time; };
    const auto place = held.insert(held.end(), isOver);
    while (!stopping && !isOver()) leaving.wait_for(lock, std::chrono::milliseconds(1));
    held.erase(place);
  }
  // False when nobody waits at the other end any more.
  bool hold() {
    constexpr int64_t kPatience = 30;
    std::unique_lock lock(troubleLock);
    const int64_t late = 2 + std::mt19937(++lineSeed)() % 40;
    holdUntil(lock, options.clock, options.clock() + std::min(late, kPatience));
    return late <= kPatience;
  }

  // Bytes of each address's requests, while they come in and wait.
  std::map<std::string, size_t> pending;
  std::mutex pendingLock;

  // A request as it comes in, read here because the library takes only short ones for a form.
  struct Body {
    Running& server;
    const std::string& address;
    std::string bytes;
    bool read(const httplib::ContentReader& reader) {
      return reader([this](const char* more, size_t count) {
        bytes.append(more, count);
        std::unique_lock lock(server.pendingLock);
        const bool isTooMuch = (server.pending[address] += count) > kMostPending;
        lock.unlock();
        return bytes.size() <= kLight ||
               (bytes.size() <= kLongestBody && (!isTooMuch || server.http.endLongest()));
      });
    }
    ~Body() {
      std::lock_guard lock(server.pendingLock);
      if ((server.pending[address] -= bytes.size()) == 0) server.pending.erase(address);
    }
  };

  // Whose each session's key is, and each device, of those who have played since the server began. Of each
  // player we know the latest few, or one could make us forget all others.
  std::unordered_map<std::string, std::string> known;
  std::unordered_map<std::string, std::deque<std::string>> keysOf;
  std::mutex knownLock;

  // All whom we do not know yet share a turn: names are made up easily. To read the whole request may take
  // long, and until its turn the caller may have gone; so this looks for the plain text, which can stand
  // nowhere else, since a text's own quotes are escaped.
  std::string playerIn(const std::string& body) {
    const std::string text = openRequestFrame(body).value_or("");
    std::lock_guard lock(knownLock);
    for (const std::string name : {"\"user_key\":\"", "\"device_id\":\""}) {
      const size_t place = text.find(name), key = place + name.size();
      if (place == text.npos) continue;
      const auto player = known.find(text.substr(key, text.find('"', key) - key));
      if (player != known.end()) return player->second;
    }
    return "";
  }
  void remember(const Call& call) {
    std::lock_guard lock(knownLock);
    if (known.size() >= kMostKnown) {  // who plays on is soon back
      known.clear();
      keysOf.clear();
    }
    const std::string player = call.text("user_id");
    std::deque<std::string>& keys = keysOf[player];
    for (const char* name : {"user_key", "device_id"}) {
      const std::string key = call.text(name);
      if (key.empty()) continue;
      if (std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
      if (keys.size() > kMostKeys) {
        known.erase(keys.front());
        keys.pop_front();
      }
      known[key] = player;
    }
  }

  // The address that the caller reached this server by: it may have several.
  std::string homeFor(const httplib::Request& in) const {
    std::string host = in.get_header_value("Host");
    bool good =
        !host.empty() && host.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789.-:[]") == host.npos;
    return good ? "http://" + host + "/" : home;
  }

  void answerPost(const httplib::Request& in, httplib::Response& out, const httplib::ContentReader& read) {
    const std::string endpoint = in.matches[1];
    Body body{*this, in.remote_addr, {}};
    if (!body.read(read)) return fail(out, kTooLarge);
    const Luck luck = drawLuck(endpoint);
    if (luck == Luck::Unheard) return hangUp(out);
    bool isAwaited = luck != Luck::HeardLate || hold();
    HttpServer::Turn turn(http, playerIn(body.bytes));
    if (!turn) return hangUp(out);
    std::optional<Json::Value> fields = readRequestFrame(body.bytes);
    if (!fields) return fail(out, kBadRequest);
    if (troubleOf(endpoint).fault == Fault::Error) return fail(out, kServerError);
    Json::Value answer;
    for (int tries = 1;; ++tries) {
      if (!fields) fields = readRequestFrame(body.bytes);
      std::unique_lock lock(work);
      Call call{db, content, options.storeKey};
      call.in["now"] = Json::Int64(options.clock());
      call.in["address"] = in.remote_addr;
      call.in["home"] = homeFor(in);
      answer = answerRequest(requests.at(endpoint), *fields, call);
      const bool hasEntered = endpoint == "login.php" && textOf(answer["result"]) == "1";
      if (call.isPlayers || hasEntered) remember(call);
      if (!call.isTooEarly || tries == kMostTries) break;
      lock.unlock();
      fields.reset();  // hundreds may wait, and it takes far more room than the bytes
      turn.beginAnew();
      if (!turn) return hangUp(out);
    }
    fields.reset();
    const Trouble trouble = troubleOf(endpoint);
    if (trouble.fault == Fault::WrongKinds) mixUpKinds(answer);
    if (wild > 0) {
      std::mt19937 draws(++wildSeed);
      goWild(answer, wild, draws);
    }
    std::string text =
        writeAnswerFrame(trouble.fault == Fault::NotJson ? "no JSON at all" : writeJson(answer));
    http.expectAnswer(text.size());
    turn.end();
    if (luck == Luck::AnsweredLate) isAwaited = hold();
    if (luck == Luck::Unanswered || !isAwaited) return hangUp(out);
    send(out, trouble, std::move(text), "text/plain");
  }

  bool operate(const std::string& line) {
    std::lock_guard lock(work);
    Call call{db, content, options.storeKey};
    call.in["now"] = Json::Int64(options.clock());
    db.begin();
    const bool done = ::operate(call, line);
    return db.end(done) && done;
  }

  // A package or a picture goes out piece by piece: hundreds may ask for it at once.
  void sendContent(const std::string& room, const std::string& name, httplib::Response& out,
                   const char* type) {
    const std::filesystem::path path = options.contentDirectory / room / name;
    std::error_code missing;
    const size_t size = std::filesystem::file_size(path, missing);
    if (missing || troubleOf(name).fault != Fault::None)
      return sendFile(name, out, content.file(room + "/" + name), type);
    auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
    out.set_content_provider(size, type, [file](size_t offset, size_t left, httplib::DataSink& sink) {
      std::array<char, 16384> piece;
      const size_t count = std::min(left, piece.size());
      return file->seekg(static_cast<std::streamoff>(offset))
                 .read(piece.data(), static_cast<std::streamsize>(count)) &&
             sink.write(piece.data(), count);
    });
  }

  // What has to be looked up waits for its turn, too.
  void sendFound(const std::string& name, httplib::Response& out, const char* type,
                 const std::function<std::string()>& find) {
    HttpServer::Turn turn(http, "");
    if (!turn) return hangUp(out);
    std::unique_lock lock(work);
    const std::string found = find();
    lock.unlock();
    turn.end();
    sendFile(name, out, found, type);
  }

  void sendFile(const std::string& name, httplib::Response& out, const std::string& bytes, const char* type) {
    if (bytes.empty()) return fail(out, kNotFound);
    http.expectAnswer(bytes.size());
    Trouble trouble = troubleOf(name);
    bool garbage = trouble.fault == Fault::NotJson || trouble.fault == Fault::WrongKinds;
    send(out, trouble, garbage ? std::string("not what was asked for") : bytes, type);
  }

  void send(httplib::Response& out, const Trouble& trouble, std::string body, const char* type) {
    switch (trouble.fault) {
      case Fault::Error:
        return fail(out, kServerError);
      case Fault::Empty:
        return;
      case Fault::Late: {
        std::unique_lock lock(troubleLock);
        if (options.millis) {
          holdUntil(lock, options.millis, options.millis() + trouble.late.count());
        } else {
          leaving.wait_for(lock, trouble.late, [this] { return stopping; });
        }
        break;
      }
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
    http.Get(R"(/noti_(\w+)\.txt)", [this](const httplib::Request& in, httplib::Response& out) {
      int language = kLanguageCount;
      while (language > 0 && in.matches[1] != languageCode(language)) --language;
      sendFound(in.path.substr(1), out, "text/plain; charset=utf-8",
                [&] { return language ? maintenanceText(db, content, language) : ""; });
    });
    http.Get(R"(/packages/(\w+\.zip))", [this](const httplib::Request& in, httplib::Response& out) {
      sendContent("packages", in.matches[1], out, "application/zip");
    });
    http.Get(R"(/pictures/(\w+\.(png|jpg)))", [this](const httplib::Request& in, httplib::Response& out) {
      sendContent("pictures", in.matches[1], out, in.matches[2] == "png" ? "image/png" : "image/jpeg");
    });
    http.Get(R"(/photo/(\w+\.(png|jpg)))", [this](const httplib::Request& in, httplib::Response& out) {
      sendFound("photo", out, in.matches[2] == "png" ? "image/png" : "image/jpeg", [&] {
        Json::Value values;
        values["name"] = in.matches[1].str();
        return textOf(db.row("SELECT picture FROM photos WHERE name = :name", values)["picture"]);
      });
    });
    http.Get("/language/translate/v2", [this](const httplib::Request& in, httplib::Response& out) {
      if (in.get_param_value("key").empty()) return fail(out, kForbidden);
      sendFound("translate", out, "application/json", [&] {
        return writeJson(translation(content, in.get_param_value("q"), in.get_param_value("target")));
      });
    });
    http.Get(R"(/(store\.html|free_event1_page\.php))",
             [this](const httplib::Request&, httplib::Response& out) {
               sendFile("store.html", out, content.file("store.html"), "text/html; charset=utf-8");
             });
  }

  // Why it cannot start; empty when it has.
  std::string start() {
    std::error_code error;
    std::filesystem::create_directories(options.dataDirectory, error);
    if (error) return options.dataDirectory.string() + ": " + error.message();
    if (!db.open(options.dataDirectory / "server.db")) return db.getTrouble();
    if (options.storeKey.empty()) options.storeKey = readStoreKey(options.dataDirectory);
    if (!options.clock) options.clock = systemClock;
    if (options.hasSecretLuck) {
      Json::Value values;
      values["secret"] = randomText();
      db.change("INSERT OR IGNORE INTO settings VALUES ('luck_secret', :secret)", values);
    }
    content.open(options.contentDirectory);
    db.attachContent(options.contentDirectory);
    for (auto family : kFamilies) {
      for (Request& request : family()) requests.emplace(request.endpoint, std::move(request));
    }
    http.mostUnread = options.mostUnread;
    http.set_payload_max_length(kLongestBody);
    // Else the refusal may get lost while the rest is still on its way.
    http.set_expect_100_continue_handler([](const httplib::Request& in, httplib::Response& out) {
      const bool isTooLarge =
          std::strtoull(in.get_header_value("Content-Length").c_str(), nullptr, 10) > kLongestBody;
      return isTooLarge ? out.status = kTooLarge : 100;
    });
    http.set_pre_routing_handler([this](const httplib::Request& in, httplib::Response& out) {
      // The library would read all that comes with a request before it finds that nobody wants it.
      // And it would look at a long path for so long that hundreds of them fill the memory.
      const bool isKnown =
          ((in.method == "GET" || in.method == "HEAD") && in.path.size() <= kLongestPath) ||
          (in.method == "POST" && in.path.starts_with('/') && requests.contains(in.path.substr(1)));
      // Many parts of one file, or the same a thousand times, would fill the memory. What comes packed may be
      // far longer than it seems. And in a form of several parts a long line would fill the stack.
      if (isKnown && in.ranges.size() <= 1 && !in.has_header("Content-Encoding") &&
          !in.is_multipart_form_data())
        return httplib::Server::HandlerResponse::Unhandled;
      fail(out, isKnown ? kBadRequest : kNotFound);
      return httplib::Server::HandlerResponse::Handled;
    });
    http.Post(R"(/(\w+\.php))", [this](const httplib::Request& in, httplib::Response& out,
                                       const httplib::ContentReader& read) { answerPost(in, out, read); });
    addFiles();
    if (options.port == 0) {
      options.port = http.bind_to_any_port(options.address);
    } else if (!http.bind_to_port(options.address, options.port)) {
      return "port " + std::to_string(options.port) + " is taken";
    }
    if (options.port <= 0) return "no port is free";
    home = "http://" + options.address + ":" + std::to_string(options.port) + "/";
    thread = std::thread([this] { http.listen_after_bind(); });
    while (!http.is_running()) std::this_thread::yield();
    return "";
  }

  ~Running() {
    {
      std::lock_guard lock(troubleLock);
      stopping = true;
    }
    leaving.notify_all();
    http.stop();
    if (thread.joinable()) thread.join();
  }
};

// Nobody who takes any free port gets this one, and nobody answers there.
class LocalServer::KeptPort {
 public:
  explicit KeptPort(int port) {
    const int yes = 1;
    sockaddr_in any{};
    any.sin_family = AF_INET;
    any.sin_port = htons(static_cast<uint16_t>(port));
    setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);  // the server shares it with us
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
  if (!trouble.empty()) return running.reset(), false;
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
  if (!running) return;
  std::lock_guard lock(running->troubleLock);
  if (fault == Fault::None) {
    running->troubles.erase(endpoint);
  } else {
    running->troubles[endpoint] = {fault, late};
  }
}

void LocalServer::setLine(int oneIn, unsigned seed) {
  if (!running) return;
  std::lock_guard lock(running->troubleLock);
  running->lost = oneIn;
  running->lineSeed = seed;
  running->asked.clear();
}

void LocalServer::setWildNumbers(int oneIn, unsigned seed) {
  if (!running) return;
  running->wildSeed = seed << 16;
  running->wild = oneIn;
}

int LocalServer::getHeld() const {
  if (!running) return 0;
  std::lock_guard lock(running->troubleLock);
  return static_cast<int>(std::ranges::count_if(running->held, [](const auto& isOver) { return !isOver(); }));
}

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
  if (verb == "stop") return stop(), true;
  if (verb == "give" || verb == "gift" || verb == "place" || verb == "elsewhere")
    return running->operate(line);
  if (verb == "set" && !name.empty()) {
    std::getline(words, value);
    return set(name, value), true;
  }
  if (verb == "line") return setLine(std::atoi(name.c_str())), true;
  if (verb == "numbers") return setWildNumbers(std::atoi(name.c_str())), true;
  int late = 0;
  if (!(words >> value >> late)) late = 3000;
  auto fault = faults.find(value);
  if (verb != "fault" || fault == faults.end()) return false;
  return setFault(name == "all" ? "" : name, fault->second, std::chrono::milliseconds(late)), true;
}
