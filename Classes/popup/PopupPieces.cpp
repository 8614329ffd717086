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
  if (line.wraps) balanceLines(label);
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

void addAmounts(Node* panel, const std::vector<Node*>& nodes, const Point& middle) {
  constexpr float kGap = 28;
  float x = middle.x + kGap / 2;
  for (const Node* node : nodes) x -= (node->getContentSize().width + kGap) / 2;
  for (Node* node : nodes) {
    MyView::addChildNode(panel, node, {0, 0.5f}, {x, middle.y});
    x += node->getContentSize().width + kGap;
  }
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
  constexpr int kRewardText = 10004;
  constexpr float kCaption = 46, kNumbers = 80, kGap = 24;
  const Point top{panel->getContentSize().width / 2, panel->getContentSize().height};
  addLine(panel, {.text = DataManager::text(kRewardText), .size = 16, .position = top - Point{0, kCaption}});
  const char* font = "fonts/numw_22x30.fnt";
  Node *coins = MyView::createNumberWithIconGold(gold, font),
       *stars = MyView::createNumberWithIconXp(xp, font);
  const float left = coins->getContentSize().width + kGap, right = stars->getContentSize().width + kGap;
  MyView::addChildNode(panel, coins, top - Point{right / 2, kNumbers});
  MyView::addChildNode(panel, stars, top - Point{-left / 2, kNumbers});
}

void addCrewWork(Node* panel, const FixedObject& stove, float below, int timeLeftTextNo, int workTimeTextNo) {
  constexpr float kIcon = 92, kGap = 24;
  const Size& size = panel->getContentSize();
  const float middle = size.height - below;
  auto time = [](int textNo, int64_t seconds) {
    constexpr int kNamed = 1403;  // the text "%s: %s"
    return fillText(DataManager::text(kNamed), {DataManager::text(textNo), MyUtil::secToTimeTTF(seconds)});
  };
  Label* text = addLine(
      panel, {.text = stove.getData().getDesc() + "\n" + time(timeLeftTextNo, stove.getGrowRemainTime()) +
                      "\n" + time(workTimeTextNo, stove.getData().getCrewProduceTime()),
              .size = 16,
              .anchor = {0, 0.5f},
              .position = {0, middle},
              .room = {size.width - kIcon - kGap - 60, 112},
              .wraps = true,
              .alignment = HAlign::Left});
  const float left = (size.width - kIcon - kGap - text->getContentSize().width) / 2;
  text->setPositionX(left + kIcon + kGap);
  if (Sprite* icon = IconFactory::createFixedObjectIcon(stove.getNo(), 1))
    MyView::addChildNode(panel, icon, {left + kIcon / 2, middle});
}

void fetchPhoto(const std::string& userId) {
  if (Game::getInstance() && !PhotoDB::Instance().isConfirmed(userId)) requests::getPhotos({userId});
}

Node* createAvatar(const std::string& userId, const std::string& nickname) {
  fetchPhoto(userId);
  return UserPhoto::createWithTable(userId, nickname);
}

void addAvatar(Node* panel, const std::string& userId, const std::string& nickname, float below) {
  const Size& size = panel->getContentSize();
  if (Node* avatar = createAvatar(userId, nickname))
    MyView::addChildNode(panel, avatar, {size.width / 2, size.height - kAvatarMiddle - below});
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
