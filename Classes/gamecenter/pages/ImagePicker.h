// Lets the player choose a photo with the platform's own windows.
#pragma once

#include <string>

#include "engine/base/Callback.h"

class ImagePicker {
 public:
  using Picked = Callback<void(const std::string&)>;  // gets the bytes of the picture file
  static ImagePicker& Instance();
  void PickFromAlbum(const Picked& picked, const Callback<void()>& failed);
  void PickFromCamera(const Picked& picked, const Callback<void()>& failed);
  // Hands the platform layer two texts and a number, for a picture that it knows how to find.
  void SendImg(const std::string& first, const std::string& second, int number, const Picked& picked,
               const Callback<void()>& failed);
  void OnComplete(const std::string& image);
  void OnFail();

 private:
  void wait(const Picked& picked, const Callback<void()>& failed);
  Picked picked_;
  Callback<void()> failed_;
};
