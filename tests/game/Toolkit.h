// A screen for tests of widgets and popups, and lists of the popups to test.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "support/Play.h"
#include "ui/BaseLayer.h"
#include "ui/Popup.h"

constexpr int kKorean = 1, kEnglish = 2, kArabic = 13;

// Has one button as large as the screen. Counts taps on this button (`below`), presses of the back key
// (`backs`) and calls of switchControls (`switches`).
class ToolkitScreen : public BaseLayer, public PopupDelegate {
 public:
  bool init() override;
  void restore(BaseLayer* child) override;
  void touch_result(Node* item) override { tapped.push_back(item->getTag()); }
  void popupCallback(Popup* popup, int tag) override;
  bool onKeyReleased(Key key) override;

  std::vector<std::pair<int, int>> answers;  // the popup's number and the pressed button's tag
  std::vector<int> tapped;                   // tags of the tapped list items
  int below = 0, backs = 0, switches = 0;
  bool keepsPopups = false;  // leaves popups open after an answer

 protected:
  void switchControls(bool enabled) override;
};

// Shows a ToolkitScreen, with the game's pictures and texts.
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

// Returns the visible texts that stick out of their parent node, or an empty text.
std::string textsOutside(Node* root);

// How to open one popup, for tests that try them all.
struct PopupCase {
  std::string name;
  int no;
  std::function<Node*(ToolkitScreen*)> open;
};
std::vector<PopupCase> textPopups();  // popups that show only texts
std::vector<PopupCase> picturePopups();
std::vector<PopupCase> windowPopups();  // popups that are not based on the class Popup
std::vector<PopupCase> tablePopups();   // one popup for each row of the table popupT
