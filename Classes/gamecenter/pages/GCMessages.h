// Opens the input pad to write to other players, and sends the text.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

// Text numbers for gcText: the questions whether to block or unblock somebody's messages.
inline constexpr int kSureToBlockMessages = 48, kSureToUnblockMessages = 52;

// `address`: the fields of the request apart from the text.
void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// `sent` is called when the server has accepted the message.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
