// Reads levels, new missions and counts of rewards from answers, and changes the player's balances.
#pragma once

#include <json/json.h>

#include <string>

// Updates level, experience and popularity. For a new level, also adds gold, coupons and a notice.
void creditLevel(const Json::Value& answer);
void openMissions(const Json::Value& answer);  // adds the missions in "mission_list"
// Stores how many rewards can be collected, and shows the next notice. Ignores "award_count"
// if `hasAwards` is false.
void storeCounts(const Json::Value& answer, bool hasAwards = true);

// These change the player's balances. Gold and coupons may fall below 0.
void addGold(int64_t gold);
void addCoupons(int64_t coupons);
void addMaterial(int materialNo, int count);  // `materialNo`: number in growObjectT
// Corrects the coupons if the price in the answer differs from `taken`, the price that the game has already
// subtracted.
void correctCoupons(int taken, const Json::Value& answer);

std::string popupText(int no);
