// Returns the installed splash pictures in turn.
#pragma once

#include <string>
#include <vector>

class SplashImageManager {
 public:
  static SplashImageManager& Instance();

  void refreshImageData();
  // The returned name of a content file is valid until the next call. `visit`: for a buddy's restaurant.
  // The first call of getFilePathWithNext, and all calls before it, return the title picture.
  const std::string& getFilePath(bool visit);
  const std::string& getFilePathWithNext(bool visit);

 private:
  struct Pictures {
    std::vector<std::string> names;
    size_t position = 0;
  };
  const std::string& current(const Pictures& pictures, size_t position) const;
  Pictures normal_, visit_;
  bool started_ = false;
};
