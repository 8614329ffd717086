// Asks the platform for a photo. The answer goes to whoever asked last, if it still lives.
#pragma once

#include <string>

#include "engine/base/Callback.h"

class ImagePicker {
 public:
  using Picked = Callback<void(const std::string&)>;  // the encoded picture; empty: nothing usable
  static ImagePicker& Instance();
  void PickFromAlbum(const Picked& picked, const Callback<void()>& failed);
  void PickFromCamera(const Picked& picked, const Callback<void()>& failed);
  void OnComplete(const std::string& image);
  void OnFail();

 private:
  void wait(const Picked& picked, const Callback<void()>& failed);
  Picked picked_;
  Callback<void()> failed_;
};
