// A request whose success its page takes in a method of its own:
//
//   GCAsk<GCBaseFriendDeleteHandler>(this, GCMine({{"buddy_id", id_}}), {this, &Card::removed});
//
// Failures are told by the request's class. An answer for a page that has gone is dropped.
#pragma once

#include <initializer_list>
#include <utility>

#include "data/User.h"
#include "gamecenter/requests/GCPageRequests.h"
#include "platform/SocialService.h"

// What the player asks for: "user_id", the key that proves it, and the fields.
inline Json::Value GCMine(std::initializer_list<std::pair<const char*, Json::Value>> fields = {}) {
  Json::Value data;
  data["user_id"] = SocialService::Instance().GameID();
  data["user_key"] = LoginUser::Instance().getUserKey();
  for (const auto& [name, value] : fields) data[name] = value;
  return data;
}

// Args: what the class hands to `OnOk`.
template <class Base, class... Args>
class GCAskNode : public Base {
 public:
  explicit GCAskNode(const Callback<void(Args...)>& done) : done_(done) {}
  void OnOk(Args... args) override {
    done_(args...);
    this->removeFromParent();
  }

 private:
  Callback<void(Args...)> done_;
};

template <class Base, class... Args>
void GCAsk(Node* page, const Json::Value& data, const Callback<void(Args...)>& done) {
  GameCenterServer::Instance().Ask(page, new GCAskNode<Base, Args...>(done), data);
}
