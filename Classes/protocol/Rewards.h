// Takes over what many answers bring besides: rewards, levels, new missions and counts.
#pragma once

#include <json/json.h>

#include <string>

// Level, experience and popularity are the server's new totals. A level-up brings its gold and coupons, and
// its window.
void creditLevel(const Json::Value& answer);
void openMissions(const Json::Value& answer);  // "mission_list"
// How many rewards wait to be collected; then the next notification shows. Some answers know of no awards.
void storeCounts(const Json::Value& answer, bool hasAwards = true);

// These change the player's balances, which may be below 0 for a moment, while an answer is awaited.
void addGold(int64_t gold);
void addCoupons(int64_t coupons);
void addMaterial(int materialNo, int count);  // by the number of the material
// The price was taken when the request was sent. Corrects it to what the server has taken.
void correctCoupons(int taken, const Json::Value& answer);

std::string popupText(int no);  // the words of a numbered popup, for a toast
