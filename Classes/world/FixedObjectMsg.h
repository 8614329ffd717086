// A board with the owner's message.
#pragma once

#include "world/FixedObject.h"

class FixedObjectMsg : public FixedObject {
 public:
  ProcessType getProcessType() const override { return kMessageBoard; }
  const std::string& getStrMsg() const { return text_; }
  void setStrMsg(const std::string& text) { text_ = text; }

 private:
  std::string text_;
};
