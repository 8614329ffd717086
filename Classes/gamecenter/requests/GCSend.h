// Sends a request of a page and calls one of its methods when the request has succeeded:
//
//   GCSend<GCBaseFriendDeleteHandler>(this, GCMine({{"buddy_id", id_}}), {this, &Card::removed});
//
// The request's class shows failures. An answer for a page that has closed is dropped.
#pragma once

#include <initializer_list>
#include <utility>

#include "data/User.h"
#include "gamecenter/requests/GCPageRequests.h"
#include "platform/SocialService.h"

// The data of a request: "user_id", the session key that proves it, and the fields.
inline Json::Value GCMine(std::initializer_list<std::pair<const char*, Json::Value>> fields = {}) {
  Json::Value data;
  data["user_id"] = SocialService::Instance().GameID();
  data["user_key"] = LoginUser::Instance().getUserKey();
  for (const auto& [name, value] : fields) data[name] = value;
  return data;
}

// Args: the arguments of `Base::OnOk`.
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
