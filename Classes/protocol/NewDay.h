// Reads what a new day brings: weather, missions, the weekend's sale, and presents for coming back. It stands
// in the answer to the login, or in the news when the day begins while the game is open.
#pragma once

#include <json/json.h>

void readDay(const Json::Value& answer);
