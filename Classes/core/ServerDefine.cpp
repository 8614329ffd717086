#include "core/ServerDefine.h"

ServerDefine& ServerDefine::Instance() {
  static ServerDefine define;
  return define;
}
