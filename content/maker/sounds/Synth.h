// Instruments made of sines, strings and noise, and the mix they play into.
#pragma once

#include <string>
#include <vector>

constexpr int kSampleRate = 44100;

struct Partial {
  double ratio = 1;  // the frequency, as a multiple of the note's
  double level = 1;
  double decay = 0;  // each second the level falls by the factor exp(decay)
};

// All times in seconds, all pitches in half tones.
struct Instrument {
  std::vector<Partial> partials;
  double string = 0;        // level of a plucked string
  double brightness = 0.5;  // brightness of the plucked string, 0 to 1
  double noise = 0;         // level of filtered noise
  double colour = 0;        // middle frequency of the noise in Hz; 0: the note's frequency
  double width = 1;         // width of the noise band; small values whistle
  double attack = 0.004;
  double decay = 0;  // time to fall to the sustain level; 0: the level stays
  double sustain = 0;
  double release = 0.08;
  double vibrato = 0, vibratoRate = 5.5;
  double bend = 0, bendTime = 0.05;  // how far off its pitch a note starts, and for how long
  double slide = 0;                  // how far off its pitch a note ends
  double chorus = 0;                 // pitch difference between a left and a right voice; 0: one voice
  double pan = 0;                    // -1 left to 1 right
  double room = 0.2;                 // share of the sound that goes into the reverberation
  double level = 1;
  double pitch = 0;  // the only pitch of a drum; 0: the instrument is no drum
};

// Returns false for an unknown name or a text that is not understood.
bool setInstrumentValue(Instrument& instrument, const std::string& name, const std::string& text);

struct Note {
  double start = 0, length = 0;  // seconds
  double pitch = 60;             // in half tones; 60 is the middle C
  double level = 1;
};

struct Track {
  std::vector<float> left, right;
  explicit Track(size_t length) : left(length), right(length) {}
  size_t size() const { return left.size(); }
};

struct Mix {
  Track dry, room;
  explicit Mix(double seconds);
};

void playNote(const Instrument& instrument, const Note& note, Mix& mix);

struct Finish {
  bool loop = false;        // for music that is repeated
  double length = 0;        // a loop's length in seconds
  double loudness = -19;    // LUFS
  bool wholePiece = false;  // false: `loudness` is for the loudest 0.4 s
};
// Adds the reverberation and sets the loudness.
Track finishMix(Mix& mix, const Finish& finish);
