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

// The key goes with whoever asks again: what is asked besides, before the answer has come, is a wish of its
// own.
ChangeKey::ChangeKey(const char* endpoint, const Json::Value& asked, Again again, int objectKey)
    : change_(endpoint + Value::write(asked)), again_(again), objectKey_(objectKey) {
  const auto lost = again == kAnew ? lostKeys.end() : lostKeys.find(change_);
  isRepeated_ = lost != lostKeys.end();
  key_ = isRepeated_ ? lost->second.key : MyUtil::gettimekey();
  if (isRepeated_) lostKeys.erase(lost);
}

bool ChangeKey::answered() const {
  const auto isOfObject = [this](const auto& lost) {
    return objectKey_ > 0 && lost.second.objectKey == objectKey_;
  };
  const bool leavesDoubt =
      isRepeated_ || std::any_of(lostKeys.begin(), lostKeys.end(), [&](const auto& lost) {
        return lost.second.again == kSameChange || isOfObject(lost);
      });
  std::erase_if(lostKeys, isOfObject);
  return leavesDoubt;
}
void ChangeKey::lost() const {
  if (again_ != kAnew) lostKeys[change_] = {key_, again_, objectKey_};
}
void ChangeKey::forgetLost(Again shown) {
  std::erase_if(lostKeys, [shown](const auto& lost) { return lost.second.again <= shown; });
}
