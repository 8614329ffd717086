// A bare screen of the game to try widgets and popups on.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "support/Play.h"
#include "ui/BaseLayer.h"
#include "ui/Popup.h"

constexpr int kKorean = 1, kEnglish = 2, kArabic = 13;

// Has one button, "Below", and takes the back key. Remembers all that reaches it.
class ToolkitScreen : public BaseLayer, public PopupDelegate {
 public:
  bool init() override;
  void restore(BaseLayer* child) override;
  void touch_result(Node* item) override { tapped.push_back(item->getTag()); }
  void popupCallback(Popup* popup, int tag) override;
  bool onKeyReleased(Key key) override;

  std::vector<std::pair<int, int>> answers;  // popup number and button
  std::vector<int> tapped;                   // tags of list items
  int below = 0, backs = 0, switches = 0;
  bool keepsPopups = false;  // leaves popups open after their answer

 protected:
  void switchControls(bool enabled) override;
};

// The play fixture with the game's window shape, sheets and texts, and the screen above.
class ToolkitPlay : public Play {
 public:
  explicit ToolkitPlay(int language = kEnglish, int width = 320, int height = 180);
  ~ToolkitPlay();
  ToolkitScreen& screen() { return *screen_; }
  void newScreen();
  Point middle() const;

 private:
  Ptr<ToolkitScreen> screen_;
};

// Every text that sticks out of the node it belongs to; empty when all is well.
std::string textsOutside(Node* root);

// A popup by the name it is known under in the game.
struct PopupCase {
  std::string name;
  int no;
  std::function<Node*(ToolkitScreen*)> open;
};
std::vector<PopupCase> textPopups();     // the classes
std::vector<PopupCase> picturePopups();  // and those with more on them
std::vector<PopupCase> windowPopups();   // of the older kind
std::vector<PopupCase> tablePopups();    // every row of the table
