// Opens the input pad to write to other players, and sends the text.
#pragma once

#include <string>

#include "gamecenter/requests/GCPageRequests.h"

// Numbers of questions, for gcText.
inline constexpr int kSureToBlockMessages = 48, kSureToUnblockMessages = 52;

// `address`: the fields of the request apart from the text.
void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled = nullptr);

// `sent` is called only after a success.
void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent = nullptr);
