// The page that says where players get help.
#pragma once

#include "gamecenter/widgets/GCPage.h"

class GCCustomerCenter : public GCPage {
 public:
  static GCCustomerCenter* Layer();
  bool Init();
  void Close(Node* sender) override;
};
