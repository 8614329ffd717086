// Finds content files: the downloaded copy of a file, or else the one that came with the application.
#pragma once

#include <string>

class DownFileUtils {
 public:
  static DownFileUtils& Instance();

  const std::string& getWritablePath() const;
  // A returned path is overwritten by the next call.
  const std::string& getFullPath(const std::string& name);
  const std::string& getFixedFullPath(const std::string& name);  // in the folder "fixedImage/"
  const std::string& getFluidFullPath(const std::string& name);  // in the folder "fluidImage/"

 private:
  const std::string& find(const char* tree, const std::string& name);
  std::string path_;
};
