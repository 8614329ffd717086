#include "AnimationText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <deque>
#include <utility>

namespace {

constexpr double kDegree = 3.14159265358979 / 180;

// Replaces each "$name": "$costType" before "$cost", which would match inside it.
// "$one(a|b|c)" becomes "a" in the first animation that a "for" line makes, "b" in the second, and so on.
std::string fillIn(std::string text, const Cells& cells) {
  for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell) {
    const std::string name = "$" + cell->first;
    for (size_t at = text.find(name); at != std::string::npos;
         at = text.find(name, at + cell->second.size())) {
      text.replace(at, name.size(), cell->second);
    }
  }
  const std::string one = "$one(";
  auto number = cells.find("#");
  for (size_t at = text.find(one); at != std::string::npos; at = text.find(one, at)) {
    size_t end = text.find(')', at);
    if (end == std::string::npos || number == cells.end()) break;
    std::vector<std::string> choices(1);
    for (char c : text.substr(at + one.size(), end - at - one.size())) {
      if (c == '|')
        choices.emplace_back();
      else
        choices.back() += c;
    }
    text.replace(at, end + 1 - at, choices[std::stoul(number->second) % choices.size()]);
  }
  return text;
}

bool readEase(const std::string& word, Ease& ease) {
  static const std::pair<const char*, Ease> kEases[] = {
      {"smooth", Ease::Smooth}, {"linear", Ease::Linear}, {"in", Ease::In},     {"out", Ease::Out},
      {"back", Ease::Back},     {"bounce", Ease::Bounce}, {"step", Ease::Step},
  };
  for (const auto& [name, value] : kEases) {
    if (word != name) continue;
    ease = value;
    return true;
  }
  return false;
}

bool readPoseValue(const std::string& name, const std::string& text, Pose& pose) {
  if (name == "at") return readPair(text, ',', pose.x, pose.y);
  if (name == "turn") return readNumber(text, pose.turn);
  if (name == "alpha") return readNumber(text, pose.alpha);
  if (name == "slant") return readNumber(text, pose.slant);
  if (name == "scale") {
    if (readPair(text, ',', pose.scaleX, pose.scaleY)) return true;
    bool good = readNumber(text, pose.scaleX);
    pose.scaleY = pose.scaleX;
    return good;
  }
  Colour tint;
  if (name != "tint" || !findColour(text, tint)) return false;
  pose.red = tint.red;
  pose.green = tint.green;
  pose.blue = tint.blue;
  return true;
}

// Reads a key frame like "10 at=0,-20 turn=90 out", which begins with the number of the frame.
bool readKey(const TextLine& line, const std::string& text, std::vector<PoseKey>& keys) {
  PoseKey key = keys.empty() ? PoseKey{} : keys.back();
  key.ease = Ease::Smooth;
  double frame = 0;
  auto words = splitWords(text);
  if (words.empty() || !readNumber(words[0], frame))
    return line.refuse("a key begins with its frame: " + text);
  key.frame = static_cast<int>(frame);
  if (!keys.empty() && key.frame <= keys.back().frame)
    return line.refuse("keys must follow each other: " + text);
  for (size_t i = 1; i < words.size(); ++i) {
    size_t equals = words[i].find('=');
    if (equals == std::string::npos
            ? readEase(words[i], key.ease)
            : readPoseValue(words[i].substr(0, equals), words[i].substr(equals + 1), key.pose)) {
      continue;
    }
    return line.refuse("not understood: " + words[i]);
  }
  keys.push_back(key);
  return true;
}

// Reads one animation line by line.
class Builder {
 public:
  explicit Builder(WrittenAnimation& out) : out_(out) {}

  bool read(const TextLine& line) {
    auto words = splitWords(line.text);
    if (words[0] == "animation") return readHead(line, words);
    if (words[0] == "picture" || words[0] == "shared") return readPicture(line, words);
    if (words[0] == "section") return readSection(line, words);
    if (!line.indented || out_.sections.empty()) return line.refuse("not understood: " + words[0]);
    return readTrack(line);
  }

 private:
  bool readHead(const TextLine& line, const std::vector<std::string>& words) {
    if (words.size() < 2) return line.refuse("an animation needs a name");
    out_.where = line.where;
    out_.name = words[1];
    for (size_t i = 2; i < words.size(); ++i) {
      size_t equals = std::min(words[i].find('='), words[i].size() - 1);
      std::string name = words[i].substr(0, equals), value = words[i].substr(equals + 1);
      double rate = 0;
      if (name == "sheet") {
        out_.sheet = packagePath(value);
      } else if (name == "pack") {
        out_.pack = packagePath(value);
      } else if (name == "rate" && readNumber(value, rate)) {
        out_.rate = static_cast<int>(rate);
      } else if (!(name == "size" && readPair(value, 'x', out_.size.width, out_.size.height)) &&
                 !(name == "origin" && readPair(value, ',', out_.originX, out_.originY))) {
        return line.refuse("not understood: " + words[i]);
      }
    }
    return true;
  }

  // Reads "picture NAME 40x40 [pivot=.5,1] RECIPE", or "shared NAME ..." for a picture that several
  // animations of a sheet show.
  bool readPicture(const TextLine& line, const std::vector<std::string>& words) {
    StagePicture picture;
    if (words.size() < 4 || !readPair(words[2], 'x', picture.line.size.width, picture.line.size.height)) {
      return line.refuse("a picture is like: picture name 40x40 RECIPE");
    }
    size_t recipe = line.text.find(words[2]) + words[2].size() + 1;
    if (words[3].starts_with("pivot=")) {
      if (!readPair(words[3].substr(6), ',', picture.pivotX, picture.pivotY))
        return line.refuse("no pivot: " + words[3]);
      recipe = line.text.find(words[3]) + words[3].size() + 1;
    }
    picture.line.where = line.where;
    picture.line.recipe = line.text.substr(std::min(recipe, line.text.size()));
    std::string owner =
        words[0] == "shared" ? "shared" : std::filesystem::path(out_.name).filename().string();
    std::string folder = std::filesystem::path(out_.name).parent_path().string();
    picture.line.name = (folder.empty() ? "" : folder + "/") + owner + "_" + words[1] + ".png";
    out_.pictures[words[1]] = picture;
    return true;
  }

  bool readSection(const TextLine& line, const std::vector<std::string>& words) {
    double length = 0;
    if (words.size() != 3 || !readNumber(words[2], length))
      return line.refuse("a section is like: section ready 30");
    out_.sections.push_back({words[1], static_cast<int>(length), {}});
    return true;
  }

  // Reads how a thing moves in a section: "[name=]picture [on=other] [every=30,10] : KEY | KEY ..."
  bool readTrack(const TextLine& line) {
    auto& tracks = out_.sections.back().tracks;
    size_t colon = line.text.find(':');
    StageTrack track;
    for (const std::string& word : splitWords(line.text.substr(0, colon))) {
      size_t equals = word.find('=');
      if (word.starts_with("on=")) {
        auto parent = std::find_if(tracks.begin(), tracks.end(),
                                   [&](const auto& t) { return t.name == word.substr(3); });
        if (parent == tracks.end()) return line.refuse("nothing to stand on: " + word.substr(3));
        track.parent = static_cast<int>(parent - tracks.begin());
      } else if (word.starts_with("every=")) {
        double every = 0, ahead = 0;
        if (!readPair(word.substr(6), ',', every, ahead) && !readNumber(word.substr(6), every))
          return line.refuse("not understood: " + word);
        track.every = static_cast<int>(every);
        track.ahead = static_cast<int>(ahead);
      } else {
        track.name = word.substr(0, equals);
        track.picture = equals == std::string::npos ? word : word.substr(equals + 1);
      }
    }
    if (track.picture != "nothing" && !out_.pictures.count(track.picture))
      return line.refuse("no picture " + track.picture);
    std::string keys = colon == std::string::npos ? "0" : line.text.substr(colon + 1);
    for (size_t at = 0; at <= keys.size();) {
      size_t end = std::min(keys.find('|', at), keys.size());
      if (!readKey(line, keys.substr(at, end - at), track.keys)) return false;
      at = end + 1;
    }
    tracks.push_back(track);
    return true;
  }

  WrittenAnimation& out_;
};

double shape(Ease ease, double t) {
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::In:
      return t * t;
    case Ease::Out:
      return t * (2 - t);
    case Ease::Back:
      return 1 + 2.7 * std::pow(t - 1, 3) + 1.7 * std::pow(t - 1, 2);
    case Ease::Bounce:
      return 1 - std::abs(std::cos(t * M_PI * 2.5)) * std::pow(1 - t, 1.5);
    case Ease::Step:
      return 0;
    case Ease::Smooth:
      break;
  }
  return (1 - std::cos(t * M_PI)) / 2;
}

// Computes the pose of the track's thing in a frame. Returns false before the first key frame, where the
// thing does not show.
bool poseAt(const StageTrack& track, int frame, Pose& pose) {
  if (track.every > 0) frame = (frame + track.ahead) % track.every;
  if (frame < track.keys.front().frame) return false;
  size_t next = 0;
  while (next < track.keys.size() && track.keys[next].frame <= frame) ++next;
  const PoseKey& from = track.keys[next - 1];
  pose = from.pose;
  if (next == track.keys.size()) return true;
  const PoseKey& to = track.keys[next];
  double t = shape(to.ease, static_cast<double>(frame - from.frame) / (to.frame - from.frame));
  for (double Pose::*value : {&Pose::x, &Pose::y, &Pose::scaleX, &Pose::scaleY, &Pose::turn, &Pose::slant,
                              &Pose::alpha, &Pose::red, &Pose::green, &Pose::blue}) {
    pose.*value = from.pose.*value + (to.pose.*value - from.pose.*value) * t;
  }
  return true;
}

SamPlace placeOf(const Pose& pose) {
  double cosine = std::cos(pose.turn * kDegree), sine = std::sin(pose.turn * kDegree);
  SamPlace turned{cosine, sine, -sine, cosine, pose.x, pose.y};
  return turned * SamPlace{pose.scaleX, pose.slant * pose.scaleX, 0, pose.scaleY, 0, 0};
}

struct Staged {
  bool there = false;
  SamPlace place;
  double alpha = 1;
};

int part(double share) { return static_cast<int>(std::lround(std::clamp(share, 0.0, 1.0) * 255)); }

using Fragments = std::map<std::string, std::vector<TextLine>>;

// Reads "use FRAGMENT key=value ..." and adds the fragment's lines with "$key" filled in. A "~"
// in a value stands for a blank.
bool use(const TextLine& line, const std::vector<std::string>& words, const Fragments& fragments,
         std::vector<TextLine>& into) {
  auto fragment = fragments.find(words[1]);
  if (fragment == fragments.end()) return line.refuse("no fragment " + words[1]);
  Cells cells;
  for (size_t i = 2; i < words.size(); ++i) {
    size_t equals = words[i].find('=');
    if (equals == std::string::npos) return line.refuse("not understood: " + words[i]);
    std::string& value = cells[words[i].substr(0, equals)] = words[i].substr(equals + 1);
    std::replace(value.begin(), value.end(), '~', ' ');
  }
  for (TextLine copy : fragment->second) {
    copy.text = fillIn(copy.text, cells);
    into.push_back(copy);
  }
  return true;
}

}  // namespace

bool readAnimations(const std::filesystem::path& folder, const FindCells& find,
                    std::vector<WrittenAnimation>& animations) {
  struct Block {
    std::vector<Cells> copies;
    std::vector<TextLine> lines;
  };
  std::deque<Block> blocks;
  Fragments fragments;
  std::vector<Cells> copies = {{}};
  std::vector<TextLine>* into = nullptr;
  bool good = readTextFiles(folder, [&](const TextLine& line) {
    auto words = splitWords(line.text);
    if (words[0] == "for") {
      size_t equals = words.size() == 3 ? words[2].find('=') : std::string::npos;
      copies.clear();
      return (equals != std::string::npos &&
              find(words[1], words[2].substr(0, equals), words[2].substr(equals + 1), copies)) ||
             line.refuse("nothing found");
    }
    if (words[0] == "fragment" && words.size() == 2) {
      into = &fragments[words[1]];
      return true;
    }
    if (words[0] == "animation") {
      blocks.push_back({std::exchange(copies, {{}}), {}});
      into = &blocks.back().lines;
    }
    if (!into) return line.refuse("an animation comes first");
    if (words[0] == "use" && words.size() > 1) return use(line, words, fragments, *into);
    into->push_back(line);
    return true;
  });
  if (!good) return false;
  for (const Block& block : blocks) {
    for (const Cells& cells : block.copies) {
      Builder builder(animations.emplace_back());
      for (TextLine line : block.lines) {
        line.text = fillIn(line.text, cells);
        if (!builder.read(line)) return false;
      }
    }
  }
  return true;
}

SamAnimation playAnimation(const WrittenAnimation& written, std::string& problem) {
  SamAnimation out;
  out.rate = written.rate;
  out.width = written.size.width;
  out.height = written.size.height;
  std::map<std::string, int> numbers;
  for (const auto& [name, picture] : written.pictures) {
    numbers[name] = static_cast<int>(out.images.size());
    const Size& size = picture.line.size;
    // The picture's name is written without its folder: the game adds the folder of the animation.
    out.images.push_back({std::filesystem::path(picture.line.name).filename().string(), size.width,
                          size.height, size.width * picture.pivotX, size.height * picture.pivotY});
  }
  if (written.sections.empty()) problem = "no section";
  SamPlace stage{1, 0, 0, 1, written.size.width * written.originX, written.size.height * written.originY};
  for (const StageSection& section : written.sections) {
    out.sections[static_cast<int>(out.frames.size())] = section.name;
    for (int frame = 0; frame <= section.length; ++frame) {
      std::vector<SamObject> objects;
      std::vector<Staged> staged(section.tracks.size());
      for (size_t i = 0; i < section.tracks.size(); ++i) {
        const StageTrack& track = section.tracks[i];
        Staged parent = track.parent < 0 ? Staged{true, stage, 1} : staged[track.parent];
        Pose pose;
        staged[i].there = poseAt(track, frame, pose) && parent.there;
        staged[i].place = parent.place * placeOf(pose);
        staged[i].alpha = parent.alpha * pose.alpha;
        if (track.picture == "nothing") continue;
        // A thing that does not show yet is added as invisible, so that each thing has the same index in all
        // frames of the section.
        int alpha = staged[i].there ? part(staged[i].alpha) : 0;
        SamColour colour{part(pose.red), part(pose.green), part(pose.blue), alpha};
        if (alpha == 0) colour = {255, 255, 255, 0};
        objects.push_back({numbers[track.picture], alpha ? staged[i].place : SamPlace{}, colour});
      }
      out.frames.push_back(std::move(objects));
    }
  }
  return out;
}
