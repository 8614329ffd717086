// Shows an animation and repeats one of its sections. Can clip the animation to its box, and tells whether a
// touch hits a visible pixel.
#pragma once

#include "engine/graphics/SuperAnimNode.h"
#include "engine/input/Input.h"

class CustomSuperAnimNode : public SuperAnimNode {
 public:
  using EndCallback = Callback<void(Node*)>;
  // `sam` is a file name without a folder ("levelup_ani.sam"). Without `sheet`, the pictures come from the
  // sheet of the same name or from loaded sheets. Null when the file cannot be loaded.
  static CustomSuperAnimNode* create(const std::string& sam);
  static CustomSuperAnimNode* create(const std::string& sam, const std::string& sheet);
  static CustomSuperAnimNode* create(const std::string& sam, const EndCallback& callback);
  static CustomSuperAnimNode* create(const std::string& sam, const std::string& sheet,
                                     const EndCallback& callback);

  bool Play();  // repeats the first section
  // Starts at the point `ahead` of the section (0 to 1), and repeats the section. False when there is no such
  // section.
  bool PlaySection(const std::string& section, float ahead = 0);
  // Each call begins at another moment of the section, so that equal objects don't move in step.
  bool PlayOutOfStep(const std::string& section);
  // `callback` is called once, when a section ends. The section repeats unless `callback` plays another.
  void setCallback(const EndCallback& callback) { callback_ = callback; }
  void resetCallback() { callback_ = nullptr; }

  void setClipped(bool clipped) { clipped_ = clipped; }
  bool containsTouch(Touch* touch);  // true when the touch hits a visible pixel
  void visit(Renderer& renderer, const Transform& parent) override;

 protected:
  void onSectionEnd() override;

 private:
  EndCallback callback_;
  bool loop_ = false;
  bool clipped_ = false;
};
