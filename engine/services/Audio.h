// Plays one piece of music, and many effects at the same time. A missing file is only logged.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>

struct Mix_Chunk;

class Audio {
 public:
  static Audio& instance();

  void preloadMusic(const std::string& path);
  void playMusic(const std::string& path, bool loop);
  void stopMusic();
  void pauseMusic();
  void resumeMusic();
  bool isMusicPlaying() const;

  // `pan`: -1 left, 1 right.
  void playEffect(const std::string& path, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
  int getEffectCount() const { return effectCount_; }  // how often `playEffect` was called
  void stopEffects();
  void setEffectsVolume(float volume);

  void end();  // closes the sound device until the next sound

  // For tests and scripts. While silent, isMusicPlaying answers as if the music were heard.
  void setSilent(bool silent);

 private:
  struct FreeMusic {
    void operator()(void* music) const;
  };
  struct FreeChunk {
    void operator()(Mix_Chunk* chunk) const;
  };
  Audio() = default;
  bool isHeard();
  std::string find(const std::string& path);
  void complain(const std::string& path, const char* reason);
  struct Effect {
    std::unique_ptr<Mix_Chunk, FreeChunk> samples;
    double started = -1;  // when the effect last started, in Clock::seconds; -1: never
  };
  Effect* loadEffect(const std::string& path, const std::string& file, float pitch);

  std::string music_, loaded_;
  std::unique_ptr<void, FreeMusic> data_;
  std::map<std::pair<std::string, float>, Effect> effects_;
  std::set<std::string> complained_;
  bool silent_ = false, open_ = false, loop_ = false;
  float effectsVolume_ = 1;
  int effectCount_ = 0;
  // Seconds. Without a sound device, isMusicPlaying works out from them whether the music would have ended.
  double started_ = 0, length_ = 0, paused_ = -1;
};
