// Lets the player type a text, or change `text`, over a page. `done` gets the result, which is never empty.
#pragma once

#include <string>

#include "engine/scene/Node.h"

void AskText(Node* page, int mostCharacters, const Callback<void(const std::string&)>& done,
             const Callback<void()>& cancelled = nullptr, const std::string& text = "");
