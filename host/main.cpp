// The desktop application: runs the game's library with a window, a platform layer and a server.
#include <SDL.h>
#include <SDL_image.h>
#include <dlfcn.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <thread>
#include <vector>

#include "Classes/core/Languages.h"
#include "engine/base/Clock.h"
#include "engine/graphics/TextRules.h"
#include "engine/services/Files.h"
#include "host/Driver.h"
#include "host/Options.h"
#include "host/ServerFolder.h"
#include "host/UnheardKeys.h"
#include "host/Window.h"
#include "host/platform/Platform.h"
#include "server/Content.h"
#include "server/LocalServer.h"
#include "server/StoreReceipt.h"

namespace fs = std::filesystem;

#ifdef __SANITIZE_ADDRESS__
void keepLibrariesLoaded();  // so that leak reports can name the libraries
#else
static void keepLibrariesLoaded() {}
#endif

namespace {

constexpr float kFastFrame = 1 / 30.0f;
// With --fast and --offscreen, but without --watched, the game draws one frame in ten.
constexpr int kDrawEvery = 10;
// 5 January 2026, 8:00 where the program runs: a script meets midnight at the same point everywhere.
int64_t mondayMorning() {
  std::tm morning{.tm_hour = 8, .tm_mday = 5, .tm_mon = 0, .tm_year = 2026 - 1900, .tm_isdst = -1};
  return std::mktime(&morning) * int64_t{1000};
}

// Where the game keeps its files. A script without --data gets a temporary directory.
struct DataDirectory {
  std::string path;    // ends in a slash, as `folder` does
  std::string folder;  // where the files for the chosen server are: `path` or a folder in it
  bool temporary = false;
  bool kept = false;  // true when the program restarts, since it then still needs the files

  explicit DataDirectory(const Options& options) {
    if (!options.data.empty()) {
      path = fs::absolute(options.data).string() + "/";
    } else if (!options.goOn.directory.empty()) {
      path = options.goOn.directory;
      temporary = true;
    } else if (!options.drive.empty()) {
      std::string name = (fs::temp_directory_path() / "marrowgate-XXXXXX").string();
      if (mkdtemp(name.data())) path = name + "/";
      temporary = true;
    } else {
      const char* xdg = getenv("XDG_DATA_HOME");
      const char* home = getenv("HOME");
      fs::path base = xdg && *xdg == '/' ? fs::path(xdg) : fs::path(home ? home : "/tmp") / ".local/share";
      path = (base / "marrowgate3").string() + "/";
    }
    Files::instance().setWritablePath(path);  // makes the directory, readable by the player only
    folder = findServerFolder(path, options.server);
    Files::instance().setWritablePath(folder);
  }
  ~DataDirectory() {
    std::error_code error;
    if (temporary && !kept && !path.empty()) fs::remove_all(path, error);
  }
};

struct Library {
  void* handle = nullptr;
  EngineHost* engine = nullptr;

  bool open(const fs::path& file) {
    handle = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!handle) {
      fprintf(stderr, "%s\n", dlerror());
      return false;
    }
    auto entry = reinterpret_cast<EngineHost* (*)()>(dlsym(handle, "engineEntry"));
    engine = entry ? entry() : nullptr;
    return engine != nullptr;
  }

  bool start(JNIEnv* environment) {
    auto start = reinterpret_cast<void (*)(JNIEnv*)>(dlsym(handle, "marrowgateStart"));
    if (start) start(environment);
    return start != nullptr;
  }
};

class Host {
 public:
  Host(const Options& options, const DataDirectory& data, EngineHost& engine, Platform& platform,
       LocalServer& server)
      : options_(options),
        data_(data),
        engine_(engine),
        platform_(platform),
        server_(server),
        window_(engine, platform.overlay()),
        driver_(engine, platform, window_, server, options.seed) {}

  int run(const std::string& content) {
    if (!options_.drive.empty() && !driver_.load(options_.drive)) return 2;
    const Language& language = languageOf(getGameLanguage(options_));
    setTextLocale(language.locale);  // for the texts that the overlay draws over the game
    std::ifstream table(content + "/../../content/languages/" + language.code + ".tsv");
    driver_.dictionary().read(table, language);
    driver_.goOnWith(options_.goOn.command, options_.goOn.spent);
    if (options_.fast) {
      int64_t start = data_.temporary ? mondayMorning() : Clock::epochMillis();
      start = std::max(start, options_.goOn.time);
      engine_.steerClock(start);
      Clock::steer(start);
    }
    LaunchOptions launch;
    launch.width = options_.width;
    launch.height = options_.height;
    launch.offscreen = options_.offscreen;
    launch.silent = options_.offscreen || options_.fast;
    launch.writablePath = data_.folder;
    launch.packagePath = content;
    launch.deviceLanguage = options_.language;
    launch.seed = options_.seed;
    launch.machine = platform_.machine().machine();
    SDL_SetHint(SDL_HINT_APP_NAME, "Marrowgate");  // the name in the volume control
    if (!engine_.launch(launch)) {
      fputs("The game cannot start\n", stderr);
      return 1;
    }
    if (SDL_Surface* icon = IMG_Load((content + "/client_images/icon.png").c_str())) {
      SDL_SetWindowIcon(engine_.window(), icon);
      SDL_FreeSurface(icon);
    }
    keepLibrariesLoaded();
    if (!options_.offscreen) unheardKeys_.listen();
    // Without this, SDL hands long drafts of Japanese over in pieces, as if each were the whole draft.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (options_.fast && options_.offscreen && !options_.watched) engine_.setDrawEvery(kDrawEvery);
    platform_.attach();
    bool ended = loop();
    platform_.close();
    engine_.finish();
    if (ended) driver_.gameEnded();
    return driver_.hasFailed() ? 1 : 0;
  }

  // Where the script goes on after a restart, as the value of --go-on. Empty when no restart is wanted.
  std::string getRest() const {
    if (!driver_.wantsRestart()) return {};
    return std::to_string(driver_.getNextCommand()) + " " + std::to_string(driver_.getSpent()) + " " +
           std::to_string(Clock::epochMillis()) + " " + (data_.temporary ? data_.path : "");
  }

 private:
  // Returns whether the game ended by itself.
  bool loop() {
    auto last = SDL_GetPerformanceCounter();
    while (!closed_) {
      for (SDL_Event event; SDL_PollEvent(&event);) handle(event);
      unheardKeys_.endFrame();
      auto now = SDL_GetPerformanceCounter();
      float elapsed = static_cast<float>(now - last) / static_cast<float>(SDL_GetPerformanceFrequency());
      last = now;
      if (options_.fast) elapsed = nextFastFrame();
      driver_.step(elapsed);
      if (driver_.hasFailed() || driver_.wantsQuit() || driver_.wantsRestart()) break;
      if (!options_.drive.empty() && options_.offscreen && driver_.isDone()) break;
      platform_.update(elapsed);
      if (!engine_.frame(elapsed)) return true;
      if (!options_.fast) rest(now);
    }
    return false;
  }

  // Limits the frame rate when the display does not, as while the window is minimized.
  static void rest(uint64_t frameStart) {
    constexpr uint64_t kShortestFrame = 6;  // milliseconds
    uint64_t spent = (SDL_GetPerformanceCounter() - frameStart) * 1000 / SDL_GetPerformanceFrequency();
    if (spent < kShortestFrame) SDL_Delay(static_cast<Uint32>(kShortestFrame - spent));
  }

  // Game time stands still while the server works. Otherwise the server's answers would come much too late in
  // game time.
  float nextFastFrame() {
    engine_.waitForWork([this] { return server_.countLateRequests(); });
    Clock::advance(kFastFrame);
    return kFastFrame;
  }

  void handle(const SDL_Event& event) {
    if (event.type == SDL_QUIT) {
      platform_.leave();  // as on a phone, where a game goes to the background before it ends
      closed_ = true;
      return;
    }
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MINIMIZED) platform_.leave();
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_RESTORED) platform_.comeBack();
    if (unheardKeys_.follow(event)) return;
    if (event.type == SDL_KEYDOWN && isV(event.key.keysym) && event.key.keysym.mod & KMOD_CTRL &&
        SDL_IsTextInputActive()) {
      SDL_FlushEvent(SDL_TEXTINPUT);  // such a keyboard gives its letter even with Ctrl
      return paste();
    }
    window_.handle(event);
    if (event.type == SDL_TEXTEDITING_EXT) SDL_free(event.editExt.text);
  }

  // On an Arabic or Russian keyboard, the key in the place of V counts.
  static bool isV(const SDL_Keysym& key) {
    return key.sym == SDLK_v || (key.sym > 0x7f && key.scancode == SDL_SCANCODE_V);
  }

  void press(const UnheardKeys::Key& key) {
    if (key.code == SDLK_v) return paste();
    if (!key.text.empty()) return window_.type(key.text);
    window_.key(key.code);
  }

  void paste() {
    char* copied = SDL_GetClipboardText();
    std::string text = copied;
    SDL_free(copied);
    text.erase(text.find_last_not_of("\r\n") + 1);
    window_.type(text);
  }

  const Options& options_;
  const DataDirectory& data_;
  EngineHost& engine_;
  Platform& platform_;
  LocalServer& server_;
  Window window_;
  Driver driver_;
  bool closed_ = false;
  UnheardKeys unheardKeys_{[this](const UnheardKeys::Key& key) { press(key); }};
};

int play(const Options& options, std::string& rest) {
  // This program is build/TYPE/host/marrowgate. All build types share build/content.
  fs::path room = fs::read_symlink("/proc/self/exe").parent_path();
  std::string content = (room / "../../content").lexically_normal().string();
  DataDirectory data(options);
  if (!holdFolder(data.folder)) {
    fprintf(stderr, "The game is already open: another program plays in %s\n", data.folder.c_str());
    return 1;
  }

  const char* givenKey = getenv("MG3_STORE_KEY");
  const std::string storeKey = givenKey && *givenKey ? givenKey : readStoreKey(data.folder + "server");
  LocalServer server;
  std::string address = options.server;
  const auto clock = [isOwn = address.empty()] { return isOwn ? Clock::epochSeconds() : time(nullptr); };
  if (address.empty()) {
    LocalServer::Options serving;
    serving.dataDirectory = data.folder + "server";
    serving.contentDirectory = content + ".server";
    serving.clock = clock;
    serving.millis = Clock::epochMillis;
    serving.storeKey = storeKey;
    if (!server.start(serving)) {
      fprintf(stderr, "The server cannot start: %s\n", server.getTrouble().c_str());
      return 1;
    }
    address = server.address();
    setenv("no_proxy", "127.0.0.1", 1);  // a proxy can't reach this computer's own server
  }
  setenv("MARROWGATE_SERVER", address.c_str(), 1);  // the game reads this when it first needs a server

  Library library;
  if (!library.open(room / "../Classes/libmarrowgate3.so")) return 1;
  PlatformOptions settings;
  Content words;
  words.open(content + ".server");
  settings.translate = [&](const std::string& english) {
    return words.translated(english, getGameLanguage(options));
  };
  if (options.server.empty()) {
    // The application comes with the data that its own server offers.
    for (const Json::Value& package : words.packages())
      settings.dataVersion = std::max(settings.dataVersion, package["version"].asInt());
    // Only this computer's user plays here, so the game need not ask who it is. Scripts answer the question.
    if (const char* user = getenv("USER"); user && options.drive.empty()) settings.user = user;
  }
  settings.edition = options.edition;
  settings.directory = data.folder + "platform/";
  settings.storage = data.folder;
  settings.account = options.account;
  settings.photo = options.photo;
  settings.storeKey = storeKey;
  settings.serverClock = clock;
  settings.desktop = !options.offscreen;
  settings.natives = [&](const std::string& name) { return dlsym(library.handle, name.c_str()); };
  Platform platform(*library.engine, settings);
  if (!library.start(platform.machine().environment())) {
    fputs("The library has no start hook\n", stderr);
    return 1;
  }
  Host host(options, data, *library.engine, platform, server);
  const int status = host.run(content);
  rest = host.getRest();
  data.kept = !rest.empty();
  return status;
}

int restart(int count, char** words, std::string rest) {
  std::vector<char*> all(words, words + count);
  std::string name = "--go-on";
  all.insert(all.end(), {name.data(), rest.data(), nullptr});
  fflush(nullptr);
  execv("/proc/self/exe", all.data());
  return 1;
}

}  // namespace

int main(int count, char** words) {
  // Closing the terminal ends the game as closing its window does, unless `nohup` has started the game.
  if (signal(SIGHUP, SIG_IGN) != SIG_IGN) signal(SIGHUP, [](int) { raise(SIGTERM); });
  Options options;
  int status = 0;
  if (!readOptions(count, words, options, status)) return status;
  std::string rest;
  status = play(options, rest);
  return rest.empty() ? status : restart(count, words, rest);
}
