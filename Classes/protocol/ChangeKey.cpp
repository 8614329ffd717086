#include "protocol/ChangeKey.h"

#include <map>

#include "core/MyUtil.h"
#include "engine/base/Value.h"

namespace {

struct Lost {
  uint32_t key;
  ChangeKey::Again again;
};
std::map<std::string, Lost> lostKeys;  // by what was asked

}  // namespace

ChangeKey::ChangeKey(const char* endpoint, const Json::Value& asked, Again again)
    : change_(endpoint + Value::write(asked)), again_(again) {
  const auto lost = lostKeys.find(change_);
  isRepeated_ = again != kAnew && lost != lostKeys.end();
  key_ = isRepeated_ ? lost->second.key : MyUtil::gettimekey();
}

void ChangeKey::answered() const { lostKeys.erase(change_); }
void ChangeKey::lost() const {
  if (again_ != kAnew) lostKeys[change_] = {key_, again_};
}
void ChangeKey::forgetLost() {
  std::erase_if(lostKeys, [](const auto& lost) { return lost.second.again == kSameChange; });
}
