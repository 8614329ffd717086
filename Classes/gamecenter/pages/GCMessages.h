// Writing to another player, as all pages do it.
#pragma once

#include <string>

#include "engine/scene/Node.h"

inline constexpr int kLongestMessage = 120;  // characters

// Sends a message and tells the player that it has gone, or why not. `sent` comes before that.
void SendMessage(Node* page, const std::string& buddyId, const std::string& text,
                 const Callback<void()>& sent = nullptr);
