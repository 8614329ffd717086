// Returns the installed splash pictures in turn.
#pragma once

#include <string>
#include <vector>

class SplashImageManager {
 public:
  static SplashImageManager& Instance();

  void refreshImageData();
  // A returned name is valid until the next call. `visit`: for a buddy's restaurant.
  const std::string& getFilePath(bool visit);
  const std::string& getFilePathWithNext(bool visit);  // then goes to the next name

 private:
  struct Pictures {
    std::vector<std::string> names;
    size_t position = 0;
  };
  const std::string& current(const Pictures& pictures, size_t position) const;
  Pictures normal_, visit_;
  bool started_ = false;
};
