// Windows and HUD panels that are still to be built, with what the scene asks of them. Asking for one gives
// none, and nothing shows. To build one: give it a header of its own, take it out of here, and include the
// new header where its name is missed. What the scene does with it stands in Windows.cpp, Notices.cpp and
// Hud.cpp.
#pragma once

#include <string>

#include "data/NotifyManager.h"
#include "scene/Game.h"
#include "ui/Popup.h"
#include "world/FixedObjectCook.h"

class DropObject;

template <class Self, class... Values>
struct Unbuilt : BaseLayer {
  static Self* create(const Values&...) { return nullptr; }
  int getSelectedMenuItemTag() const { return 0; }
};

// --- Mini-games (Classes/minigame); each calls back when it closes

struct BingoGame : Unbuilt<BingoGame, Callback<void(Node*)>> {};
struct GachaGame : Unbuilt<GachaGame, Callback<void(Node*)>> {};
struct TreaSureIlandGame : Unbuilt<TreaSureIlandGame, Callback<void(Node*)>> {};
struct RouletteGame : Unbuilt<RouletteGame, Callback<void(Node*)>> {};
