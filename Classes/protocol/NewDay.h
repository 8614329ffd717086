// Reads the values of a new day: weather, missions, the weekend's sale, and presents for coming back. The
// login answer has them, and so have the news when a day begins while the game is open.
#pragma once

#include <json/json.h>

void readDay(const Json::Value& answer);
