// Writing to other players, as all pages do it: the input pad opens, and the text goes out once it is done.
// What did not get through stands on the pad when the player writes to the same address again.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// A message to one player. The page tells that it has gone, or why not; `sent` comes before that.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
