#include <map>

#include "MotionSteps.h"
#include "TextFile.h"
#include "pictures/PictureSteps.h"

namespace fs = std::filesystem;

namespace {

struct Effect {
  PictureGroup picture;
  std::string list;  // path of the ".plist" with the values
  std::map<std::string, std::string> values;
};

bool readHead(const TextLine& line, Effect& effect) {
  auto words = splitWords(line.text);
  PictureLine picture;
  if (words.size() < 4 || !readPair(words[2], 'x', picture.size.width, picture.size.height)) {
    return line.refuse("an effect is like: @ folder/name.plist 24x24 RECIPE");
  }
  effect.list = packagePath(words[1]);
  picture.where = line.where;
  picture.name = fs::path(words[1]).stem().string() + ".png";
  picture.recipe = line.text.substr(line.text.find(words[2]) + words[2].size() + 1);
  effect.picture = {fs::path(effect.list).replace_extension(".png").string(), {picture}};
  return true;
}

// Reads values like "life=.8~.2", where .2 is the variance.
bool readValues(const TextLine& line, Effect& effect) {
  for (const std::string& word : splitWords(line.text)) {
    size_t equals = word.find('='), wave = word.find('~');
    if (equals == std::string::npos) return line.refuse("not understood: " + word);
    std::string name = word.substr(0, equals);
    auto spaced = [](std::string text) {
      for (char& c : text) c = c == ',' ? ' ' : c;
      return text;
    };
    effect.values[name] = spaced(word.substr(equals + 1, wave - equals - 1));
    if (wave != std::string::npos) effect.values[name + "Variance"] = spaced(word.substr(wave + 1));
  }
  return true;
}

bool saveList(const MakerPaths& paths, const Effect& effect) {
  std::string text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\">\n<dict>\n";
  auto add = [&](const std::string& key, const std::string& value) {
    text += "\t<key>" + key + "</key>\n\t<string>" + value + "</string>\n";
  };
  add("texture", effect.picture.lines.front().name);
  for (const auto& [key, value] : effect.values) add(key, value);
  return saveFile(paths.out / effect.list, text + "</dict>\n</plist>\n");
}

}  // namespace

bool makeParticles(const MakerPaths& paths) {
  std::vector<Effect> effects;
  bool good = readTextFiles(paths.source / "particles", [&](const TextLine& line) {
    if (line.text.starts_with("@ ")) return readHead(line, effects.emplace_back());
    return effects.empty() ? line.refuse("a value before the first effect")
                           : readValues(line, effects.back());
  });
  if (!good) return false;
  std::vector<PictureGroup> pictures;
  for (const Effect& effect : effects) {
    if (!saveList(paths, effect)) return false;
    pictures.push_back(effect.picture);
  }
  return drawGroups(paths, pictures);
}
