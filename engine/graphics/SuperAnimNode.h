// Plays ".sam" animations: pictures that move, turn and fade. An animation consists of named sections.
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
// Forgets all parsed animations. Existing nodes keep theirs.
void clearSuperAnimDefinitions();

class SuperAnimNode : public Node {
 public:
  SuperAnimNode();
  // Loads the definition and its pictures; false, with a message box, when the animation cannot be loaded.
  bool init(const std::string& name, const std::string& sheet = {});

  bool play();  // plays the first section; false without sections
  // Plays a section from its start, or from a later point (`ahead`, 0 to 1). False without such a section.
  bool playSection(const std::string& section, float ahead = 0);
  bool hasSection(const std::string& section) const { return findSection(section) >= 0; }
  const std::string& getSection() const;  // the section that was started last, or empty
  const std::string& getFileName() const { return name_; }
  void pauseAnimation();
  void resumeAnimation();
  void setFlippedX(bool flipped) { flippedX_ = flipped; }
  bool isFlippedX() const { return flippedX_; }

  void onEnter() override;
  void draw(Renderer& renderer, const Transform& world) override;

 protected:
  // Called at the end of a section. After that the node keeps showing the last frame, and repeats this call
  // at the animation's frame rate until play or playSection is called. An override may remove the node.
  virtual void onSectionEnd() {}
  virtual bool tryLoadSpriteSheet();
  virtual void tryUnloadSpirteSheet();
  virtual bool hasFile(const std::string& path);

 private:
  // An image of the animation. `source` is its part of the texture, in pixels. `box` is the place of this
  // part in the untrimmed image, in points from the upper left corner; y is up.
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
