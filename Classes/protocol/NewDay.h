// Reads the values of a new day: weather, missions, the weekend's sale and presents.
#pragma once

#include <json/json.h>

void readDay(const Json::Value& answer);
