// Plays music and effects, if the player has not switched them off.
#pragma once

#include <string>

// The number of a sound: its place in the three lists of SoundManager.cpp, read as one list, from 0.
using SoundIndex = int;

class SoundManager {
 public:
  enum : SoundIndex {
    kIntroMusic,
    kGameMusic,
    kOtherGameMusic,
    kBingoMusic,
    kEggMusic,
    kTreasureMusic,
    kAchieve,
    kWarning,
    kButton,
    kBuildComplete,
    kDropHarvest,
    kFarm,
    kFoodHarvest,
    kLevelUp,
    kMaterialHarvest,
    kMenuClose,
    kMenuOpen,
    kMissionComplete,
    kMissionCreate,
    kPopupOpen,
    kStore,
    kFishDrop,
    kFishCatch,
    kOneEgg,
    kTenEggs,
    kEventMissionComplete,
    kFirstObjectSound,
  };

  static SoundManager& Instance();

  void preloadMusic(SoundIndex index);
  void playMusic(const std::string& path, bool loop);
  void playMusic(SoundIndex index, bool loop);
  void playMusicGame();  // plays the game's music once
  void stopMusic();
  bool isMusicPlaying() const;

  void playSound(const std::string& path, bool loop);
  void playSound(SoundIndex index, bool loop);
  void stopSound();

  static std::string getPath(SoundIndex index);  // empty for an unknown number

 private:
  SoundManager();
  SoundIndex gameMusic_;
};
