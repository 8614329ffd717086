#include "protocol/ChangeKey.h"

#include <algorithm>
#include <map>

#include "core/MyUtil.h"
#include "engine/base/Value.h"

namespace {

struct Lost {
  uint32_t key;
  ChangeKey::Again again;
  int objectKey;
};
std::map<std::string, Lost> lostKeys;  // by what was asked

}  // namespace

ChangeKey::ChangeKey(const char* endpoint, const Json::Value& asked, Again again, int objectKey)
    : change_(endpoint + Value::write(asked)), again_(again), objectKey_(objectKey) {
  const auto lost = lostKeys.find(change_);
  isRepeated_ = again != kAnew && lost != lostKeys.end();
  key_ = isRepeated_ ? lost->second.key : MyUtil::gettimekey();
}

void ChangeKey::answered() const {
  lostKeys.erase(change_);
  if (objectKey_ > 0)
    std::erase_if(lostKeys, [this](auto& lost) { return lost.second.objectKey == objectKey_; });
}
void ChangeKey::lost() const {
  if (again_ != kAnew) lostKeys[change_] = {key_, again_, objectKey_};
}
bool ChangeKey::leavesDoubt() const {
  return isRepeated_ || std::any_of(lostKeys.begin(), lostKeys.end(),
                                    [](const auto& lost) { return lost.second.again == kSameChange; });
}
void ChangeKey::forgetLost(Again shown) {
  std::erase_if(lostKeys, [shown](const auto& lost) { return lost.second.again <= shown; });
}
