// The photo of a player, or a stand-in picture until it has loaded. A tap opens the player's mini profile.
#pragma once

#include <string>

#include "engine/graphics/Sprite.h"
#include "engine/ui/Menu.h"

class GCPhoto : public Node {
 public:
  // `urlOnly`: does not reuse a photo that was loaded for `userId`.
  static GCPhoto* Photo(const std::string& userId, const std::string& url, const std::string& standIn,
                        float inset, bool urlOnly);
  static GCPhoto* Photo(const std::string& userId, const std::string& url, float size, float inset,
                        bool withStandIn, bool urlOnly);
  bool Init(const std::string& userId, const std::string& url, const std::string& standIn, float inset,
            bool urlOnly);
  bool Init(const std::string& userId, const std::string& url, float size, float inset, bool withStandIn,
            bool urlOnly);

  void Click(Node* sender);
  void Enable() { tapMenu_->setEnabled(true); }
  void Disable() { tapMenu_->setEnabled(false); }
  void LoadPhoto(Texture* texture);
  void ReLoadPhoto();
  Texture* GetPhotoTexture() const { return texture_; }  // null while no photo shows
  void onExit() override;

 private:
  bool build(const std::string& userId, const std::string& url, float size, float photoSize, bool urlOnly);
  std::string userId_, photoUrl_;
  Ptr<Menu> tapMenu_;
  Ptr<Sprite> standIn_, photo_, frame_;
  Ptr<Texture> texture_;
  float photoSize_ = 0;
  bool urlOnly_ = false;
};
