// The page that says where players get help.
#pragma once

#include "gamecenter/pages/GCTabLayer.h"
#include "gamecenter/widgets/GCPage.h"

class GCCustomerCenter : public GCPage {
 public:
  static GCCustomerCenter* Layer();
  bool Init();
  void Close(Node* sender) override;
};

void OpenFanPage();  // in the browser

// A tab with the same help, and with links to ask for more. No page shows this tab.
class GCGameInquiryLayer : public GCTabLayer {
 public:
  static GCGameInquiryLayer* Layer();
  bool Init();
  void Call(Node* sender);
  void ConfirmCall(Node* sender);
  void OpenTwitter(Node* sender);
  void OpenFacebook(Node* sender);
  void OpenBlog(Node* sender);
  void OpenAsk(Node* sender);
};
