// The runtime of ".sam" animations: objects that move, turn and fade by frames, in named sections.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteFrame.h"
#include "engine/scene/Node.h"

struct SuperAnimDefinition;

// Where the bytes of an animation come from. The game puts its resource packs in front of the files.
using SuperAnimReader = std::function<bool(const std::string& name, std::string& bytes)>;
void setSuperAnimReader(SuperAnimReader reader);
// Forgets all parsed animations: the next node of a name reads it anew. Running nodes keep theirs.
void clearSuperAnimDefinitions();

class SuperAnimNode : public Node {
 public:
  SuperAnimNode();
  // Loads the definition and its pictures; false, with a message box, when the animation cannot be loaded.
  bool init(const std::string& name, const std::string& sheet = {});

  bool play();  // the first section
  // Begins at the start, or after a part (`ahead`, 0 to 1) of the length; false without such a section.
  bool playSection(const std::string& section, float ahead = 0);
  bool hasSection(const std::string& section) const { return findSection(section) >= 0; }
  const std::string& getSection() const;  // the one now playing, empty when none
  const std::string& getFileName() const { return name_; }
  void pauseAnimation();
  void resumeAnimation();
  void setFlippedX(bool flipped) { flippedX_ = flipped; }
  bool isFlippedX() const { return flippedX_; }

  void onEnter() override;
  void draw(Renderer& renderer, const Transform& world) override;

 protected:
  // Called at the section's end, where the node then rests on the last frame, and again after the time of
  // each further frame until another section is played. May remove the node.
  virtual void onSectionEnd() {}
  // How a subclass has its sprite sheet loaded and unloaded, and finds its files.
  virtual bool tryLoadSpriteSheet();
  virtual void tryUnloadSpirteSheet();
  virtual bool hasFile(const std::string& path);

 private:
  // An image of the animation and where it lies around the origin of its object.
  struct Picture {
    Ptr<SpriteFrame> frame;
    Rect source, box;
  };
  void findPictures();
  int findSection(const std::string& name) const;
  void start(int section, float ahead = 0);
  void advance(float elapsed);
  std::shared_ptr<const SuperAnimDefinition> definition_;
  std::vector<Picture> pictures_;
  std::string name_, sheet_;
  int section_ = -1;
  float frame_ = 0;
  bool playing_ = false;
  bool paused_ = false;
  bool flippedX_ = false;
};
