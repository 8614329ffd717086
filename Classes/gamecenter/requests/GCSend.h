// Sends a page's request. `OnOk` of the request then calls the given method of the page:
//
//   GCSend<GCBaseFriendDeleteHandler>(this, GCMine({{"buddy_id", id_}}), {this, &Card::removed});
//
// After a network error the player sees a message instead. Once the page has closed, the answer is ignored.
#pragma once

#include <initializer_list>
#include <utility>

#include "data/User.h"
#include "gamecenter/requests/GCPageRequests.h"
#include "platform/SocialService.h"

// Request data: the player's "user_id" and session key, and the given fields.
inline Json::Value GCMine(std::initializer_list<std::pair<const char*, Json::Value>> fields = {}) {
  Json::Value data;
  data["user_id"] = SocialService::Instance().GameID();
  data["user_key"] = LoginUser::Instance().getUserKey();
  for (const auto& [name, value] : fields) data[name] = value;
  return data;
}

template <class Base, class... Args>
class GCCallbackRequest : public Base {
 public:
  explicit GCCallbackRequest(const Callback<void(Args...)>& done) : done_(done) {}
  void OnOk(Args... args) override {
    done_(args...);
    this->removeFromParent();
  }

 private:
  Callback<void(Args...)> done_;
};

template <class Base, class... Args>
void GCSend(Node* page, const Json::Value& data, const Callback<void(Args...)>& done) {
  GameCenterServer::Instance().Send(page, new GCCallbackRequest<Base, Args...>(done), data);
}
