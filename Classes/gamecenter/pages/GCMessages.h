// How all pages let the player write to others: the input pad opens, and "Done" sends the text. A text that
// could not be sent is on the pad again when the player writes to the same address.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

// Questions (gcText) before the player blocks somebody's messages, and before allowing them again.
inline constexpr int kSureToBlockMessages = 48, kSureToUnblockMessages = 52;

void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// A message to one player. A notice says that it was sent, or why not; `sent` is called before the notice.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
