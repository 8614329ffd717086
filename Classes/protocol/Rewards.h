// Reads levels, new missions and counts of rewards from answers, and changes the player's balances.
#pragma once

#include <json/json.h>

#include <string>

// Updates level, experience and popularity. For a new level, also adds gold, coupons and a notice.
void creditLevel(const Json::Value& answer);
void openMissions(const Json::Value& answer);  // adds the missions in "mission_list"
// Stores how many rewards can be collected, and shows the next notice.
void storeCounts(const Json::Value& answer, bool hasAwards = true);

// These change the player's balances. The amounts may be negative.
void addGold(int64_t gold);
void addCoupons(int64_t coupons);
void addMaterial(int materialNo, int count);  // `materialNo`: number in growObjectT
// Corrects the player's coupons if the answer's price differs from what the game has already `taken`.
void correctCoupons(int taken, const Json::Value& answer);

std::string popupText(int no);
