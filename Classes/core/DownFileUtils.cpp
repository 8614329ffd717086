#include "core/DownFileUtils.h"

#include "engine/services/Files.h"

DownFileUtils& DownFileUtils::Instance() {
  static DownFileUtils utils;
  return utils;
}

const std::string& DownFileUtils::getWritablePath() const { return Files::instance().getWritablePath(); }

const std::string& DownFileUtils::getFullPath(const std::string& name) { return find("", name); }
const std::string& DownFileUtils::getFixedFullPath(const std::string& name) {
  return find("fixedImage/", name);
}
const std::string& DownFileUtils::getFluidFullPath(const std::string& name) {
  return find("fluidImage/", name);
}

const std::string& DownFileUtils::find(const char* tree, const std::string& name) {
  std::string inTree = tree + name;  // made before `path_` changes, since `name` may refer to it
  path_ = getWritablePath() + "files/" + inTree;
  // `name` may come from downloaded data. If it contains "..", which could lead to other files, the result is
  // a path that `Files` does not open.
  if (!staysInside(inTree) || !Files::instance().exists(path_)) path_ = "download/files/" + inTree;
  return path_;
}
