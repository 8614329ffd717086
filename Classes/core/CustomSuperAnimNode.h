// Shows an animation and repeats one of its sections.
#pragma once

#include "engine/graphics/SuperAnimNode.h"
#include "engine/input/Input.h"

class CustomSuperAnimNode : public SuperAnimNode {
 public:
  using EndCallback = Callback<void(Node*)>;
  // `sam`: the name of an animation in a loaded resource pack ("levelup_ani.sam"), or the path of a file.
  // `sheet`: the path of the sheet with the pictures.
  // Returns null when the animation or its sheet cannot be loaded.
  static CustomSuperAnimNode* create(const std::string& sam);
  static CustomSuperAnimNode* create(const std::string& sam, const std::string& sheet);
  static CustomSuperAnimNode* create(const std::string& sam, const EndCallback& callback);
  static CustomSuperAnimNode* create(const std::string& sam, const std::string& sheet,
                                     const EndCallback& callback);

  bool Play();  // repeats the first section
  // Repeats the section, the first time from the point `ahead` (0 to 1). False for an unknown section.
  bool PlaySection(const std::string& section, float ahead = 0);
  // Repeats the section. Each call begins at another point, so that equal objects don't move in step.
  bool PlayOutOfStep(const std::string& section);
  // `callback` is called once, when a section ends. The section repeats unless `callback` plays another.
  void setCallback(const EndCallback& callback) { callback_ = callback; }
  void resetCallback() { callback_ = nullptr; }

  void setClipped(bool clipped) { clipped_ = clipped; }  // hides what lies outside the animation's box
  bool containsTouch(Touch* touch);                      // whether the touch hits a visible pixel
  void visit(Renderer& renderer, const Transform& parent) override;

 protected:
  void onSectionEnd() override;

 private:
  EndCallback callback_;
  bool loop_ = false;
  bool clipped_ = false;
};
