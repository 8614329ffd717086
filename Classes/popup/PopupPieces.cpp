#include "popup/PopupPieces.h"

#include <algorithm>

#include "core/CustomSuperAnimNode.h"
#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "data/DataManager.h"
#include "protocol/GameRequests.h"
#include "scene/Game.h"
#include "ui/IconFactory.h"
#include "ui/MyView.h"
#include "ui/UserPhoto.h"
#include "world/FixedObject.h"

Label* addLine(Node* panel, const PopupLine& line) {
  Label* label = MyView::createMLabel(panel, line.text, {line.wraps ? line.room.width : 0, 0}, line.alignment,
                                      kTextFont, line.size, line.anchor, line.position);
  if (!label) return nullptr;
  label->setTextColor(line.color);
  fitLabel(label, line.room);
  if (line.wraps && line.alignment == HAlign::Center) balanceLines(label);
  return label;
}

void addRow(Node* panel, const std::vector<Node*>& nodes, const Point& middle, float step) {
  Node* row = Node::create();
  row->setContentSize({panel->getContentSize().width, 0});
  float x = middle.x - step * static_cast<float>(nodes.size() - 1) / 2;
  for (Node* node : nodes) {
    MyView::addChildNode(row, node, {x, middle.y});
    x += step;
  }
  panel->addChild(row);
}

void addBonusIcons(Node* panel, int64_t gold, int64_t coupons, const Point& middle) {
  std::vector<Node*> icons;
  for (const auto& [no, amount] :
       {std::pair{IconFactory::kGold, gold}, std::pair{IconFactory::kCoupons, coupons}}) {
    Sprite* icon = amount > 0 ? IconFactory::createChargeIcon(no, 1) : nullptr;
    if (!icon) continue;
    const Size& size = icon->getContentSize();
    MyView::createNumber(icon, amount, "fonts/numw_16x20.fnt", {0.5f, 0.5f},
                         {size.width / 2, size.height / 2 - 68}, true);
    icons.push_back(icon);
  }
  if (!icons.empty()) addRow(panel, icons, middle, 168);
}

void addCrewReward(Node* panel, int64_t gold, int64_t xp) {
  const Size& size = panel->getContentSize();
  const float middle = size.width / 2;
  constexpr int kRewardText = 10004;
  addLine(panel,
          {.text = DataManager::text(kRewardText), .size = 24, .position = {middle, size.height - 58}});
  const char* font = "fonts/numy_18x26.fnt";
  MyView::addChildNode(panel, MyView::createNumberWithIconGold(gold, font), {middle - 68, size.height - 94});
  MyView::addChildNode(panel, MyView::createNumberWithIconXp(xp, font), {middle + 68, size.height - 94});
}

void addCrewWork(Node* panel, const FixedObject& stove, float topMargin, int timeLeftTextNo,
                 int workTimeTextNo) {
  constexpr float kTexts = 162, kIcon = 94;
  const Size& size = panel->getContentSize();
  const float y = size.height - topMargin;
  const Size line{size.width - kTexts - 20, 30};
  auto time = [](int textNo, int64_t seconds) {
    constexpr int kNamed = 1403;  // the text "%s: %s"
    return fillText(DataManager::text(kNamed), {DataManager::text(textNo), MyUtil::secToTimeTTF(seconds)});
  };
  if (Sprite* icon = IconFactory::createFixedObjectIcon(stove.getNo(), 1)) {
    MyView::addChildNode(panel, icon, {kIcon, y - 40});
  }
  const Point left{0, 0.5f};
  const Label* dish = addLine(panel, {.text = stove.getData().getDesc(),
                                      .anchor = {0, 1},
                                      .position = {kTexts, y + 13},
                                      .room = {line.width - 14, 42},
                                      .wraps = true,
                                      .alignment = HAlign::Left});
  const float timeLeft = y - 1 - (dish ? dish->getContentSize().height : 0);
  addLine(panel, {.text = time(timeLeftTextNo, stove.getGrowRemainTime()),
                  .anchor = left,
                  .position = {kTexts, timeLeft},
                  .room = line});
  addLine(panel, {.text = time(workTimeTextNo, stove.getData().getCrewProduceTime()),
                  .size = 24,
                  .anchor = left,
                  .position = {kTexts, std::min(y - 72, timeLeft - 36)},
                  .room = line});
}

void fetchPhoto(const std::string& userId) {
  if (Game::getInstance() && !PhotoDB::Instance().isConfirmed(userId)) requests::getPhotos({userId});
}

Node* createAvatar(const std::string& userId, const std::string& nickname) {
  fetchPhoto(userId);
  return UserPhoto::createWithTable(userId, nickname);
}

Node* createShiningTable(const std::string& table, const std::string& inner, const std::string& animation) {
  Sprite* body = Sprite::createWithFrame(table);
  if (!body) return nullptr;
  const auto [w, h] = body->getContentSize();
  const Sprite* plate = MyView::createSharedSprite(body, inner.c_str(), {0.5f, 1}, {w / 2, h - 11});
  const std::string sheet = DownFileUtils::Instance().getFixedFullPath("aniImage/ui/" + animation + ".plist");
  if (auto* lights = CustomSuperAnimNode::create(animation + ".sam", sheet)) {
    lights->setClipped(true);
    const float room = (plate ? plate->getContentSize().width : w) - 4;
    lights->setScale(std::min(1.0f, room / lights->getContentSize().width));
    MyView::addChildNode(body, lights, {0.5f, 1}, {w / 2, h - 13});
    lights->Play();
  }
  return body;
}
