#include "core/SoundManager.h"

#include <iterator>

#include "core/ConfigManager.h"
#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "engine/base/Value.h"
#include "engine/services/Audio.h"

namespace {

constexpr const char* kMusic[] = {"intro", "game_00", "game_01", "fishking", "goldegg", "TreasureIsland"};

constexpr const char* kInterface[] = {"achieve",         "warning",     "btn",         "build_complete",
                                      "dropharvest",     "farm",        "foodharvest", "levelup",
                                      "materialharvest", "menuclose",   "menuopen",    "mission_complete",
                                      "mission_create",  "popupopen",   "store",       "fishking_drop",
                                      "fishking_catch",  "goldegg_one", "goldegg_ten", "mission_complete"};

constexpr const char* kObjects[] = {"cooktable_chicken",
                                    "cooktable_fruit",
                                    "cooktable_marine",
                                    "cooktable_vegetable",
                                    "farmpen",
                                    "farmseed",
                                    "fishingport",
                                    "fruittree",
                                    "harvestbuilding",
                                    "keeptable",
                                    "selltable",
                                    "storagebuilding",
                                    "park",
                                    "researchcenter",
                                    "fountain",
                                    "pond",
                                    "scarecrow",
                                    "clocktower",
                                    "bicycle",
                                    "scooter",
                                    "truck",
                                    "car",
                                    "table",
                                    "babyangelstatue",
                                    "speaker",
                                    "synthesizer",
                                    "electricguitar",
                                    "baseguitar",
                                    "jukebox",
                                    "aquarium",
                                    "wallclock",
                                    "cuckooclock",
                                    "dart",
                                    "golfcart",
                                    "wallmounttv",
                                    "minigolf",
                                    "pool",
                                    "huthouse",
                                    "aerogenerator",
                                    "doghouse",
                                    "wondumak",
                                    "lighthouse",
                                    "chickenstatue",
                                    "fireplace",
                                    "pinball",
                                    "piano",
                                    "grandpiano",
                                    "whitegrandpiano",
                                    "gameconsole",
                                    "anemoscope",
                                    "barn_house",
                                    "bomb",
                                    "oldtree",
                                    "picnic",
                                    "swing",
                                    "wallbomb",
                                    "well"};

struct Group {
  const char* const* names;
  int count;
  const char* prefix;
};

constexpr Group kGroups[] = {
    {kMusic, std::size(kMusic), "client_sounds/bgm_"},
    {kInterface, std::size(kInterface), "fluidImage/sounds/ui_"},
    {kObjects, std::size(kObjects), "fluidImage/sounds/object_"},
};
static_assert(std::size(kMusic) + std::size(kInterface) + std::size(kObjects) == 83);

}  // namespace

std::string SoundManager::getPath(SoundIndex index) {
  for (const Group& group : kGroups) {
    if (index < 0) break;
    if (index < group.count) return std::string(group.prefix) + group.names[index] + ".ogg";
    index -= group.count;
  }
  return {};
}

SoundManager& SoundManager::Instance() {
  static SoundManager manager;
  return manager;
}

SoundManager::SoundManager() {
  Audio::instance().setEffectsVolume(1);
  Json::Value define = Value::plist(DownFileUtils::Instance().getFluidFullPath("define/define.plist"));
  gameMusic_ = Value::integer(define, "bgm_type") == 2 ? 2 : 1;
  preloadMusic(gameMusic_);
}

void SoundManager::preloadMusic(SoundIndex index) { Audio::instance().preloadMusic(getPath(index)); }

void SoundManager::playMusic(const std::string& path, bool loop) {
  if (ConfigManager::Instance().isBGM()) Audio::instance().playMusic(path, loop);
}

void SoundManager::playMusic(SoundIndex index, bool loop) { playMusic(getPath(index), loop); }

void SoundManager::playMusicGame() { playMusic(gameMusic_, false); }
void SoundManager::stopMusic() { Audio::instance().stopMusic(); }
bool SoundManager::isMusicPlaying() const { return Audio::instance().isMusicPlaying(); }

void SoundManager::playSound(const std::string& path, bool loop) {
  if (!ConfigManager::Instance().isSound()) return;
  Audio::instance().playEffect(DownFileUtils::Instance().getFullPath(path), loop);
}

void SoundManager::playSound(SoundIndex index, bool loop) { playSound(getPath(index), loop); }
void SoundManager::stopSound() { Audio::instance().stopEffects(); }
