// Reads values that many answers contain: rewards, levels, new missions and counts.
#pragma once

#include <json/json.h>

#include <string>

// Sets level, experience and popularity to the server's new totals. For a new level, adds its gold and
// coupons and shows a notice.
void creditLevel(const Json::Value& answer);
void openMissions(const Json::Value& answer);  // adds the missions in "mission_list"
// Stores how many rewards can be collected, and shows the next notice. Some answers have no count of awards.
void storeCounts(const Json::Value& answer, bool hasAwards = true);

// These change the player's balances. Gold and coupons may be below 0 until an answer comes.
void addGold(int64_t gold);
void addCoupons(int64_t coupons);
void addMaterial(int materialNo, int count);  // `materialNo` is the record's number
// `taken` is the price that was taken with the request. Corrects it to the price in the answer.
void correctCoupons(int taken, const Json::Value& answer);

std::string popupText(int no);  // the text of a numbered popup
