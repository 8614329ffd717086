// Every file beside this one answers one family of requests; a new one needs a line here.
#pragma once

#include "server/Request.h"

std::vector<Request> accountRequests();
std::vector<Request> boardRequests();
std::vector<Request> buyingRequests();
std::vector<Request> communityRequests();
std::vector<Request> friendRequests();
std::vector<Request> gameLoginRequests();
std::vector<Request> growingRequests();
std::vector<Request> householdRequests();
std::vector<Request> linkRequests();
std::vector<Request> loginRequests();
std::vector<Request> messageRequests();
std::vector<Request> miniGameRequests();
std::vector<Request> missionRequests();
std::vector<Request> newsRequests();
std::vector<Request> noticeRequests();
std::vector<Request> placingRequests();
std::vector<Request> profileRequests();
std::vector<Request> promotionRequests();
std::vector<Request> purchaseRequests();
std::vector<Request> rankingRequests();
std::vector<Request> salesRequests();
std::vector<Request> serverListRequests();
std::vector<Request> taskRequests();
std::vector<Request> versionRequests();

inline constexpr std::vector<Request> (*kFamilies[])() = {
    accountRequests, boardRequests,      messageRequests,   buyingRequests,    communityRequests,
    friendRequests,  gameLoginRequests,  growingRequests,   householdRequests, linkRequests,
    loginRequests,   miniGameRequests,   missionRequests,   newsRequests,      noticeRequests,
    placingRequests, profileRequests,    promotionRequests, purchaseRequests,  rankingRequests,
    salesRequests,   serverListRequests, taskRequests,      versionRequests,
};
