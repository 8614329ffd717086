#include "gamecenter/pages/GCMessages.h"

#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "gamecenter/requests/GCCommonHandlers.h"
#include "gamecenter/requests/GCSend.h"
#include "gamecenter/widgets/GCAskText.h"
#include "gamecenter/widgets/GCPopup.h"

void WriteTo(Node* page, int mostCharacters, const Ptr<GCTextRequest>& request, const Json::Value& address,
             const Callback<void()>& cancelled) {
  request->SetData(address);
  const Callback<void(const std::string&)> send{page, [page, request](const std::string& text) {
                                                  request->Write(text);
                                                  GameCenterServer::Instance().Send(page, request,
                                                                                    request->GetData());
                                                }};
  AskText(page, mostCharacters, send, cancelled, request->Unsent());
}

void WriteMessage(Node* page, const std::string& buddyId, const Callback<void()>& sent) {
  const Callback<void()> done{page, [sent] {
                                sent();
                                AddGlobalPopup(GCPopup::Popup(gcText(kGCSent)));
                              }};
  WriteTo(page, kLongestMessage, new GCCallbackRequest<GCCommonWriteHandler>(done),
          GCMine({{"buddy_id", buddyId}}));
}
