#include "scene/Intro.h"

#include <algorithm>

#include "app/SceneManager.h"
#include "core/CustomSuperAnimNode.h"
#include "core/DownFileUtils.h"
#include "core/SoundManager.h"
#include "data/DataManager.h"
#include "engine/scene/Action.h"
#include "ui/MyView.h"

namespace {

constexpr const char* kShared = "images/share.plist";
constexpr const char* kAnimation = "anim/intro/intro_cutin_ani.sam";
constexpr int kMusic = 0;
constexpr Size kDesign{900, 480};

struct Caption {
  int textNo;
  cFontDefinition* LabelTypeManager::*style;
  float fadeIn, stay, fadeOut, start;
  Size box;
  Point place;
};

constexpr auto kSpoken = &LabelTypeManager::labelType7;
constexpr auto kShouted = &LabelTypeManager::labelType8;

constexpr Size kLine{800, 46};

constexpr Caption kCaptions[] = {
    {15, kSpoken, 0.3f, 1.0f, 0.2f, 1.0f, kLine, {450, 55}},
    {7, kSpoken, 0.3f, 1.0f, 0.2f, 2.5f, kLine, {450, 55}},
    {17, kSpoken, 0.3f, 3.1f, 0.2f, 4.0f, kLine, {450, 55}},
    {14, kSpoken, 0.3f, 0.9f, 0.2f, 7.4f, kLine, {450, 55}},
    {3, kShouted, 0.2f, 0.6f, 0.2f, 10.2f, {303, 163}, {345, 400}},
    {4, kShouted, 0.3f, 0.8f, 0.2f, 10.9f, {392, 148}, {500, 140}},
    {2, kSpoken, 0.3f, 0.8f, 0.2f, 12.0f, kLine, {450, 75}},
    {13, kSpoken, 0.3f, 0.8f, 0.2f, 13.3f, kLine, {450, 55}},
    {8, kSpoken, 0.3f, 0.8f, 0.2f, 14.8f, kLine, {450, 375}},
    {11, kShouted, 0.3f, 1.0f, 0.2f, 16.5f, {565, 148}, {450, 375}},
    {9, kSpoken, 0.3f, 0.8f, 0.2f, 19.7f, kLine, {450, 55}},
    {16, kSpoken, 0.3f, 1.3f, 0.2f, 21.2f, kLine, {450, 55}},
    {10, kShouted, 0.3f, 2.5f, 0.2f, 23.6f, {350, 87}, {222, 400}},
    {1, kShouted, 0.3f, 2.0f, 0.2f, 24.3f, {170, 84}, {690, 400}},
    {12, kShouted, 0.3f, 1.4f, 0.2f, 24.9f, {540, 110}, {380, 75}},
};

}  // namespace

Intro* Intro::create() { return make<Intro>(); }

bool Intro::init() {
  if (!initWithColor({0, 0, 0, 255})) return false;
  setKeepsSides(true);
  MyView::AddSpriteFramesWithFile(DownFileUtils::Instance().getFixedFullPath(kShared));
  setKeypadEnabled(true);
  return true;
}

void Intro::onEnter() {
  ColorLayer::onEnter();
  const Size size = getContentSize();
  auto* animation = CustomSuperAnimNode::create(kAnimation, {this, &Intro::endCallback});
  if (!animation) return end();
  constexpr float kCut = 50;  // as much of its width may lie beside the screen
  const float scale = std::min(1.0f, size.width / (kDesign.width - kCut));
  animation->setScale(scale);
  animation->setClipped(true);
  MyView::addChildNode(this, animation, {size.width / 2, size.height / 2});
  animation->Play();
  setIntroText(scale);

  MenuItem* skip = MyView::createMenuItem({.normal = "skip_scene.png",
                                           .text = DataManager::uiText(235),
                                           .style = LabelTypeManager::Instance()->labelType15,
                                           .imageless = true,
                                           .box = {100, 100},
                                           .label = {96, 89},
                                           .tag = 1},
                                          {this, &Intro::menuSkipCallback});
  MyView::setLabelSpriteStroke(skip, kInk, 1);
  MyView::setLabelAncorPoint(skip, {1, 0.5f});
  skip->setAnchorPoint(1, 1);
  skip->setPosition(size.width - 8, size.height - 8);
  Menu* menu = Menu::create({skip});
  addChild(menu);
  SoundManager::Instance().playMusic(kMusic, true);
}

void Intro::onExit() {
  SoundManager::Instance().stopMusic();
  ColorLayer::onExit();
}

bool Intro::onKeyReleased(Key key) {
  if (key == Key::Back) end();
  return key == Key::Back;
}

void Intro::setIntroText(float scale) {
  const Size size = getContentSize();
  for (const Caption& caption : kCaptions) {
    const IntroData* data = DataManager::Instance().getIntroData(caption.textNo);
    if (!data) continue;
    IntroText* text =
        IntroText::create(data->getText(), LabelTypeManager::Instance()->*caption.style, caption.fadeIn,
                          caption.stay, caption.fadeOut, caption.start, caption.box);
    if (!text) continue;
    text->setScale(scale);
    text->setPosition(size.width / 2 + scale * (caption.place.x - kDesign.width / 2),
                      size.height / 2 + scale * (caption.place.y - kDesign.height / 2));
    addChild(text);
  }
}

void Intro::end() {
  if (std::exchange(ended_, true)) return;
  SceneManager::changeScene(SceneState::Title);
}

IntroText* IntroText::create(const std::string& text, cFontDefinition* style, float fadeIn, float stay,
                             float fadeOut, float startDelay, const Size& box) {
  IntroText* caption = make<IntroText>(text, style->fontName, static_cast<float>(style->fontSize), Size{},
                                       style->horizontalAlignment, style->verticalAlignment);
  if (!caption) return nullptr;
  caption->setTextColor(style->fillColor);
  if (style->strokeEnabled) caption->enableOutline(style->strokeColor, static_cast<int>(style->strokeSize));
  caption->setVisible(false);
  caption->setOpacity(0);
  if (box.width != 0 && box.height != 0) caption->resetFontSize(box);
  caption->start(fadeIn, stay, fadeOut, startDelay);
  return caption;
}

void IntroText::resetFontSize(const Size& box) {
  auto fits = [&] { return getContentSize().width <= box.width && getContentSize().height <= box.height; };
  while (!fits() && getFontSize() > 9) setFontSize(getFontSize() - 1);
}

void IntroText::start(float fadeIn, float stay, float fadeOut, float startDelay) {
  runAction(Actions::sequence({Actions::delay(startDelay), Actions::show(true), Actions::fadeIn(fadeIn),
                               Actions::delay(stay), Actions::fadeOut(fadeOut), Actions::removeSelf()}));
}
