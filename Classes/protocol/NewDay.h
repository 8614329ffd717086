// Reads what a new day brings: weather, missions, presents, and the sale at the weekend.
#pragma once

#include <json/json.h>

void readDay(const Json::Value& answer);
