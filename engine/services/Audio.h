// One music channel and any number of effects. Missing files and a missing sound device play nothing and say
// so once.
#pragma once

#include <string>

class Audio {
 public:
  static Audio& instance();

  void preloadMusic(const std::string& path);
  void playMusic(const std::string& path, bool loop);
  void stopMusic();  // its data stays loaded
  void pauseMusic();
  void resumeMusic();
  bool isMusicPlaying() const;  // false once a piece without loop has ended

  void playEffect(const std::string& path, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
  void stopEffects();
  void setEffectsVolume(float volume);

  void end();  // closes the device; the next play opens it again

  // Off: nothing is opened or heard, but pieces still last as long as they are (tests, off-screen runs).
  void setSilent(bool silent);
  // What was played, for tests and the driver.
  const std::string& getLastEffect() const { return lastEffect_; }
  const std::string& getMusic() const { return music_; }

 private:
  Audio() = default;
  std::string lastEffect_, music_;
};
