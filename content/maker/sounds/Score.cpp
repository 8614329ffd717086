#include "Score.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "TextFile.h"

namespace fs = std::filesystem;

namespace {

using Words = std::vector<std::string>;

// Reads a note's name ("C", "F#", "Bb") as half tones above C, and moves `at` behind it.
bool readKey(const char*& at, int& key) {
  static const int kKeys[] = {9, 11, 0, 2, 4, 5, 7};  // A to G
  if (*at < 'A' || *at > 'G') return false;
  key = kKeys[*at++ - 'A'];
  for (; *at == '#' || *at == 'b'; ++at) key += *at == '#' ? 1 : -1;
  return true;
}

bool readPitch(const std::string& text, double& pitch) {
  const char* at = text.c_str();
  int key = 0;
  double octave = 0;
  if (!readKey(at, key) || !readNumber(at, octave)) return false;
  pitch = key + 12 * (octave + 1);
  return true;
}

struct Chord {
  int root = 0;
  std::vector<int> tones;  // half tones above the root
};

bool readChord(const std::string& text, Chord& chord) {
  static const std::map<std::string, std::vector<int>> kKinds = {
      {"", {0, 4, 7}},          {"m", {0, 3, 7}},          {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}},  {"6", {0, 4, 7, 9}},       {"m6", {0, 3, 7, 9}},    {"sus4", {0, 5, 7}},
      {"sus2", {0, 2, 7}},      {"dim", {0, 3, 6}},        {"aug", {0, 4, 8}},      {"add9", {0, 4, 7, 14}},
      {"9", {0, 4, 7, 10, 14}}, {"m9", {0, 3, 7, 10, 14}}, {"m7b5", {0, 3, 6, 10}},
  };
  const char* at = text.c_str();
  if (!readKey(at, chord.root)) return false;
  auto kind = kKinds.find(at);
  if (kind == kKinds.end()) return false;
  chord.tones = kind->second;
  return true;
}

double fold(double pitch, double low) { return low + std::fmod(std::fmod(pitch - low, 12) + 12, 12); }

// Returns the pitch for a number in a line of notes. 1, 3, 5 and 7 are the chord's first to fourth tone; in a
// chord of three tones, 7 is the third tone, too. 2 and 6 are a second and a sixth above the root. 8 to 14
// are 1 to 7 an octave higher.
double chordNote(const Chord& chord, int degree, double low) {
  double root = fold(chord.root, low);
  int octave = degree >= 8 ? 12 : 0;
  int step = degree >= 8 ? degree - 7 : degree;
  if (step == 2) return root + octave + 2;
  if (step == 6) return root + octave + 9;
  size_t tone = step == 3 ? 1 : step == 5 ? 2 : step == 7 ? std::min<size_t>(3, chord.tones.size() - 1) : 0;
  return root + octave + chord.tones[tone];
}

class Reader {
 public:
  explicit Reader(std::vector<Score>& scores) : scores_(scores) {}

  bool read(const TextLine& line) {
    where_ = line.where;
    return readLine(line.text) || line.refuse(problem_);
  }

 private:
  bool fail(const std::string& problem) {
    problem_ = problem;
    return false;
  }

  bool readLine(const std::string& line) {
    size_t colon = line.find(" : ");
    Words words = splitWords(line.substr(0, colon));
    std::string rest = colon == std::string::npos ? "" : line.substr(colon + 3);
    std::string kind = words.front();
    if (kind == "instrument") return readInstrument(words);
    if (kind == "sound" || kind == "music") return readHead(words, kind == "music");
    if (scores_.empty()) return fail("nothing to play yet");
    Score& score = scores_.back();
    if (kind == "order") {
      score.order.assign(words.begin() + 1, words.end());
      return true;
    }
    if (kind == "part" && words.size() == 2) return readPart(words[1], rest);
    return readNotes(words, rest);
  }

  bool readInstrument(const Words& words) {
    if (words.size() < 2) return fail("an instrument needs a name");
    Instrument made;
    for (size_t i = 2; i < words.size(); ++i) {
      if (words[i] == "like" && i + 1 < words.size()) {
        auto other = instruments_.find(words[++i]);
        if (other == instruments_.end()) return fail("no instrument " + words[i]);
        made = other->second;
      } else if (!setValue(made, words[i])) {
        return fail("not understood: " + words[i]);
      }
    }
    instruments_[words[1]] = made;
    return true;
  }

  static bool setValue(Instrument& instrument, const std::string& word) {
    size_t equals = word.find('=');
    return equals != std::string::npos &&
           setInstrumentValue(instrument, word.substr(0, equals), word.substr(equals + 1));
  }

  static bool setNumber(const std::string& word,
                        std::initializer_list<std::pair<const char*, double*>> numbers) {
    size_t equals = word.find('=');
    for (const auto& [name, number] : numbers) {
      if (word.substr(0, equals) == name)
        return equals != std::string::npos && readNumber(word.substr(equals + 1), *number);
    }
    return false;
  }

  bool readHead(const Words& words, bool music) {
    if (words.size() < 2) return fail("a sound needs its file's name");
    Score score;
    score.music = music;
    if (music) {
      score.tempo = 100;
      score.step = 0.5;
      score.loudness = -20;
    }
    for (size_t i = 2; i < words.size(); ++i) {
      if (words[i] == "like" && i + 1 < words.size()) {
        auto other = std::find_if(scores_.begin(), scores_.end(),
                                  [&](const Score& s) { return fs::path(s.path).stem() == words[i + 1]; });
        if (other == scores_.end()) return fail("no sound " + words[i + 1]);
        score = *other;
        ++i;
      } else if (words[i] == "loop") {
        score.loop = true;
      } else if (!setNumber(words[i], {{"tempo", &score.tempo},
                                       {"beats", &score.beats},
                                       {"step", &score.step},
                                       {"shift", &score.shift},
                                       {"loudness", &score.loudness},
                                       {"swing", &score.swing}})) {
        return fail("not understood: " + words[i]);
      }
    }
    score.path = words[1];
    score.where = where_;
    scores_.push_back(score);
    part_ = "";
    return true;
  }

  bool readPart(const std::string& name, const std::string& chords) {
    ScorePart& part = scores_.back().parts[part_ = name];
    std::istringstream bars(chords);
    for (std::string bar; std::getline(bars, bar, '|');) {
      part.bars.push_back(splitWords(bar));
      Chord chord;
      for (const std::string& word : part.bars.back()) {
        if (!readChord(word, chord)) return fail("no chord " + word);
      }
      if (part.bars.back().empty()) return fail("an empty bar");
    }
    return true;
  }

  bool readNotes(const Words& words, const std::string& notes) {
    auto instrument = instruments_.find(words.front());
    if (instrument == instruments_.end()) return fail("no instrument " + words.front());
    ScoreLine line;
    line.where = where_;
    line.instrument = instrument->second;
    line.notes = notes;
    for (size_t i = 1; i < words.size(); ++i) {
      if (words[i].starts_with("low=")) {
        if (!readPitch(words[i].substr(4), line.low)) return fail("no note: " + words[i]);
      } else if (!setNumber(words[i], {{"step", &line.step},
                                       {"at", &line.at},
                                       {"level", &line.level},
                                       {"shift", &line.shift}}) &&
                 !setValue(line.instrument, words[i])) {
        return fail("not understood: " + words[i]);
      }
    }
    scores_.back().parts[part_].lines.push_back(line);
    return true;
  }

  std::vector<Score>& scores_;
  std::map<std::string, Instrument> instruments_;
  std::string where_, problem_, part_;
};

class Player {
 public:
  Player(const Score& score, std::string& problem)
      : score_(score), problem_(problem), beat_(60 / score.tempo) {}

  double lengthOf(const ScorePart& part) const {
    return static_cast<double>(part.bars.size()) * score_.beats;
  }

  // Plays several parts together, and with them the lines that the score has before its first part. Returns
  // the length of `together.front()` in beats. When `mix` is null, only finds out this length.
  double playParts(const std::vector<const ScorePart*>& together, double start, Mix* mix) {
    const ScorePart& part = *together.front();
    double end = lengthOf(part);
    for (const ScoreLine& line : part.lines) {
      double played = playLine(part, line, start, mix);
      if (part.bars.empty()) end = std::max(end, played);
    }
    std::vector<const ScorePart*> bands(together.begin() + 1, together.end());
    auto always = score_.parts.find("");
    if (always != score_.parts.end() && &always->second != &part) bands.push_back(&always->second);
    for (const ScorePart* band : bands) {
      for (const ScoreLine& line : band->lines) playLine(part, line, start, mix);
    }
    return end;
  }

 private:
  void fail(const ScoreLine& line, const std::string& problem) {
    if (problem_.empty()) problem_ = line.where + ": " + problem;
  }

  // Plays a line of notes such as "E5 C4" once. In a part with chords, a line with drum beats or with notes
  // of the chord ("1 3 5") is repeated until the part ends. Returns the beat on which the line ends.
  double playLine(const ScorePart& part, const ScoreLine& line, double start, Mix* mix) {
    Words tokens = splitWords(line.notes);
    double length = lengthOf(part), at = line.at;
    bool again = false;
    do {
      double before = at;
      again = false;
      for (size_t i = 0; i < tokens.size(); ++i) {
        if (tokens[i] == "|") {
          if (std::abs(std::remainder(at - line.at, score_.beats)) > 0.001)
            fail(line, "a bar of the wrong length before token " + std::to_string(i + 1));
          continue;
        }
        if (length > 0 && at > length - 0.001) {
          if (!again && before == line.at) fail(line, "longer than the part");
          return at;
        }
        size_t holds = 0;
        while (i + holds + 1 < tokens.size() && tokens[i + holds + 1] == "-") ++holds;
        at += playToken(part, line, tokens[i], at, static_cast<double>(holds), start, mix, again);
        i += holds;
      }
      if (at <= before) break;
    } while (again && at < length - 0.001);
    return at;
  }

  double playToken(const ScorePart& part, const ScoreLine& line, std::string token, double at, double holds,
                   double start, Mix* mix, bool& pattern) {
    double step = line.step > 0 ? line.step : score_.step, steps = 1, level = 1;
    if (token.ends_with('!')) level = 1.35;
    if (token.ends_with('?')) level = 0.6;
    if (level != 1) token.pop_back();
    size_t star = token.find('*');
    if (star != std::string::npos && !readNumber(token.substr(star + 1), steps))
      fail(line, "no length: " + token);
    double length = (steps + holds) * step;
    std::string names = token.substr(0, star);
    if (names == ".") return length;
    std::vector<double> pitches;
    std::istringstream list(names);
    for (std::string name; std::getline(list, name, '+');) {
      if (!readName(part, line, name, at, pitches, level, pattern)) fail(line, "no note: " + name);
    }
    if (!mix) return length;
    for (size_t i = 0; i < pitches.size(); ++i) {
      Note note;
      note.pitch = pitches[i] + line.shift + score_.shift;
      if (line.instrument.pitch > 0) note.pitch = line.instrument.pitch;
      note.length = length * beat_ * 0.96;
      note.start = (start + at + late(at, step)) * beat_ +
                   0.006 * static_cast<double>(i);  // a chord's notes are not quite together
      note.level = level * line.level * feel(at);
      if (score_.music) note.start += 0.004 * wobble();
      playNote(line.instrument, note, *mix);
    }
    return length;
  }

  bool readName(const ScorePart& part, const ScoreLine& line, const std::string& name, double at,
                std::vector<double>& pitches, double& level, bool& pattern) {
    double pitch = 0;
    if (readPitch(name, pitch)) {
      pitches.push_back(pitch);
      return true;
    }
    bool drum = line.instrument.pitch > 0;
    if (drum && (name == "x" || name == "o")) {
      if (name == "o") level *= 0.5;
      pitches.push_back(0);
      pattern = !part.bars.empty();
      return true;
    }
    Chord chord;
    if (!findChord(part, at, chord)) return false;
    pattern = true;
    if (name == "x") {
      for (int tone : chord.tones) pitches.push_back(fold(chord.root + tone, line.low));
      std::sort(pitches.begin(), pitches.end());
      return true;
    }
    if (!readNumber(name, pitch) || pitch < 1 || pitch > 14) return false;
    pitches.push_back(chordNote(chord, static_cast<int>(pitch), line.low));
    return true;
  }

  bool findChord(const ScorePart& part, double at, Chord& chord) const {
    if (part.bars.empty()) return false;
    double bar = at / score_.beats + 0.0001;
    const auto& chords = part.bars[std::min(static_cast<size_t>(bar), part.bars.size() - 1)];
    auto index = static_cast<size_t>((bar - std::floor(bar)) * static_cast<double>(chords.size()));
    return readChord(chords[std::min(index, chords.size() - 1)], chord);
  }

  double late(double at, double step) const {
    return std::abs(std::remainder(at / step, 2)) > 0.9 ? step * score_.swing : 0;
  }

  // Returns a factor for the loudness of a note on the beat `at`, so that music sounds as if played by hand.
  double feel(double at) {
    if (!score_.music) return 1;
    double weight = std::abs(std::remainder(at, score_.beats)) < 0.01 ? 1.08
                    : std::abs(std::remainder(at, 1)) < 0.01          ? 1
                                                                      : 0.9;
    return weight * (1 + 0.07 * wobble());
  }

  double wobble() {
    state_ = state_ * 1664525u + 1013904223u;
    return static_cast<double>(state_ >> 8) / (1 << 23) - 1;
  }

  const Score& score_;
  std::string& problem_;
  double beat_;
  uint32_t state_ = 1;
};

}  // namespace

bool readScores(const fs::path& folder, std::vector<Score>& scores) {
  Reader reader(scores);
  return readTextFiles(folder, [&](const TextLine& line) { return reader.read(line); });
}

Track playScore(const Score& score, std::string& problem) {
  constexpr double kRinging = 3;  // seconds in which the last notes die away
  std::vector<std::vector<const ScorePart*>> order;
  for (const std::string& names : score.order.empty() ? std::vector<std::string>{""} : score.order) {
    std::vector<const ScorePart*>& together = order.emplace_back();
    std::istringstream list(names);
    std::string name;
    do {
      std::getline(list, name, '+');
      auto part = score.parts.find(name);
      if (part == score.parts.end()) {
        problem = score.where + ": no part " + name;
        return Track(0);
      }
      together.push_back(&part->second);
    } while (!list.eof());
  }
  Player player(score, problem);
  double beats = 0;
  for (const auto& together : order) beats += player.playParts(together, beats, nullptr);
  double length = beats * 60 / score.tempo;
  Mix mix(length + kRinging);
  beats = 0;
  for (const auto& together : order) beats += player.playParts(together, beats, &mix);
  return finishMix(mix, {score.loop, length, score.loudness, score.music});
}
