#include "host/platform/Platform.h"

#include <SDL.h>

#include <sstream>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/services/Files.h"
#include "engine/services/Http.h"
#include "host/platform/Desktop.h"

namespace {

constexpr const char* kEveryService = "device";
constexpr const char* kLastName = "last";  // of the player who signed out last

Json::Value readObject(const std::string& file) {
  std::string text;
  Json::Value value;
  Files::instance().read(file, text);
  return Value::parse(text, value) && value.isObject() ? value : Json::objectValue;
}

bool isQuietHour(const Json::Value& settings) {
  if (!Value::truth(settings, "lp_is_nightmode")) return false;
  const time_t now = Clock::epochSeconds();
  const int hour = localtime(&now)->tm_hour;
  const int from = Value::integer(settings, "lp_nightmode_shour"),
            to = Value::integer(settings, "lp_nightmode_ehour");
  return from <= to ? hour >= from && hour < to : hour >= from || hour < to;
}

}  // namespace

Platform::Platform(EngineHost& engine, PlatformOptions options)
    : engine_(engine),
      options_(std::move(options)),
      machine_(options_.natives),
      overlay_(engine),
      store_(options_.directory + "store.json", options_.storeKey),
      notifications_(load("notifications")) {
  for (auto* add : {addHelper, addGoogle, addFacebook, addKakao, addImagePicker, addDevice, addGameBar}) {
    add(*this);
  }
  for (const std::string& id : notifications_.getMemberNames()) {
    if (Value::number(notifications_[id], "time") <= Clock::epochSeconds()) notifications_.removeMember(id);
  }
}

void Platform::attach() {
  engine_.setOverlay([this] { overlay_.draw(); });
  engine_.setMessageBoxHandler([this](const std::string& text, const std::string& title) {
    Question question;
    question.title = title;
    question.text = text;
    overlay_.ask(std::move(question));
  });
}

void Platform::close() {
  engine_.setOverlay(nullptr);
  engine_.setMessageBoxHandler(nullptr);
  overlay_.close();
}

void Platform::later(std::function<void()> call) {
  if (manner_ == Manner::Silent) return;
  if (lateness_ > 0) return late_.push_back({lateness_, std::move(call)});
  engine_.post(std::move(call));
}

std::string Platform::say(const std::string& english) const {
  return options_.translate ? options_.translate(english) : english;
}

void Platform::ask(Question question) {
  question.title = say(question.title);
  question.text = say(question.text);
  for (std::string& button : question.buttons) button = say(button);
  if (manner_ == Manner::Normal) {
    question.answer = [this, answer = std::move(question.answer)](int button, const std::string& input) {
      if (lateness_ <= 0) return answer(button, input);
      later([answer, button, input] { answer(button, input); });
    };
    return overlay_.ask(std::move(question));
  }
  const int secondButton = 1;
  later([answer = std::move(question.answer)] { answer(secondButton, ""); });
}

bool Platform::command(const std::string& line) {
  std::istringstream words(line);
  std::string what, method;
  words >> what;
  if (what == "late") return static_cast<bool>(words >> lateness_);
  if (what == "account") {
    Json::Value accounts;
    const bool named = static_cast<bool>(words >> method);
    accounts[kEveryService] = method;
    if (named) save("accounts", accounts);
    return named;
  }
  if (what == "throw" && !(words >> method)) return false;
  if (what == "refuse" || what == "silent") {
    manner_ = what == "refuse" ? Manner::Refusing : Manner::Silent;
    return true;
  }
  if (what != "throw" && what != "well") return false;
  machine_.setThrowing(method);
  if (what == "throw") return true;
  lateness_ = 0;
  manner_ = Manner::Normal;
  return true;
}

void Platform::update(float elapsed) {
  overlay_.update(elapsed);
  for (Late& late : late_) {
    late.left -= elapsed;
    if (late.left <= 0) engine_.post(std::move(late.call));
  }
  std::erase_if(late_, [](const Late& late) { return late.left <= 0; });
  sinceCheck_ += elapsed;
  if (sinceCheck_ < 1) return;
  sinceCheck_ = 0;
  checkNotifications();
  if (isWatched()) tellMissed();
}

void Platform::leave() {
  isAway_ = true;
  engine_.background();
}

void Platform::comeBack() {
  checkNotifications();
  isAway_ = false;
  tellMissed();
  engine_.foreground();
}

// False also while the player works in another window or on another workspace.
bool Platform::isWatched() const {
  return !isAway_ && (!options_.desktop || SDL_GetWindowFlags(engine_.window()) & SDL_WINDOW_INPUT_FOCUS);
}

void Platform::tellMissed() {
  if (!missed_.empty() && !isNoticeShown()) overlay_.showToast(missedText());
  missed_.clear();
}

std::string Platform::missedText() const {
  const size_t others = missed_.size() - 1;
  return others == 0 ? missed_.back() : missed_.back() + " (+" + std::to_string(others) + ")";
}

void Platform::checkNotifications() {
  const size_t before = missed_.size();
  for (const std::string& id : notifications_.getMemberNames()) {
    const Json::Value entry = notifications_[id];
    if (Value::number(entry, "time") > Clock::epochSeconds()) continue;
    const Json::Value settings = readObject(options_.storage + "settings.json");
    if (isQuietHour(settings)) continue;
    notifications_.removeMember(id);
    save("notifications", notifications_);
    const std::string wanted = "lp_is_push" + Value::text(entry, "kind");
    if (!Value::truth(settings, wanted.c_str(), true)) continue;
    if (!isWatched()) missed_.push_back(Value::text(entry, "text"));
  }
  if (options_.desktop && missed_.size() > before) showNotice(missedText());
}

void Platform::setNotification(int id, int kind, int64_t epochSeconds, const std::string& text) {
  Json::Value& entry = notifications_[std::to_string(id)];
  entry["kind"] = kind;
  entry["time"] = Json::Int64(epochSeconds);
  entry["text"] = text;
  save("notifications", notifications_);
}

void Platform::removeNotification(int id) {
  if (!hasNotification(id)) return;
  notifications_.removeMember(std::to_string(id));
  save("notifications", notifications_);
}

bool Platform::hasNotification(int id) const { return notifications_.isMember(std::to_string(id)); }

Platform::Account Platform::account(const std::string& service) const {
  const Json::Value accounts = load("accounts");
  std::string name = Value::text(accounts, kEveryService);
  if (name.empty()) name = options_.account;
  if (name.empty()) name = Value::text(accounts, service.c_str());
  return name.empty() ? Account() : name;
}

void Platform::signIn(const std::string& service, const std::string& title,
                      std::function<void(const Account&)> done) {
  if (!account(service) && load("accounts").empty()) remember(service, options_.user);
  if (Account known = account(service); known && manner_ != Manner::Refusing) {
    later([done = std::move(done), known] { done(known); });
    return;
  }
  askForAccount(service, title, std::move(done));
}

void Platform::askForAccount(const std::string& service, const std::string& title,
                             std::function<void(const Account&)> done) {
  Question question;
  question.title = title;
  question.text = "Your name is enough, no password";
  question.asksText = true;
  const char* user = getenv("USER");
  question.input = Value::text(load("accounts"), kLastName);
  if (question.input.empty()) question.input = user && *user ? user : "player";
  question.buttons = {"OK", "Cancel"};
  question.answer = [this, service, done = std::move(done)](int button, const std::string& input) {
    if (button != 0 || input.find_first_not_of(' ') == std::string::npos) return done({});
    remember(service, input);
    done(account(service));
  };
  ask(std::move(question));
}

void Platform::remember(const std::string& service, const std::string& name) {
  if (name.empty()) return;
  Json::Value accounts = load("accounts");
  accounts[service] = name;
  save("accounts", accounts);
}

void Platform::signOut(const std::string& service) {
  Json::Value accounts = load("accounts");
  if (const Account name = account(service)) accounts[kLastName] = *name;
  accounts.removeMember(service);
  save("accounts", accounts);
}

void Platform::openAddress(const std::string& address) {
  if (!isWebAddress(address)) {
    logLine("Only web addresses are opened");
    return;
  }
  lastAddress_ = address;
  if (!options_.desktop) {
    logLine("Would open %s", address.c_str());
  } else if (!runProgram({"xdg-open", address})) {
    overlay_.showToast(say("No browser found"));
  }
}

Json::Value Platform::load(const std::string& name) const { return readObject(fileOf(name)); }

void Platform::save(const std::string& name, const Json::Value& value) const {
  Files::instance().write(fileOf(name), Value::write(value));
}
