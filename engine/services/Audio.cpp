#include "engine/services/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/services/Files.h"

namespace {

constexpr int kRate = 44100, kChannels = 2, kEffectChannels = 24;

double lengthOf(const std::string& file) {
  OggVorbis_File vorbis;
  if (ov_fopen(file.c_str(), &vorbis) != 0) return 0;
  double seconds = ov_time_total(&vorbis, -1);
  ov_clear(&vorbis);
  return std::max(seconds, 0.0);
}

// Makes the sound higher and shorter (`pitch` above 1) or lower and longer, by assuming a wrong sample rate.
Mix_Chunk* withPitch(const Mix_Chunk& chunk, float pitch) {
  SDL_AudioCVT change;
  int from = static_cast<int>(std::clamp(pitch, 0.25f, 4.0f) * kRate);
  if (SDL_BuildAudioCVT(&change, AUDIO_S16SYS, kChannels, from, AUDIO_S16SYS, kChannels, kRate) < 1) {
    return nullptr;
  }
  change.len = static_cast<int>(chunk.alen);
  auto* samples = static_cast<Uint8*>(SDL_malloc(static_cast<size_t>(change.len) * change.len_mult));
  change.buf = samples;
  std::copy_n(chunk.abuf, chunk.alen, samples);
  SDL_ConvertAudio(&change);
  Mix_Chunk* result = Mix_QuickLoad_RAW(samples, static_cast<Uint32>(change.len_cvt));
  if (result) result->allocated = 1;  // so that Mix_FreeChunk also frees the samples
  return result;
}

}  // namespace

// Takes a void*: Audio.h cannot declare Mix_Music, since SDL_mixer 2.6 and 2.8 give its struct different
// names.
void Audio::FreeMusic::operator()(void* music) const { Mix_FreeMusic(static_cast<Mix_Music*>(music)); }
void Audio::FreeChunk::operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }

Audio& Audio::instance() {
  static auto* audio = new Audio;  // never destroyed; `end` closes the device
  return *audio;
}

// Opens the sound device when it is first needed.
bool Audio::isHeard() {
  if (silent_ || open_) return open_;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
    open_ = Mix_OpenAudio(kRate, AUDIO_S16SYS, kChannels, 1024) == 0;
    if (!open_) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  if (open_) {
    Mix_AllocateChannels(kEffectChannels);
  } else {
    logLine("No sound: %s", SDL_GetError());
    silent_ = true;
  }
  return open_;
}

void Audio::setSilent(bool silent) {
  if (silent) end();
  silent_ = silent;
}

std::string Audio::find(const std::string& path) {
  std::string file = Files::instance().resolve(path);
  if (file.empty()) complain(path, "no such file");
  return file;
}

void Audio::complain(const std::string& path, const char* reason) {
  if (complained_.insert(path).second) logLine("Sound %s: %s", path.c_str(), reason);
}

void Audio::preloadMusic(const std::string& path) {
  if (path == loaded_) return;
  stopMusic();
  data_.reset();
  loaded_.clear();
  length_ = 0;
  std::string file = find(path);
  if (file.empty()) return;
  if (isHeard()) {
    data_.reset(Mix_LoadMUS(file.c_str()));
    if (!data_) return complain(path, Mix_GetError());
  } else {
    length_ = lengthOf(file);
  }
  loaded_ = path;
}

void Audio::playMusic(const std::string& path, bool loop) {
  stopMusic();
  preloadMusic(path);
  if (path != loaded_) return;
  music_ = path;
  loop_ = loop;
  started_ = Clock::seconds();
  paused_ = -1;
  if (data_) Mix_PlayMusic(static_cast<Mix_Music*>(data_.get()), loop ? -1 : 0);
}

void Audio::stopMusic() {
  music_.clear();
  if (data_) Mix_HaltMusic();
}

void Audio::pauseMusic() {
  if (data_) Mix_PauseMusic();
  if (paused_ < 0) paused_ = Clock::seconds();
}

void Audio::resumeMusic() {
  if (data_) Mix_ResumeMusic();
  if (paused_ >= 0) started_ += Clock::seconds() - paused_;
  paused_ = -1;
}

bool Audio::isMusicPlaying() const {
  if (music_.empty()) return false;
  if (data_) return Mix_PlayingMusic() != 0;
  double now = paused_ >= 0 ? paused_ : Clock::seconds();
  return loop_ || now < started_ + length_;
}

void Audio::playEffect(const std::string& path, bool loop, float pitch, float pan, float gain) {
  ++effectCount_;
  std::string file = find(path);
  if (file.empty() || !isHeard()) return;
  Effect* effect = loadEffect(path, file, pitch);
  if (!effect) return;
  constexpr double kSameMoment = 0.07;
  const double now = Clock::seconds();
  if (!loop && effect->started >= 0 && std::abs(now - effect->started) < kSameMoment) return;
  effect->started = now;
  int channel = Mix_PlayChannel(-1, effect->samples.get(), loop ? -1 : 0);
  if (channel < 0) return;
  Mix_Volume(channel, static_cast<int>(std::clamp(gain * effectsVolume_, 0.0f, 1.0f) * MIX_MAX_VOLUME));
  float side = std::clamp(pan, -1.0f, 1.0f);
  Mix_SetPanning(channel, static_cast<Uint8>(255 * std::min(1 - side, 1.0f)),
                 static_cast<Uint8>(255 * std::min(1 + side, 1.0f)));
}

Audio::Effect* Audio::loadEffect(const std::string& path, const std::string& file, float pitch) {
  Effect& effect = effects_[{path, pitch}];
  auto& chunk = effect.samples;
  if (chunk) return &effect;
  chunk.reset(Mix_LoadWAV(file.c_str()));
  if (!chunk) complain(path, Mix_GetError());
  if (chunk && pitch != 1) chunk.reset(withPitch(*chunk, pitch));
  return chunk ? &effect : nullptr;
}

void Audio::stopEffects() {
  if (open_) Mix_HaltChannel(-1);
}

void Audio::setEffectsVolume(float volume) {
  effectsVolume_ = volume;
  if (open_) Mix_Volume(-1, static_cast<int>(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

void Audio::end() {
  stopMusic();
  stopEffects();
  data_.reset();
  loaded_.clear();
  effects_.clear();
  if (!open_) return;
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  open_ = false;
}
