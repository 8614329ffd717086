#include "app/SplashImageManager.h"

#include "core/DownFileUtils.h"
#include "engine/services/Files.h"

namespace {

const std::string kTitle = "fixedImage/images/title_bg.png";
const std::string kLoading = "fixedImage/images/loading_bg.png";

std::vector<std::string> list(const char* prefix, const std::string& fallback) {
  std::vector<std::string> names;
  for (int n = 0;; ++n) {
    std::string name = "fixedImage/images/" + std::string(prefix) + std::to_string(n) + ".png";
    if (!Files::instance().exists(DownFileUtils::Instance().getFullPath(name))) break;
    names.push_back(name);
  }
  if (names.empty()) names.push_back(fallback);
  return names;
}

}  // namespace

SplashImageManager& SplashImageManager::Instance() {
  static SplashImageManager manager;
  return manager;
}

void SplashImageManager::refreshImageData() {
  normal_.names = list("splash_", kTitle);
  visit_.names = list("splash_visitbuddy_", kLoading);
}

// `position` may be past the last picture, since it may date from a time when more were installed.
const std::string& SplashImageManager::current(const Pictures& pictures, size_t position) const {
  if (position < pictures.names.size()) return pictures.names[position];
  return &pictures == &visit_ ? kLoading : kTitle;
}

const std::string& SplashImageManager::getFilePath(bool visit) {
  refreshImageData();
  const Pictures& pictures = visit ? visit_ : normal_;
  return started_ ? current(pictures, pictures.position) : kTitle;
}

const std::string& SplashImageManager::getFilePathWithNext(bool visit) {
  refreshImageData();
  if (!started_) {
    started_ = true;
    return kTitle;
  }
  Pictures& pictures = visit ? visit_ : normal_;
  size_t position = pictures.position;
  pictures.position = (position + 1) % pictures.names.size();
  return current(pictures, position);
}
