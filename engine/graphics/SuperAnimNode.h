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

// Reads the bytes of an animation; false when there is none.
using SuperAnimReader = std::function<bool(const std::string& name, std::string& bytes)>;
void setSuperAnimReader(SuperAnimReader reader);
void clearSuperAnimDefinitions();  // drops the animations read so far; new nodes read theirs again

class SuperAnimNode : public Node {
 public:
  SuperAnimNode();
  // False, with a message box, when the animation cannot be loaded.
  bool init(const std::string& name, const std::string& sheet = {});

  bool play();  // plays the first section; false without sections
  // False when the animation has no such section. `ahead`: where in the section to start, from 0 (the first
  // frame) to 1 (the last).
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
  // Called at the end of a section, and again and again until play or playSection is called.
  virtual void onSectionEnd() {}
  virtual bool tryLoadSpriteSheet();
  virtual void tryUnloadSpirteSheet();
  virtual bool hasFile(const std::string& path);

 private:
  // `source`: the part of the texture to draw, in pixels. `box`: where to draw it, in points from the upper
  // left corner of the untrimmed image; y is up.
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
