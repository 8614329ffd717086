#include <algorithm>
#include <cmath>

#include "Words.h"

namespace {

void ground(Layer& layer) {
  Size tiles{1, 1};
  if (std::sscanf(layer.word(0, "1x1").c_str(), "%lfx%lf", &tiles.width, &tiles.height) != 2) {
    layer.problem = "a ground is like 2x1";
  }
  layer.scene->setGround(tiles, int(layer.number("dir", 0)));
  layer.scene->setScale(layer.number("tile", 0), layer.number("rise", 1));
  layer.scene->setOutlines(layer.number("line", 1));
  layer.scene->setShadow(layer.has("shadow"));
}

void addPart(Layer& layer, IsoPart::Kind kind) {
  IsoPart part;
  part.kind = kind;
  part.from = layer.point("from", {0, 0, 0});
  part.to = layer.point("to", {1, 1, 0.1});
  part.side = layer.colourAt(0, "wood");
  part.top = layer.options.count("top") ? layer.colourOf("top", "wood") : part.side.lighter(0.3);
  part.line = layer.number("line", part.line);
  part.shade = layer.number("shade", part.shade);
  layer.scene->add(part);
}

void block(Layer& layer) { addPart(layer, IsoPart::Block); }
void disc(Layer& layer) { addPart(layer, IsoPart::Disc); }
void gable(Layer& layer) { addPart(layer, IsoPart::Roof); }
void lean(Layer& layer) { addPart(layer, IsoPart::Lean); }

void stand(Layer& layer) {
  IsoPart part;
  part.kind = IsoPart::Standing;
  part.emoji = layer.word(0);
  part.size = layer.number("wide", 0.6);
  part.from = part.to = layer.point("on", {0.5, 0.5, 0});
  part.to.up += part.size;
  part.shadow = !layer.has("flat");
  part.line = layer.number("line", part.line);
  layer.scene->add(part);
}

constexpr NamedWord kWords[] = {
    {"ground", ground}, {"block", block}, {"disc", disc}, {"gable", gable}, {"lean", lean}, {"stand", stand},
};

}  // namespace

std::span<const NamedWord> partWords() { return kWords; }
