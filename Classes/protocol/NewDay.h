// What a day brings: its weather and missions, the weekend's sale, and presents for coming back. The login
// tells of it, and the news do when the day has begun while the game was open.
#pragma once

#include <json/json.h>

void readDay(const Json::Value& answer);
