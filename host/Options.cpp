#include "host/Options.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <string_view>
#include <vector>

#include "Classes/core/Languages.h"
#include "engine/services/Http.h"
#include "host/platform/Desktop.h"

namespace {

constexpr const char* kHelp =
    "./play [options]\n"
    "  --size WxH         size of the window (1280x720)\n"
    "  --language CODE    of the device:%s\n"
    "  --data DIR         where the game keeps its files\n"
    "  --server ADDRESS   another server than the program's own, as http://192.168.1.20:8080\n"
    "  --edition NAME     the service to sign in with: google, publisher or kakao\n"
    "  --account NAME     signs in with this name, without asking\n"
    "  --photo FILE       the picture to use when the game asks for a photo\n"
    "  --drive FILE       plays a script; - takes it line by line from the keyboard\n"
    "  --offscreen        plays without a display\n"
    "  --fast             runs game time as quickly as the machine allows\n"
    "  --watched          draws every frame of a script, as a window does\n"
    "  --seed N           another number gives other random numbers\n";

int getEdition(const std::string& name) {
  constexpr const char* kEditions[] = {"", "google", "publisher", "kakao"};
  for (int i = 1; i <= 3; ++i) {
    if (name == kEditions[i]) return i;
  }
  return 0;
}

void showHelp(FILE* out) {
  std::string languages;
  for (const Language& language : kLanguages) languages += std::string(" ") + language.locale;
  fprintf(out, kHelp, languages.c_str());
}

template <class T>
bool readNumber(std::string_view word, T& number) {
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  return error == std::errc() && end == word.data() + word.size();
}

// A script's first line may contain options, as in "# --account anna".
std::vector<std::string> optionsOf(const std::string& script) {
  std::ifstream file(script);
  std::string line, word;
  std::vector<std::string> words;
  if (!std::getline(file, line) || line.rfind("# --", 0) != 0) return words;
  for (std::istringstream rest(line.substr(1)); rest >> word;) {
    const bool isFile = !words.empty() && words.back() == "--photo";
    words.push_back(isFile ? std::filesystem::path(script).replace_filename(word).string() : word);
  }
  return words;
}

}  // namespace

int getGameLanguage(const Options& options) {
  for (int number = 1; number <= kLanguageCount; ++number) {
    if (kLanguages[number - 1].deviceNumber == options.language) return number;
  }
  return kEnglishLanguage;
}

bool readOptions(int count, char** words, Options& options, int& status) {
  options.language = getDesktopLanguage();
  options.seed = static_cast<unsigned>(std::time(nullptr));
  status = 2;
  // First the options in the script's first line, then those of the command line, which overrule them.
  std::vector<std::string> all;
  for (int i = 1; i + 1 < count; ++i) {
    if (words[i] != std::string("--drive")) continue;
    all = optionsOf(words[i + 1]);
    options.seed = 1;  // a script plays the same game each time
  }
  all.insert(all.end(), words + 1, words + count);
  auto refuse = [](const std::string& word) {
    fprintf(stderr, "Wrong: %s\n", word.c_str());
    showHelp(stderr);
    return false;
  };
  for (size_t i = 0; i < all.size(); ++i) {
    const std::string& name = all[i];
    if (name == "--help") {
      showHelp(stdout);
      status = 0;
      return false;
    }
    const std::map<std::string, bool*> switches = {
        {"--fast", &options.fast}, {"--offscreen", &options.offscreen}, {"--watched", &options.watched}};
    if (const auto found = switches.find(name); found != switches.end()) {
      *found->second = true;
      continue;
    }
    if (i + 1 >= all.size()) return refuse(name);
    const char* value = all[++i].c_str();
    char rest;  // takes the "p" of a wrong size such as "800x600p"
    if (name == "--data") {
      options.data = value;
    } else if (name == "--account") {
      options.account = value;
    } else if (name == "--edition" && getEdition(value) > 0) {
      options.edition = getEdition(value);
    } else if (name == "--photo") {
      options.photo = value;
    } else if (name == "--drive") {
      options.drive = value;
    } else if (name == "--go-on") {
      std::istringstream(value) >> options.goOn.command >> options.goOn.spent >> options.goOn.time >>
          options.goOn.directory;
    } else if (name == "--seed" && readNumber(value, options.seed)) {
      continue;
    } else if (name == "--server" && isWebAddress(value)) {
      options.server = value;
      if (options.server.back() != '/') options.server += '/';
    } else if (name == "--language" && findLanguage(value) != 0) {
      options.language = kLanguages[findLanguage(value) - 1].deviceNumber;
    } else if (name != "--size" || sscanf(value, "%dx%d%c", &options.width, &options.height, &rest) != 2 ||
               options.width < 64 || options.height < 64 || options.width > 8192 || options.height > 8192) {
      return refuse(name);
    }
  }
  return true;
}
