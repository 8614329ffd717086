// Lets the player type a text into the input pad over a page, or go on with the given one. Blank texts are
// not taken.
#pragma once

#include <string>

#include "engine/scene/Node.h"

void AskText(Node* page, int mostCharacters, const Callback<void(const std::string&)>& done,
             const Callback<void()>& cancelled = nullptr, const std::string& text = "");
