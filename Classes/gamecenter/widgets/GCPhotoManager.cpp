#include "gamecenter/widgets/GCPhotoManager.h"

#include <algorithm>

#include "data/Photo.h"
#include "engine/base/Log.h"
#include "engine/graphics/Texture.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/widgets/GCPhoto.h"
#include "platform/SocialService.h"

namespace {
constexpr size_t kAtOnce = 10;
}

GCPhotoManager& GCPhotoManager::Instance() {
  static GCPhotoManager manager;
  return manager;
}

Texture* GCPhotoManager::GetTexture(const std::string& url) const {
  return fetched_.contains(url) ? TextureCache::instance().get(url) : nullptr;
}

void GCPhotoManager::LoadTexture(const std::string& url, GCPhoto* photo) {
  if (!isWebAddress(url)) return;
  if (Texture* known = GetTexture(url)) return photo->LoadPhoto(known);
  waiting_[url].push_back(photo);
  request(url);
}

void GCPhotoManager::LoadTexture(const std::string& userId, const std::string& url, GCPhoto* photo) {
  Texture* known =
      userId == SocialService::Instance().GameID() ? nullptr : TextureCache::instance().get(userId);
  if (!known || url.empty()) return LoadTexture(url, photo);
  photo->LoadPhoto(known);
}

void GCPhotoManager::request(const std::string& url) {
  const auto isCancelled = [](const auto& download) { return download.second.expired(); };
  std::erase_if(running_, isCancelled);
  if (running_.contains(url)) return;
  if (running_.size() >= kAtOnce) {
    if (std::find(queue_.begin(), queue_.end(), url) == queue_.end()) queue_.push_back(url);
    return;
  }
  const auto download = std::make_shared<std::string>(url);
  running_[url] = download;
  HttpClientHelper::GetPlayersPhoto(
      url, {this, [this, download](const HttpResponse& response) { receive(*download, response); }});
}

void GCPhotoManager::requestNext() {
  while (!queue_.empty() && running_.size() < kAtOnce) {
    const std::string url = queue_.front();
    queue_.pop_front();
    if (waiting_.contains(url)) request(url);
  }
}

void GCPhotoManager::receive(const std::string& url, const HttpResponse& response) {
  logLine("GCPhotoManager::OnReceive");
  running_.erase(url);
  std::string bytes;
  HttpClientHelper::ParsePhoto(response, bytes);
  const Image* image = bytes.empty() ? nullptr : Image::create(bytes, kLongestShrunkSide);
  Texture* texture = image ? TextureCache::instance().add(url, *image) : nullptr;
  if (texture) fetched_.insert(url);
  serve(url, texture);
  requestNext();
}

void GCPhotoManager::serve(const std::string& url, Texture* texture) {
  const auto waiting = waiting_.extract(url);
  if (!texture || waiting.empty()) return;
  for (const auto& photo : waiting.mapped()) {
    if (photo) photo->LoadPhoto(texture);
  }
}

void GCPhotoManager::Remove(const std::string& url, GCPhoto* photo) {
  const auto waiting = waiting_.find(url);
  if (waiting == waiting_.end()) return;
  std::erase_if(waiting->second, [&](const auto& other) { return !other || other.get() == photo; });
  if (waiting->second.empty()) waiting_.erase(waiting);
}

void GCPhotoManager::RemovePhoto(const std::string& url) {
  if (fetched_.erase(url)) TextureCache::instance().remove(url);
}

void GCPhotoManager::Clear() {
  for (const std::string& url : fetched_) TextureCache::instance().remove(url);
  fetched_.clear();
  waiting_.clear();
  queue_.clear();
}
