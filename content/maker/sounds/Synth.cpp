#include "Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <sstream>

#include "TextFile.h"

namespace {

constexpr double kStep = 1.0 / kSampleRate;
constexpr int kBlock = 32;  // samples that are computed together, with one pitch
constexpr float kPeak = 0.89f;
constexpr double kSilence = 0.0004;

float sine(double turns) {
  constexpr int kSize = 4096;
  static const std::array<float, kSize + 1> table = [] {
    std::array<float, kSize + 1> values;
    for (int i = 0; i <= kSize; ++i) values[i] = static_cast<float>(std::sin(2 * M_PI * i / kSize));
    return values;
  }();
  double at = (turns - std::floor(turns)) * kSize;
  int index = static_cast<int>(at);
  return table[index] + (table[index + 1] - table[index]) * static_cast<float>(at - index);
}

class Noise {
 public:
  explicit Noise(uint32_t seed) : state_(seed * 2654435761u + 12345) {}
  float next() {
    state_ = state_ * 1664525u + 1013904223u;
    return static_cast<float>(static_cast<int32_t>(state_)) / 2147483648.f;
  }

 private:
  uint32_t state_;
};

double frequencyOf(double pitch) { return 440 * std::exp2((pitch - 69) / 12); }

double heldLevel(const Instrument& i, double time) {
  if (time < i.attack) return time / i.attack;
  if (i.decay <= 0) return 1;
  return i.sustain + (1 - i.sustain) * std::exp(-3 * (time - i.attack) / i.decay);
}

double levelAt(const Instrument& i, const Note& note, double time) {
  if (time <= note.length) return heldLevel(i, time);
  return heldLevel(i, note.length) * std::exp(-4 * (time - note.length) / std::max(i.release, 0.002));
}

// Returns by how many half tones a note is off its written pitch, `time` seconds after its start.
double driftAt(const Instrument& i, const Note& note, double time) {
  double drift = i.bend * std::exp(-3 * time / std::max(i.bendTime, 0.001));
  drift += i.slide * std::min(time / std::max(note.length, 0.001), 1.0);
  if (i.vibrato > 0) drift += i.vibrato * std::min(time / 0.3, 1.0) * sine(time * i.vibratoRate);
  return drift;
}

class Voice {
 public:
  Voice(const Instrument& instrument, double pitch, uint32_t seed)
      : in_(instrument), noise_(seed), phases_(instrument.partials.size(), 0), pitch_(pitch) {
    if (in_.string > 0) tuneString();
  }

  void next(double time, double drift, std::array<float, kBlock>& out) {
    out.fill(0);
    double frequency = frequencyOf(pitch_ + drift);
    for (size_t p = 0; p < phases_.size(); ++p) addPartial(in_.partials[p], frequency, time, phases_[p], out);
    if (in_.string > 0) addString(out);
    if (in_.noise > 0) addNoise(in_.colour > 0 ? in_.colour * std::exp2(drift / 12) : frequency, out);
  }

 private:
  void addPartial(const Partial& partial, double frequency, double time, double& phase,
                  std::array<float, kBlock>& out) {
    double turn = frequency * partial.ratio * kStep;
    double level = partial.level * std::exp(-partial.decay * time);
    if (turn > 0.42 || level < kSilence) return;
    for (float& sample : out) {
      sample += sine(phase) * static_cast<float>(level);
      phase += turn;
    }
    phase -= std::floor(phase);
  }

  // A plucked string is a short noise that `addString` repeats more and more softly.
  void tuneString() {
    double length = kSampleRate / frequencyOf(pitch_) - 0.5;
    loop_.resize(static_cast<size_t>(std::max(length, 2.0)));
    fraction_ = static_cast<float>(length - std::floor(length));
    float soft = 0;
    for (int round = 0; round < 2; ++round) {
      for (float& sample : loop_) {
        soft += (noise_.next() - soft) * static_cast<float>(0.08 + 0.9 * in_.brightness);
        sample = soft;
      }
    }
    float loudest = 0.01f;
    for (float sample : loop_) loudest = std::max(loudest, std::abs(sample));
    for (float& sample : loop_) sample /= loudest;
  }

  void addString(std::array<float, kBlock>& out) {
    for (float& sample : out) {
      float now = loop_[at_];
      float delayed = now + (last_ - now) * fraction_;
      loop_[at_] = 0.4985f * (delayed + before_);
      before_ = delayed;
      last_ = now;
      at_ = at_ + 1 < loop_.size() ? at_ + 1 : 0;
      sample += delayed * static_cast<float>(in_.string);
    }
  }

  // Filters in two small steps for each sample. One large step would be too coarse for high noise.
  void addNoise(double frequency, std::array<float, kBlock>& out) {
    auto turn = static_cast<float>(2 * std::sin(M_PI * std::min(frequency * kStep / 2, 0.16)));
    auto damp = static_cast<float>(std::clamp(in_.width, 0.02, 1.4));
    float gain = 3 * static_cast<float>(in_.noise) * std::sqrt(damp);
    for (float& sample : out) {
      const float noise = noise_.next();
      for (int step = 0; step < 2; ++step) {
        low_ += turn * band_;
        band_ += turn * (noise - low_ - damp * band_);
      }
      sample += band_ * gain;
    }
  }

  const Instrument& in_;
  Noise noise_;
  std::vector<double> phases_;
  double pitch_;
  std::vector<float> loop_;
  size_t at_ = 0;
  float fraction_ = 0, last_ = 0, before_ = 0;
  float low_ = 0, band_ = 0;
};

void playVoice(const Instrument& in, const Note& note, double detune, double pan, Mix& mix) {
  Voice voice(in, note.pitch + detune,
              static_cast<uint32_t>(note.start * 1000 + note.pitch * 7 + detune * 99));
  double angle = (std::clamp(pan, -1.0, 1.0) + 1) * M_PI / 4;
  double left = std::cos(angle), right = std::sin(angle), loudness = in.level * note.level;
  std::array<float, kBlock> block;
  auto at = static_cast<size_t>(std::max(note.start, 0.0) * kSampleRate);
  double level = 0;
  for (double time = 0; at + kBlock <= mix.dry.size(); at += kBlock, time += kBlock * kStep) {
    double target = levelAt(in, note, time + kBlock * kStep) * loudness;
    if (time > in.attack && target < kSilence * loudness) break;
    voice.next(time, driftAt(in, note, time), block);
    double rise = (target - level) / kBlock;
    for (int i = 0; i < kBlock; ++i, level += rise) {
      auto sample = static_cast<float>(block[i] * level);
      mix.dry.left[at + i] += sample * static_cast<float>(left);
      mix.dry.right[at + i] += sample * static_cast<float>(right);
      mix.room.left[at + i] += sample * static_cast<float>(left * in.room);
      mix.room.right[at + i] += sample * static_cast<float>(right * in.room);
    }
  }
}

void reverberate(std::vector<float>& track, int spread) {
  struct Echo {
    std::vector<float> line;
    size_t at = 0;
    float soft = 0;
  };
  std::vector<Echo> echoes, blurs;
  for (int length : {1116, 1277, 1422, 1557, 1188, 1356})
    echoes.push_back({std::vector<float>(length + spread)});
  for (int length : {556, 341}) blurs.push_back({std::vector<float>(length + spread)});
  for (float& sample : track) {
    float sum = 0;
    for (Echo& echo : echoes) {
      float& cell = echo.line[echo.at];
      sum += cell;
      echo.soft = cell * 0.7f + echo.soft * 0.3f;
      cell = sample + echo.soft * 0.8f;
      echo.at = echo.at + 1 < echo.line.size() ? echo.at + 1 : 0;
    }
    for (Echo& blur : blurs) {
      float& cell = blur.line[blur.at];
      float delayed = cell;
      cell = sum + delayed * 0.5f;
      sum = delayed - sum * 0.5f;
      blur.at = blur.at + 1 < blur.line.size() ? blur.at + 1 : 0;
    }
    sample = sum * 0.25f;
  }
}

// Weights a sound as the ear does: low tones count less, high ones more.
Track asHeard(Track track) {
  struct Filter {
    double b0, b1, b2, a1, a2;
  };
  // These numbers are right for 44100 samples a second.
  constexpr Filter kEar[] = {{1.53084, -2.65098, 1.16908, -1.663655, 0.712595},
                             {1, -2, 1, -1.98917, 0.989199}};
  for (auto* side : {&track.left, &track.right}) {
    for (const Filter& f : kEar) {
      double first = 0, second = 0;
      for (float& sample : *side) {
        const double in = sample, out = f.b0 * in + first;
        first = f.b1 * in - f.a1 * out + second;
        second = f.b2 * in - f.a2 * out;
        sample = static_cast<float>(out);
      }
    }
  }
  return track;
}

// Returns the loudness of the whole track, or only of its loudest 0.4 s, in LUFS.
double loudnessOf(const Track& track, bool wholePiece) {
  const Track heard = asHeard(track);
  const size_t window = wholePiece ? track.size() : kSampleRate * 2 / 5;
  double sum = 0, loudest = 0;
  for (size_t i = 0; i < heard.size(); ++i) {
    const auto energy = [&](size_t at) {
      return heard.left[at] * heard.left[at] + heard.right[at] * heard.right[at];
    };
    sum += energy(i);
    if (i >= window) sum -= energy(i - window);
    loudest = std::max(loudest, sum);
  }
  return 10 * std::log10(std::max(loudest / static_cast<double>(window), 1e-12)) - 0.691;
}

float limit(float sample) {
  constexpr float kKnee = 0.6f;
  float size = std::abs(sample);
  if (size <= kKnee) return sample;
  float room = kPeak - kKnee;
  return std::copysign(kKnee + room * std::tanh((size - kKnee) / room), sample);
}

void wrapAround(Track& track, size_t length) {
  length = std::min(length, track.size());
  for (size_t i = length; i < std::min(track.size(), length * 2); ++i) {
    track.left[i - length] += track.left[i];
    track.right[i - length] += track.right[i];
  }
  track.left.resize(length);
  track.right.resize(length);
}

void trimEnd(Track& track) {
  size_t length = track.size();
  while (length > 1 && std::abs(track.left[length - 1]) + std::abs(track.right[length - 1]) < 0.002f)
    --length;
  track.left.resize(length);
  track.right.resize(length);
  size_t fade = std::min<size_t>(length, kSampleRate / 50);
  for (size_t i = 0; i < fade; ++i) {
    float share = static_cast<float>(i) / static_cast<float>(fade);
    track.left[length - 1 - i] *= share;
    track.right[length - 1 - i] *= share;
  }
}

bool readPartials(const std::string& text, std::vector<Partial>& partials) {
  partials.clear();
  std::istringstream list(text);
  for (std::string item; std::getline(list, item, ',');) {
    Partial partial;
    if (std::sscanf(item.c_str(), "%lf:%lf:%lf", &partial.ratio, &partial.level, &partial.decay) < 2)
      return false;
    partials.push_back(partial);
  }
  return true;
}

}  // namespace

Mix::Mix(double seconds)
    : dry(static_cast<size_t>(seconds * kSampleRate)), room(static_cast<size_t>(seconds * kSampleRate)) {}

bool setInstrumentValue(Instrument& instrument, const std::string& name, const std::string& text) {
  if (name == "partials") return readPartials(text, instrument.partials);
  static const std::pair<const char*, double Instrument::*> kValues[] = {
      {"string", &Instrument::string},     {"brightness", &Instrument::brightness},
      {"noise", &Instrument::noise},       {"colour", &Instrument::colour},
      {"width", &Instrument::width},       {"attack", &Instrument::attack},
      {"decay", &Instrument::decay},       {"sustain", &Instrument::sustain},
      {"release", &Instrument::release},   {"vibrato", &Instrument::vibrato},
      {"rate", &Instrument::vibratoRate},  {"bend", &Instrument::bend},
      {"bendtime", &Instrument::bendTime}, {"slide", &Instrument::slide},
      {"chorus", &Instrument::chorus},     {"pan", &Instrument::pan},
      {"room", &Instrument::room},         {"level", &Instrument::level},
      {"pitch", &Instrument::pitch},
  };
  double value = 0;
  if (!readNumber(text, value)) return false;
  for (const auto& [known, member] : kValues) {
    if (name != known) continue;
    instrument.*member = value;
    return true;
  }
  return false;
}

void playNote(const Instrument& instrument, const Note& note, Mix& mix) {
  if (instrument.chorus <= 0) return playVoice(instrument, note, 0, instrument.pan, mix);
  Note half = note;
  half.level *= 0.7;
  playVoice(instrument, half, instrument.chorus / 2, instrument.pan - 0.5, mix);
  playVoice(instrument, half, -instrument.chorus / 2, instrument.pan + 0.5, mix);
}

Track finishMix(Mix& mix, const Finish& finish) {
  reverberate(mix.room.left, 0);
  reverberate(mix.room.right, 23);
  Track& all = mix.dry;
  for (size_t i = 0; i < all.size(); ++i) {
    all.left[i] += mix.room.left[i];
    all.right[i] += mix.room.right[i];
  }
  if (finish.loop) wrapAround(all, static_cast<size_t>(finish.length * kSampleRate));
  auto gain = static_cast<float>(std::pow(10, (finish.loudness - loudnessOf(all, finish.wholePiece)) / 20));
  for (auto* side : {&all.left, &all.right}) {
    for (float& sample : *side) sample = limit(sample * gain);
  }
  if (!finish.loop) trimEnd(all);
  return std::move(all);
}
