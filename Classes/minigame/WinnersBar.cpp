#include "minigame/WinnersBar.h"

#include "engine/scene/Action.h"
#include "ui/MyView.h"

WinnersBar* WinnersBar::create(const std::string& picture, float width) {
  return make<WinnersBar>(picture, width);
}

bool WinnersBar::init(const std::string& picture, float width) {
  if (!initWithFrame(picture)) return false;
  setContentSize({width, 29});
  setVisible(false);
  return true;
}

void WinnersBar::set(const std::vector<std::string>& news) {
  news_ = news;
  next_ = 0;
  if (!runs_) showNext();
}

void WinnersBar::showNext() {
  runs_ = !news_.empty();
  setVisible(runs_);
  if (!runs_) return;
  const auto [w, h] = getContentSize();
  Label* words = MyView::createSLabel(this, news_[next_], kTextFont, 16, {0, 0.5f}, {w, h / 2});
  words->setTextColor(Color{255, 255, 255});
  next_ = (next_ + 1) % news_.size();
  words->runAction(
      Actions::sequence({Actions::moveTo(8, {-words->getContentSize().width, h / 2}), Actions::delay(0.5f),
                         Actions::call({this, &WinnersBar::showNext}), Actions::removeSelf()}));
}
