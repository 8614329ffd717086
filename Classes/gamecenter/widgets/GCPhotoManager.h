// Downloads players' photos and gives them to the GCPhotos that wait for them.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/services/Http.h"

class GCPhoto;
class Texture;

class GCPhotoManager : public Ref {
 public:
  static GCPhotoManager& Instance();
  void LoadTexture(const std::string& url, GCPhoto* photo);
  // May reuse a photo that was loaded for `userId`.
  void LoadTexture(const std::string& userId, const std::string& url, GCPhoto* photo);
  Texture* GetTexture(const std::string& url) const;    // null if not loaded
  void Remove(const std::string& url, GCPhoto* photo);  // `photo` stops waiting for `url`
  void RemovePhoto(const std::string& url);             // forgets the loaded photo
  void Clear();

 private:
  GCPhotoManager() = default;
  void request(const std::string& url);
  void requestNext();
  void receive(const std::string& url, const HttpResponse& response);
  void serve(const std::string& url, Texture* texture);

  std::map<std::string, std::vector<WeakPtr<GCPhoto>>> waiting_;
  std::set<std::string> fetched_;
  std::map<std::string, std::weak_ptr<std::string>> running_;  // downloads by URL
  std::deque<std::string> queue_;
};
