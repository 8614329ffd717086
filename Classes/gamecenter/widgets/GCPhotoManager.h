// Fetches players' photos, each once, at most ten at a time, and hands them to the photos on the screen that
// wait for them.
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
  // A photo that the game has of another player is taken first.
  void LoadTexture(const std::string& userId, const std::string& url, GCPhoto* photo);
  Texture* GetTexture(const std::string& url) const;    // null when it is not there
  void Remove(const std::string& url, GCPhoto* photo);  // waits no longer
  void RemovePhoto(const std::string& url);             // it may have changed: fetched anew the next time
  void Clear();

 private:
  GCPhotoManager() = default;
  void request(const std::string& url);
  void requestNext();
  void receive(const std::string& url, const HttpResponse& response);
  void serve(const std::string& url, Texture* texture);

  std::map<std::string, std::vector<WeakPtr<GCPhoto>>> waiting_;  // by address
  std::set<std::string> fetched_;
  std::map<std::string, std::weak_ptr<std::string>> running_;  // expired: dropped with its HTTP client
  std::deque<std::string> queue_;
};
