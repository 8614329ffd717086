// Opens the input pad to write to other players; "Done" sends the text. A text that could not be sent is
// kept and shown again when the player next writes to the same player or board.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

// The questions (gcText) before somebody's messages are blocked, and before they are allowed again.
inline constexpr int kSureToBlockMessages = 48, kSureToUnblockMessages = 52;

void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// Writes a message to one player. A notice says whether it was sent; if so, `sent` is called first.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
