// The splash pictures that the installed content offers, handed out in turn.
#pragma once

#include <string>
#include <vector>

class SplashImageManager {
 public:
  static SplashImageManager& Instance();

  void refreshImageData();
  // Content names, valid until the next call. `visit`: the pictures for a buddy's restaurant. Until the
  // second call of getFilePathWithNext it is always the title picture.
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
