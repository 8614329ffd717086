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

// Reads the bytes of an animation. The game sets a reader that looks into its resource packs first.
using SuperAnimReader = std::function<bool(const std::string& name, std::string& bytes)>;
void setSuperAnimReader(SuperAnimReader reader);
// Forgets all parsed animations: new nodes read them anew. Existing nodes keep theirs.
void clearSuperAnimDefinitions();

class SuperAnimNode : public Node {
 public:
  SuperAnimNode();
  // Loads the definition and its pictures; false, with a message box, when the animation cannot be loaded.
  bool init(const std::string& name, const std::string& sheet = {});

  bool play();  // the first section
  // Plays a section from its start, or from a later point (`ahead`, 0 to 1). False without such a section.
  bool playSection(const std::string& section, float ahead = 0);
  bool hasSection(const std::string& section) const { return findSection(section) >= 0; }
  const std::string& getSection() const;  // the section now playing, or empty
  const std::string& getFileName() const { return name_; }
  void pauseAnimation();
  void resumeAnimation();
  void setFlippedX(bool flipped) { flippedX_ = flipped; }
  bool isFlippedX() const { return flippedX_; }

  void onEnter() override;
  void draw(Renderer& renderer, const Transform& world) override;

 protected:
  // Called at the section's end, and then once for each frame's time until another section is played. The
  // node keeps showing the last frame. An override may remove the node.
  virtual void onSectionEnd() {}
  // A subclass may override how the sprite sheet is loaded and unloaded, and how files are found.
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
