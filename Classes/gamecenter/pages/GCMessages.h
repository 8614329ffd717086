// Opens the input pad to write to other players; "Done" sends the text. A text that could not be sent is
// kept and shown again when the player next writes to the same player or board.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

// Text numbers for gcText: the questions before the player blocks or unblocks the messages of another player.
inline constexpr int kSureToBlockMessages = 48, kSureToUnblockMessages = 52;

void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// Opens the input pad for a message to one player. After "Done", a notice says whether the message was sent.
// `sent` is called only after a success.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
