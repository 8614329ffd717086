#include "host/Driver.h"

#include <SDL.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <utility>

#include "host/Window.h"
#include "host/platform/Platform.h"
#include "server/LocalServer.h"

namespace {

// Whether the part stands in the text as whole words: "OK" is not in "LOOK".
bool shows(const std::string& text, const std::string& part) {
  auto isWord = [&](size_t place) {
    return place < text.size() && isalnum(static_cast<unsigned char>(text[place]));
  };
  for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) {
    size_t end = at + part.size();
    bool cutBefore = at > 0 && isWord(at - 1) && isWord(at);
    bool cutAfter = end > 0 && isWord(end - 1) && isWord(end);
    if (!cutBefore && !cutAfter) return true;
  }
  return false;
}

// After `translated`, checkLanguage runs when a command begins, and then every kCheckEvery frames.
constexpr int kCheckEvery = 5;

bool isSeen(const SceneItem& item) { return item.visible && item.onScreen; }

// Finds what a touch on the item reaches: the item itself or its nearest touchable parent. Returns the item
// when neither is touchable.
size_t touchableAround(const std::vector<SceneItem>& items, size_t item) {
  if (items[item].touchable) return item;
  int depth = items[item].depth;
  for (size_t above = item; depth > 0 && above-- > 0;) {
    if (items[above].depth >= depth) continue;  // not a parent
    if (items[above].touchable) return above;
    depth = items[above].depth;
  }
  return item;
}

}  // namespace

const Driver::Kind Driver::kKinds[] = {
    {"wait", "N", &Driver::wait},
    {"until", "Tn", &Driver::until},
    {"expect not", "T", &Driver::expectNot},
    {"expect", "T", &Driver::expect},
    {"translated", "", &Driver::translated},
    {"tap", "Tnn", &Driver::tapThing},
    {"tap", "NN", &Driver::tapPoint},
    {"drag", "NNNNN", &Driver::drag},
    {"pinch", "NNN", &Driver::pinch},
    {"key", "W", &Driver::key},
    {"type", "T", &Driver::type},
    {"background", "N", &Driver::background},
    {"server", "T", &Driver::server},
    {"platform", "T", &Driver::platform},
    {"buy", "N", &Driver::buy},
    {"monkey", "Nt", &Driver::monkey},
    {"shot", "W", &Driver::shot},
    {"costs", "NN", &Driver::costs},
    {"tree", "w", &Driver::tree},
    {"await", "W", &Driver::await},
    {"quit", "", &Driver::quit},
    {"restart", "", &Driver::restart},
    {"include", "W", nullptr},
};

double Driver::Command::number(size_t index, double fallback) const {
  return index < words.size() ? strtod(words[index].c_str(), nullptr) : fallback;
}

Point Driver::Command::point(size_t index) const {
  return {static_cast<float>(number(index)), static_cast<float>(number(index + 1))};
}

Driver::Driver(EngineHost& engine, Platform& platform, Window& window, LocalServer& server, unsigned seed)
    : engine_(engine), platform_(platform), window_(window), server_(server), random_(seed) {}

bool Driver::load(const std::string& file, int depth) {
  byHand_ = file == "-";
  if (byHand_) return true;
  std::ifstream stream(file);
  if (!stream || depth > 9) {
    fprintf(stderr, "%s cannot be read\n", file.c_str());
    return false;
  }
  std::string line;
  for (int number = 1; std::getline(stream, line); ++number) {
    Command command;
    command.place = file + ":" + std::to_string(number);
    command.source = line;
    if (!parse(command)) {
      fprintf(stderr, "%s: not understood: %s\n", command.place.c_str(), line.c_str());
      return false;
    }
    if (command.name == "include") {
      if (!load(std::filesystem::path(file).replace_filename(command.words[0]), depth + 1)) return false;
    } else if (!command.name.empty()) {
      commands_.push_back(command);
    }
  }
  return true;
}

// Reads standard input byte by byte, so that the lines after `restart` are left for the restarted program.
bool Driver::readByHand() {
  while (byHand_ && next_ >= commands_.size()) {
    printf("> ");
    fflush(stdout);
    Command command;
    char sign = 0;
    while (read(STDIN_FILENO, &sign, 1) == 1 && sign != '\n') command.source += sign;
    if (sign != '\n') return byHand_ = false;
    command.place = "by hand";
    if (!parse(command) || command.name == "include") {
      printf("not understood\n");
    } else if (!command.name.empty()) {
      commands_ = {command};
      next_ = 0;
    }
  }
  return true;
}

bool Driver::parse(Command& command) {
  const std::string& line = command.source;
  std::string pattern;  // a letter for each word, as in Kind::pattern
  for (size_t i = 0; i < line.size();) {
    if (isspace(static_cast<unsigned char>(line[i]))) {
      ++i;
      continue;
    }
    if (line[i] == '#') break;
    std::string word;
    bool quoted = line[i] == '"';
    if (quoted) {
      for (++i; i < line.size() && line[i] != '"'; ++i) {
        if (line[i] == '\\' && i + 1 < line.size()) ++i;
        word += line[i];
      }
      if (i++ >= line.size()) return false;
    } else {
      while (i < line.size() && !isspace(static_cast<unsigned char>(line[i]))) word += line[i++];
    }
    char* end = nullptr;
    bool numeric = !quoted && (strtod(word.c_str(), &end), end && !*end);
    command.words.push_back(word);
    pattern += quoted ? 'T' : numeric ? 'N' : 'W';
  }
  if (command.words.empty()) return true;

  command.name = command.words[0];
  size_t used = 1;
  if (command.name == "expect" && pattern == "WWT") {
    command.name += " " + command.words[1];
    used = 2;
  }
  command.words.erase(command.words.begin(), command.words.begin() + static_cast<long>(used));
  pattern.erase(0, used);
  for (const Kind& kind : kKinds) {
    std::string wanted = kind.pattern;
    if (command.name != kind.name) continue;
    bool fits = pattern.size() <= wanted.size();
    for (size_t i = 0; fits && i < wanted.size(); ++i) {
      bool optional = islower(static_cast<unsigned char>(wanted[i]));
      int letter = toupper(static_cast<unsigned char>(wanted[i]));
      fits = i < pattern.size() ? pattern[i] == letter || (letter == 'W' && pattern[i] == 'T') : optional;
    }
    if (!fits) continue;
    command.action = kind.action;
    return true;
  }
  return false;
}

void Driver::step(float elapsed) {
  while (!isDone() && readByHand()) {
    const Command& command = commands_[next_];
    if (checksLanguage_ && frames_ % kCheckEvery == 0) checkLanguage();
    bool done = (this->*command.action)(command);
    time_ += elapsed;
    ++frames_;
    if (byHand_) done |= std::exchange(failed_, false);
    if (failed_ || !done) return;
    ++next_;
    time_ = 0;
    frames_ = 0;
    elapsed = 0;
  }
}

void Driver::fail(const std::string& reason) {
  if (failed_) return;
  failed_ = true;
  const Command* command = next_ < commands_.size() ? &commands_[next_] : nullptr;
  fprintf(stderr, "%s: %s\n", command ? command->place.c_str() : "after the script", reason.c_str());
  if (command) fprintf(stderr, "  %s\n", command->source.c_str());
  fprintf(stderr, "On the screen:\n%s", describeScreen().c_str());
}

void Driver::goOnWith(size_t command, int spent) {
  next_ = command;
  for (size_t i = 0; i < std::min(next_, commands_.size()); ++i)
    checksLanguage_ = checksLanguage_ || commands_[i].name == "translated";
  time_ = spent;
  // So that `monkey` does not begin with the same touches as before the restart.
  random_.discard(static_cast<unsigned>(spent));
}

void Driver::gameEnded() {
  if (isDone()) return;
  if (byHand_) {
    printf("The game has closed and opens again\n");
    next_ = commands_.size();
    restart_ = true;
    return;
  }
  if (commands_[next_].name == "monkey") {
    printf("The monkey left the game after %.0f s and opens it again\n", time_);
    ++time_;  // so that `monkey` ends, however often the game closes
    restart_ = true;
    return;
  }
  // The game may only end during `restart` or the command before it.
  if (commands_[next_].name != "restart") ++next_;
  if (isDone() || commands_[next_].name != "restart") return fail("the game has ended");
  ++next_;
  time_ = 0;
  restart_ = true;
}

// --- The things on the screen

std::vector<SceneItem> Driver::items() {
  std::vector<SceneItem> items = engine_.tree();
  std::vector<SceneItem> over = platform_.overlay().items();
  items.insert(items.end(), over.begin(), over.end());
  return items;
}

// 2 when the item shows exactly `text`, 1 when the item's text only contains `text`, 0 otherwise.
int Driver::says(const SceneItem& item, const std::string& text) {
  auto compare = [&text](const std::string& shown) { return shown == text ? 2 : shows(shown, text) ? 1 : 0; };
  int best = compare(item.text);
  for (const std::string& english : dictionary_.inEnglish(item.text)) best = std::max(best, compare(english));
  return best;
}

bool Driver::isShown(const std::string& text) {
  for (const SceneItem& item : items()) {
    if (isSeen(item) && says(item, text) > 0) return true;
  }
  return false;
}

std::string Driver::describeScreen() {
  std::string lines;
  for (const SceneItem& item : items()) {
    if (isSeen(item) && !item.text.empty()) lines += "  \"" + item.text + "\"\n";
  }
  return lines.empty() ? "  no text\n" : lines;
}

// --- Commands

bool Driver::wait(const Command& command) { return time_ >= command.number(0); }

// Goes on a moment after the text has come, since a player needs that time to see it.
bool Driver::until(const Command& command) {
  constexpr double kTimeToSee = 0.4;
  if (frames_ == 0) seenAt_ = -1;
  if (seenAt_ < 0 && isShown(command.words[0])) seenAt_ = time_;
  if (seenAt_ >= 0) return time_ >= seenAt_ + kTimeToSee;
  if (time_ >= command.number(1, 10)) fail("\"" + command.words[0] + "\" did not appear");
  return false;
}

bool Driver::expect(const Command& command) {
  if (!isShown(command.words[0])) fail("\"" + command.words[0] + "\" is not there");
  return true;
}

bool Driver::expectNot(const Command& command) {
  if (isShown(command.words[0])) fail("\"" + command.words[0] + "\" is there");
  return true;
}

bool Driver::translated(const Command&) {
  checksLanguage_ = true;
  return true;
}

void Driver::checkLanguage() {
  std::string forgotten;
  for (const SceneItem& item : items()) {
    if (isSeen(item) && dictionary_.isForgotten(item.text)) forgotten += " \"" + item.text + "\"";
  }
  if (!forgotten.empty()) fail("still in English:" + forgotten);
}

bool Driver::tapThing(const Command& command) {
  if (frames_ == 0) {
    const std::optional<Point> found = find(command.words[0]);
    if (!found) {
      fail("\"" + command.words[0] + "\" is not there");
      return true;
    }
    Point beside = command.point(1);
    if (dictionary_.language().isRightToLeft) beside.x = -beside.x;
    to_ = *found + beside;
  }
  return tap(to_);
}

// Finds the point to tap for the item that shows this text or has this name.
std::optional<Point> Driver::find(const std::string& name) {
  const std::vector<SceneItem> all = items();
  size_t best = all.size();
  int bestRank = 0;
  for (size_t i = 0; i < all.size(); ++i) {
    const int saying = says(all[i], name);
    const bool byText = saying > 0;
    if (!isSeen(all[i]) || (!byText && !shows(all[i].name, name))) continue;
    const size_t touched = touchableAround(all, i);
    const bool exact = saying == 2 || (!byText && all[i].name == name);
    const int rank = 1 + (exact ? 1 : 0) + (all[touched].touchable ? 2 : 0) + (byText ? 4 : 0);
    if (rank < bestRank) continue;
    best = touched;
    bestRank = rank;
  }
  if (best == all.size()) return std::nullopt;
  const Rect& seen = all[best].seen;
  const Point center = seen.origin + Point{seen.size.width / 2, seen.size.height / 2};
  const bool aims = !all[best].touchable && all[best].text.empty();
  return aims ? engine_.aimAt(best, center) : center;
}

bool Driver::tapPoint(const Command& command) { return tap(command.point(0)); }

bool Driver::tap(const Point& point) {
  if (frames_ == 0) window_.press(point);
  if (frames_ == 1) window_.release(point);
  return frames_ >= 2;
}

bool Driver::drag(const Command& command) {
  Point from = command.point(0), to = command.point(2);
  double length = command.number(4);
  if (frames_ == 0) {
    window_.press(from);
    return false;
  }
  double part = length > 0 ? std::min(time_ / length, 1.0) : 1;
  window_.move(from + (to - from) * static_cast<float>(part));
  if (part < 1) return false;
  window_.release(to);
  return true;
}

bool Driver::pinch(const Command& command) {
  constexpr int kFrames = 6;
  constexpr float kReach = 60;  // points from the middle to each finger at the start
  const auto scale = static_cast<float>(command.number(2));
  const float part = static_cast<float>(std::min(frames_, kFrames)) / kFrames;
  const Point reach{kReach * (1 + (scale - 1) * part), 0};
  for (int finger : {0, 1}) {
    const Point at = command.point(0) + reach * (finger == 0 ? -1.0f : 1.0f);
    window_.touch(finger, at, frames_ == 0 ? Window::Down : frames_ <= kFrames ? Window::Move : Window::Up);
  }
  return frames_ > kFrames;
}

bool Driver::key(const Command& command) {
  static const std::map<std::string, int> keys = {
      {"back", SDLK_ESCAPE}, {"enter", SDLK_RETURN}, {"backspace", SDLK_BACKSPACE}};
  auto entry = keys.find(command.words[0]);
  if (entry == keys.end()) {
    fail("no such key");
  } else if (frames_ == 0) {
    window_.key(entry->second);
  }
  return frames_ >= 1;
}

bool Driver::type(const Command& command) {
  if (frames_ == 0) window_.type(command.words[0]);
  return frames_ >= 1;
}

bool Driver::background(const Command& command) {
  if (frames_ == 0) platform_.leave();
  if (time_ < command.number(0)) return false;
  platform_.comeBack();
  return true;
}

bool Driver::server(const Command& command) {
  if (!server_.command(command.words[0])) fail("the server does not do that");
  return true;
}

bool Driver::platform(const Command& command) {
  if (!platform_.command(command.words[0])) fail("the platform does not do that");
  return true;
}

// Pays in the platform's store without telling the game, as when the program is closed during a purchase.
bool Driver::buy(const Command& command) {
  const int item = static_cast<int>(command.number(0));
  platform_.store().buy(item, "mg3_item_" + std::to_string(item));
  return true;
}

// Waits until another script has written the file.
bool Driver::await(const Command& command) {
  constexpr Uint32 kMost = 3'600'000, kPause = 10;  // milliseconds
  const Uint32 start = SDL_GetTicks();
  while (!std::filesystem::exists(command.words[0])) {
    if (SDL_GetTicks() - start > kMost) {
      fail("the file has not been written");
      break;
    }
    SDL_Delay(kPause);
  }
  return true;
}

bool Driver::monkey(const Command& command) {
  bool over = time_ >= command.number(0);
  if (away_ && (over || time_ >= awayUntil_)) {
    away_ = false;
    platform_.comeBack();
  }
  if (window_.isHeld()) {
    double part = over || dragSeconds_ <= 0 ? 1 : std::min((time_ - dragStart_) / dragSeconds_, 1.0);
    if (dragSeconds_ > 0) window_.move(from_ + (to_ - from_) * static_cast<float>(part));
    if (part >= 1) window_.release(to_);
  } else if (!over && !away_) {
    const bool declines = command.words.size() > 1 && isShown(command.words[1]);
    if (declines) {
      window_.key(SDLK_ESCAPE);
    } else {
      playAtRandom();
    }
  }
  return over && !window_.isHeld();
}

void Driver::playAtRandom() {
  // std::uniform_int_distribution would give other numbers with another standard library.
  auto upTo = [this](unsigned count) { return static_cast<float>(random_() % count); };
  Size size = engine_.designSize();
  auto anywhere = [&] {
    float x = upTo(static_cast<unsigned>(size.width));
    return Point{x, upTo(static_cast<unsigned>(size.height))};
  };
  float dice = upTo(100);
  dragStart_ = time_;
  if (dice < 30) return;
  if (dice < 92) {
    from_ = anywhere();
    bool drags = dice >= 80;
    to_ = drags ? anywhere() : from_;
    dragSeconds_ = drags ? 0.1 + upTo(8) / 10 : 0;
    window_.press(from_);
  } else if (dice < 99) {
    window_.key(SDLK_ESCAPE);
  } else {
    away_ = true;
    awayUntil_ = time_ + 1 + upTo(5);
    platform_.leave();
  }
}

bool Driver::shot(const Command& command) {
  if (!engine_.saveScreenshot(command.words[0])) fail("the picture cannot be written");
  return true;
}

bool Driver::costs(const Command& command) {
  // Only the second drawing counts, since the first one also prepares new pictures.
  for (int frame = 0; frame < 2; ++frame) engine_.redraw();
  const int calls = engine_.drawCalls();
  const double megabytes = static_cast<double>(engine_.textureBytes()) / (1 << 20);
  if (calls > command.number(0) || megabytes > command.number(1))
    fail("it takes " + std::to_string(calls) + " draw calls and " + std::to_string(std::lround(megabytes)) +
         " MB");
  return true;
}

bool Driver::tree(const Command& command) {
  FILE* out = command.words.empty() ? stdout : fopen(command.words[0].c_str(), "w");
  if (!out) {
    fail("the file cannot be written");
    return true;
  }
  for (const SceneItem& item : items()) {
    std::string text;
    for (char sign : item.text) text += sign == '\n' ? std::string("\\n") : std::string(1, sign);
    fprintf(out, "%*s%s tag %d", item.depth * 2, "", item.type.c_str(), item.tag);
    if (!item.name.empty()) fprintf(out, " '%s'", item.name.c_str());
    fprintf(out, " (%g, %g, %g x %g)", item.box.minX(), item.box.minY(), item.box.size.width,
            item.box.size.height);
    if (!item.visible) fputs(" hidden", out);
    if (item.visible && !item.onScreen) fputs(" outside", out);
    if (item.touchable) fputs(" touchable", out);
    if (!text.empty()) fprintf(out, " \"%s\"", text.c_str());
    fputc('\n', out);
  }
  if (out != stdout) fclose(out);
  return true;
}

bool Driver::quit(const Command&) {
  quit_ = true;
  return true;
}

bool Driver::restart(const Command&) {
  restart_ = true;
  return true;
}
