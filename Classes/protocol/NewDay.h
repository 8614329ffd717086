// Reads the values of a new day: weather, missions, the weekend's sale and presents. The server sends these
// values at login, or with the news if the day begins while the game is open.
#pragma once

#include <json/json.h>

void readDay(const Json::Value& answer);
