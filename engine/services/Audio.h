// Plays one piece of music and up to 24 effects at the same time. A missing file or sound device is logged
// once, and nothing is heard.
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
  void stopMusic();  // the piece stays loaded
  void pauseMusic();
  void resumeMusic();
  bool isMusicPlaying() const;  // false once a piece without loop has ended

  // An effect without `loop` is not played again within 0.07 seconds. `pan`: -1 left, 1 right.
  void playEffect(const std::string& path, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
  void stopEffects();
  void setEffectsVolume(float volume);

  void end();  // closes the sound device; the next sound opens it again

  // For tests and scripts: while silent, no sound device is used, but isMusicPlaying answers as if the music
  // were heard.
  void setSilent(bool silent);

 private:
  struct FreeMusic {
    void operator()(void* music) const;  // the type's name depends on the version of SDL_mixer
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
    double started = -1;  // Clock::seconds at the last play; -1: never
  };
  Effect* loadEffect(const std::string& path, const std::string& file, float pitch);

  std::string music_, loaded_;
  std::unique_ptr<void, FreeMusic> data_;
  std::map<std::pair<std::string, float>, Effect> effects_;
  std::set<std::string> complained_;
  bool silent_ = false, open_ = false, loop_ = false;
  float effectsVolume_ = 1;
  double started_ = 0, length_ = 0, paused_ = -1;  // seconds; used without a sound device
};
