// Chooses the picture that fills the screen while a restaurant loads. The installed pictures take turns.
#pragma once

#include <string>
#include <vector>

class SplashImageManager {
 public:
  static SplashImageManager& Instance();

  void refreshImageData();
  // `visit` asks for a picture for a buddy's restaurant. A returned name is valid until the next call.
  const std::string& getFilePath(bool visit);
  const std::string& getFilePathWithNext(bool visit);  // afterwards it is the next picture's turn

 private:
  struct Pictures {
    std::vector<std::string> names;
    size_t position = 0;
  };
  const std::string& current(const Pictures& pictures, size_t position) const;
  Pictures normal_, visit_;
  bool started_ = false;
};
