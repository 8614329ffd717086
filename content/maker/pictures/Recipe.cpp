#include "Recipe.h"

#include <cmath>
#include <set>

namespace {

using Words = std::vector<std::string>;

Words split(const std::string& recipe) {
  Words words;
  std::string word;
  bool quoted = false, started = false;
  for (char c : recipe + " ") {
    if (c == '"') {
      quoted = !quoted;
      started = true;
    } else if (!quoted && (c == ' ' || c == '\t')) {
      if (started) words.push_back(word);
      word.clear();
      started = false;
    } else {
      word += c;
      started = true;
    }
  }
  return words;
}

// Reads "40", "3*30", "90/4", or "50%", which is half of `whole`. Returns false when `text` is no such
// number.
bool readNumber(const std::string& text, double whole, double& number) {
  char* end = nullptr;
  number = std::strtod(text.c_str(), &end);
  if (end == text.c_str()) return false;
  while (*end == '*' || *end == '/') {
    char how = *end;
    const char* next = end + 1;
    double factor = std::strtod(next, &end);
    if (end == next || (how == '/' && factor == 0)) return false;
    number = how == '*' ? number * factor : number / factor;
  }
  if (*end != '%') return !*end;
  number *= whole / 100;
  return !end[1];
}

bool readPair(const std::string& text, Size whole, Size& pair) {
  size_t comma = text.find(',');
  if (comma == std::string::npos) {
    if (!readNumber(text, std::min(whole.width, whole.height), pair.width)) return false;
    pair.height = pair.width;
    return true;
  }
  return readNumber(text.substr(0, comma), whole.width, pair.width) &&
         readNumber(text.substr(comma + 1), whole.height, pair.height);
}

// Sets `layer.box` from the layer's options at= (its middle in the whole picture), size=, inset= (a margin)
// and move=. Returns false when one of them is not understood.
bool placeLayer(Layer& layer, Size frame) {
  auto pair = [&](const char* option, Size whole, Size& value) {
    auto found = layer.options.find(option);
    return found == layer.options.end() || readPair(found->second, whole, value);
  };
  Size inset, move;
  Size size{layer.box.width, layer.box.height};
  Size at{layer.box.midX(), layer.box.midY()};
  if (!pair("inset", size, inset) || !pair("move", frame, move)) return false;
  size = {size.width - 2 * inset.width, size.height - 2 * inset.height};
  if (!pair("size", size, size) || !pair("at", frame, at)) return false;
  layer.box = {at.width - size.width / 2 + move.width, at.height - size.height / 2 + move.height, size.width,
               size.height};
  return true;
}

void paintLayer(Layer& layer, RecipeWord paint) {
  cairo_t* pen = layer.pen;
  cairo_save(pen);
  cairo_translate(pen, layer.box.midX(), layer.box.midY() + layer.sunk);
  cairo_rotate(pen, layer.number("turn", 0) * M_PI / 180);
  if (layer.has("flip")) cairo_scale(pen, -1, 1);
  cairo_translate(pen, -layer.box.midX(), -layer.box.midY());
  double alpha = layer.number("alpha", 1);
  if (alpha < 1) cairo_push_group(pen);
  cairo_new_path(pen);
  paint(layer);
  if (alpha < 1) {
    cairo_pop_group_to_source(pen);
    cairo_paint_with_alpha(pen, alpha);
  }
  cairo_restore(pen);
}

}  // namespace

Press pressOfName(std::string_view name) {
  if (name.ends_with(".png")) name.remove_suffix(4);
  if (name.ends_with("_pressed") || name.ends_with("_p")) return Press::Pressed;
  for (const char* ending : {"_inactive", "_disabled", "_disable", "_d"}) {
    if (name.ends_with(ending)) return Press::Disabled;
  }
  return Press::Normal;
}

bool Layer::has(std::string_view flag) const {
  for (const std::string& word : words) {
    if (word == flag) return true;
  }
  return false;
}

std::string Layer::word(size_t index, const char* otherwise) const {
  return index < words.size() ? words[index] : otherwise;
}

Colour Layer::colourAt(size_t index, const char* otherwise) {
  if (index >= words.size()) return colour(otherwise);
  static const std::set<std::string> flags = {"flat", "flip", "grey", "off", "on", "plain", "shadow"};
  Colour found;
  if (findColour(words[index], found)) return found;
  if (!flags.count(words[index])) problem = "no colour '" + words[index] + "'";
  return colour(otherwise);
}

Colour Layer::colourOf(const char* option, const char* otherwise) {
  auto entry = options.find(option);
  if (entry == options.end()) return colour(otherwise);
  Colour found;
  if (!findColour(entry->second, found)) problem = "no colour '" + entry->second + "'";
  return found;
}

double Layer::number(const char* option, double otherwise) {
  auto entry = options.find(option);
  if (entry == options.end()) return otherwise;
  double value = otherwise;
  if (!readNumber(entry->second, 1, value)) problem = "no number '" + entry->second + "'";
  return value;
}

IsoPoint Layer::point(const char* option, const IsoPoint& otherwise) {
  auto entry = options.find(option);
  if (entry == options.end()) return otherwise;
  const std::string& text = entry->second;
  size_t first = text.find(','), second = text.find(',', first + 1);
  IsoPoint point;
  bool good = second != std::string::npos && readNumber(text.substr(0, first), 1, point.x) &&
              readNumber(text.substr(first + 1, second - first - 1), 1, point.y) &&
              readNumber(text.substr(second + 1), 1, point.up);
  if (!good) problem = "no point '" + text + "'";
  return point;
}

Picture paintRecipe(const std::string& recipe, Size points, Press press, std::string& problem) {
  Picture picture(points);
  Words words = split(recipe);
  Box inside{0, 0, points.width, points.height};
  double sunk = 0;
  IsoScene scene;
  Box sceneBox;
  auto paintScene = [&] {
    if (!scene.isEmpty()) scene.paint(picture.pen(), sceneBox, press == Press::Disabled);
  };
  for (size_t i = 0; i < words.size(); i++) {
    const std::string& name = words[i];
    Layer layer{picture.pen(), inside, press, {}, {}, {}, &scene, inside, sunk};
    for (i++; i < words.size() && words[i] != "+"; i++) {
      size_t equals = words[i].find('=');
      if (equals == std::string::npos || equals == 0)
        layer.words.push_back(words[i]);
      else
        layer.options[words[i].substr(0, equals)] = words[i].substr(equals + 1);
    }
    RecipeWord paint = findRecipeWord(name);
    if (!paint && name == "like")
      problem = "no picture in stock is called '" + (layer.words.empty() ? "" : layer.words[0]) + "'";
    else if (!paint)
      problem = "no recipe word '" + name + "'";
    else if (!placeLayer(layer, points))
      problem = "a place that is no pair of numbers in '" + name + "'";
    if (!problem.empty()) return picture;
    if (name == "ground") sceneBox = layer.box;
    if (!isScenePart(paint)) paintScene();
    paintLayer(layer, paint);
    problem = layer.problem;
    inside = layer.inside;
    sunk = layer.sunk;
  }
  paintScene();
  return picture;
}
