// The names of all families of requests. Each family has a .cpp file in this folder, and needs its name here.
#pragma once

#include "server/Request.h"

#define FAMILIES(each)                                                                                       \
  each(account) each(board) each(buying) each(community) each(friend) each(gameLogin) each(growing)          \
      each(household) each(login) each(message) each(miniGame) each(mission) each(news) each(placing)        \
          each(profile) each(promotion) each(purchase) each(ranking) each(sales) each(serverList) each(task) \
              each(version)

#define DECLARE(family) std::vector<Request> family##Requests();
FAMILIES(DECLARE)
#define LIST(family) family##Requests,
inline constexpr std::vector<Request> (*kFamilies[])() = {FAMILIES(LIST)};
