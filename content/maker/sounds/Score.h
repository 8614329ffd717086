// Computes the sounds that are written as notes in content/sounds (README.md there tells how to write them).
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "Synth.h"

struct ScoreLine {
  std::string where;  // file and line, for messages
  Instrument instrument;
  std::string notes;
  double step = 0;  // the length of a note in beats; 0: the step of the whole score
  double at = 0;    // the start, in beats after the part's beginning
  double level = 1;
  double shift = 0;  // by how many half tones the notes are raised
  double low = 48;   // the lowest pitch for notes of chords; 48 is C3
};

struct ScorePart {
  std::vector<std::vector<std::string>> bars;  // the chords of each bar
  std::vector<ScoreLine> lines;
};

struct Score {
  std::string path;  // the sound file, such as "fluid/sounds/ui_btn.ogg"
  std::string where;
  bool music = false;
  bool loop = false;
  double tempo = 60;  // beats a minute
  double beats = 4;   // beats in a bar
  double step = 0.1;
  double shift = 0;
  double loudness = -19;  // LUFS
  double swing = 0;       // how late notes on every second step start, as a share of a step
  std::map<std::string, ScorePart> parts;
  std::vector<std::string> order;
};

// Returns false, with a message on stderr, when a line is not understood.
bool readScores(const std::filesystem::path& folder, std::vector<Score>& scores);
// `problem` receives what is wrong with the score, and stays empty when nothing is.
Track playScore(const Score& score, std::string& problem);
