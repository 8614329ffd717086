// Plays a script on the running game, one command a line. docs/scripts.md lists the commands.
#pragma once

#include <functional>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "engine/Entry.h"
#include "host/Dictionary.h"

class LocalServer;
class Platform;
class Window;

class Driver {
 public:
  Driver(EngineHost& engine, Platform& platform, Window& window, LocalServer& server, unsigned seed);

  Dictionary& dictionary() { return dictionary_; }

  // False when the script cannot be read or understood. The file "-" is standard input.
  bool load(const std::string& file, int depth = 0);
  void step(float elapsed);  // call it before each frame

  bool isDone() const { return failed_ || quit_ || restart_ || (!byHand_ && next_ >= commands_.size()); }
  bool wantsQuit() const { return quit_; }
  bool wantsRestart() const { return restart_; }
  size_t getNextCommand() const { return next_; }
  int getSpent() const { return static_cast<int>(time_); }
  // After a restart of the program: takes what getNextCommand and getSpent returned before the restart.
  void goOnWith(size_t command, int spent);
  bool hasFailed() const { return failed_; }
  void fail(const std::string& reason);
  void gameEnded();  // call it when the game has closed itself

 private:
  struct Command;
  // Carries out a command. Called on every frame until it returns true.
  using Action = bool (Driver::*)(const Command&);
  struct Command {
    std::string place;  // file and line
    std::string name;
    std::vector<std::string> words;
    std::string source;
    Action action = nullptr;
    double number(size_t index, double fallback = 0) const;
    Point point(size_t index) const;
  };
  struct Kind {
    const char* name;
    // One letter for each word: N a number, T a text in quotes, W a word with or without quotes. Small
    // letters stand for words that may be left out.
    const char* pattern;
    Action action;
  };
  static const Kind kKinds[];

  bool readByHand();
  bool parse(Command& command);
  bool wait(const Command& command);
  bool until(const Command& command);
  bool expect(const Command& command);
  bool expectNot(const Command& command);
  bool translated(const Command& command);
  bool tapThing(const Command& command);
  bool tapPoint(const Command& command);
  bool drag(const Command& command);
  bool pinch(const Command& command);
  bool key(const Command& command);
  bool type(const Command& command);
  bool background(const Command& command);
  bool server(const Command& command);
  bool platform(const Command& command);
  bool buy(const Command& command);
  bool monkey(const Command& command);
  bool shot(const Command& command);
  bool costs(const Command& command);
  bool tree(const Command& command);
  bool await(const Command& command);
  bool quit(const Command& command);
  bool restart(const Command& command);

  bool tap(const Point& point);
  std::optional<Point> find(const std::string& name);
  void playAtRandom();
  void checkLanguage();
  std::vector<SceneItem> items();
  int says(const SceneItem& item, const std::string& text);
  bool isShown(const std::string& text);
  std::string describeScreen();

  EngineHost& engine_;
  Platform& platform_;
  Window& window_;
  LocalServer& server_;
  Dictionary dictionary_;
  std::mt19937 random_;
  std::vector<Command> commands_;
  size_t next_ = 0;
  double time_ = 0;  // seconds since the present command began
  int frames_ = 0;
  double seenAt_ = -1;  // when the command `until` has seen its text
  bool checksLanguage_ = false;
  bool quit_ = false, restart_ = false, failed_ = false, away_ = false, byHand_ = false;

  Point from_, to_;                                         // where a finger goes down and up
  double dragStart_ = 0, dragSeconds_ = 0, awayUntil_ = 0;  // for `monkey`
};
