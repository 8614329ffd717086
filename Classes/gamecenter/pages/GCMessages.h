// How all pages let the player write to others: the input pad opens, and "Done" sends the text. A text that
// could not be sent is on the pad again when the player writes to the same address.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// A message to one player. A notice says that it was sent, or why not; `sent` is called before the notice.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
