// The node of every animation: plays sections once or again and again, tells when one has ended, can be
// tinted, clipped to its box, and tested for touches to the pixel.
#pragma once

#include "engine/graphics/SuperAnimNode.h"
#include "engine/input/Input.h"

class CustomSuperAnimNode : public SuperAnimNode {
 public:
  using EndCallback = Callback<void(Node*)>;
  // By the bare file name ("levelup_ani.sam"), with its sprite sheet when the animation does not find it by
  // itself, and with a callback for the end of the first section. Null when it cannot be loaded.
  static CustomSuperAnimNode* create(const std::string& sam);
  static CustomSuperAnimNode* create(const std::string& sam, const std::string& sheet);
  static CustomSuperAnimNode* create(const std::string& sam, const EndCallback& callback);
  static CustomSuperAnimNode* create(const std::string& sam, const std::string& sheet,
                                     const EndCallback& callback);

  bool Play();  // the first section, over and over
  // Repeats unless a callback waits; false when there is no such section. Skips the part `ahead` (0 to 1) of
  // it.
  bool PlaySection(const std::string& section, float ahead = 0);
  // Begins at another moment of the section each time, so that equal objects don't move in step.
  bool PlayOutOfStep(const std::string& section);
  // Called once, when a section ends, in place of the repetition. It may remove the node or play on.
  void setCallback(const EndCallback& callback) { callback_ = callback; }
  void resetCallback() { callback_ = nullptr; }

  void setClipped(bool clipped) { clipped_ = clipped; }
  bool containsTouch(Touch* touch);  // on a pixel that can be seen
  void visit(Renderer& renderer, const Transform& parent) override;

 protected:
  void onSectionEnd() override;

 private:
  EndCallback callback_;
  bool loop_ = false;
  bool clipped_ = false;
};
