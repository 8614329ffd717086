#include "gamecenter/pages/GCMessages.h"

#include "gamecenter/core/GCTextDb.h"
#include "gamecenter/requests/GCAsk.h"
#include "gamecenter/requests/GCCommonHandlers.h"
#include "gamecenter/widgets/GCPopup.h"

namespace {
constexpr int kSent = 51;  // text
}

void SendMessage(Node* page, const std::string& buddyId, const std::string& text,
                 const Callback<void()>& sent) {
  GCAsk<GCCommonWriteHandler>(page, GCMine({{"buddy_id", buddyId}, {"text", text}}),
                              {page, [sent] {
                                 sent();
                                 AddGlobalPopup(GCPopup::Popup(gcText(kSent)));
                               }});
}
