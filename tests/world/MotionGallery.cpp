// Draws each given section of an animation as a row of pictures, SECONDS apart, as large as in the game:
//   motion_gallery OUT.png SECONDS NAME:SHEET:SECTION...
// Example:
//   motion_gallery sell.png 0.3 employee_hana:character/employee:sell chef_bruno:fixedObject/chef:ready
#include <cstdlib>
#include <sstream>

#include "World.h"
#include "core/CustomSuperAnimNode.h"
#include "core/DownFileUtils.h"
#include "engine/scene/Director.h"

namespace {

constexpr float kGround = 16;

CustomSuperAnimNode* create(const std::string& wanted) {
  std::istringstream words(wanted);
  std::string name, sheet, section;
  std::getline(std::getline(std::getline(words, name, ':'), sheet, ':'), section);
  sheet = DownFileUtils::Instance().getFluidFullPath("aniImage/" + sheet + ".plist");
  CustomSuperAnimNode* node = CustomSuperAnimNode::create(name + ".sam", sheet);
  if (node) node->PlaySection(section);
  return node;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return 2;
  World world(Area::kStore);
  Node* sheet = Node::create();
  world.scene()->addChild(sheet, 100);
  sheet->addChild(ColorLayer::create({242, 217, 168, 255}));
  const Size window = Director::instance().getWinSize();
  const float row = window.height / static_cast<float>(count - 3);
  float column = 0;
  for (int i = 3; i < count; ++i) {
    const CustomSuperAnimNode* node = create(arguments[i]);
    if (!node) return 1;
    column = std::max(column, node->getContentSize().width);
  }
  // The farther to the right, the longer an animation has played.
  for (float x = window.width - column / 2; x > column / 2; x -= column) {
    for (int i = 3; i < count; ++i) {
      CustomSuperAnimNode* node = create(arguments[i]);
      const bool walks = std::string(arguments[i]).find(":character/") != std::string::npos;
      node->setAnchorPoint(0.5f, walks ? 0.f : 0.5f);
      node->setPosition(x, window.height - row * static_cast<float>(i - 2) + kGround);
      sheet->addChild(node);
    }
    world.wait(static_cast<float>(std::atof(arguments[2])));
  }
  return world.shot(arguments[1]) ? 0 : 1;
}
