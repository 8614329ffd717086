#include "gamecenter/requests/RequestHandlerNode.h"

#include <utility>

#include "core/GCTextDb.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/widgets/GCErrorPopups.h"
#include "gamecenter/widgets/GCLoadingCircle.h"

namespace {

bool isOnLoginPage() { return dynamic_cast<GCLoginCenter*>(GCGameCenterInfo::Instance().GetMasterLayer()); }
}  // namespace

void RequestHandlerNode::OnRecieve(const HttpResponse& response) {
  endBusy();
  if (!isRunning()) return;
  int code = 0;
  Json::Value answer;
  if (HttpClientHelper::ParseData(response, code, answer)) {
    OnSuccess(answer);
  } else {
    OnError();
  }
}

// Several requests may fail together: only the newest message stays.
void RequestHandlerNode::ShowNetworkErrorPopup() {
  static WeakPtr<GCPopup> open;
  if (open) open->removeFromParent();
  open = isOnLoginPage() ? NoServerPopup() : GCPopup::Popup(gcText(kGCNetworkError));
  ShowPopup(open.get());
}

void RequestHandlerNode::endBusy() {
  if (std::exchange(busy_, false)) GCLoadingCircle::Hide();
}

GameCenterServer& GameCenterServer::Instance() {
  static GameCenterServer server;
  return server;
}

RequestHandlerNode* GameCenterServer::Send(Node* page, const Ptr<RequestHandlerNode>& node,
                                           const Json::Value& data) {
  GCLoadingCircle::Show();
  node->SetData(data);
  page->addChild(node);
  Request(node);
  return node;
}

void GameCenterServer::SendAlways(Node* page, const Ptr<RequestHandlerNode>& node, const Json::Value& data) {
  if (page->isRunning()) {
    Send(page, node, data);
  } else {
    node->SetData(data);
    RequestQuietly(node.get());
  }
}

void GameCenterServer::send(RequestHandlerNode* node, bool busy) {
  node->busy_ = busy;
  Ptr<RequestHandlerNode> held = node;
  const HttpCallback receive = [held](const HttpResponse& response) { held->OnRecieve(response); };
  if (isOnLoginPage()) {  // the login page's requests may safely reach the server twice
    HttpClientHelper::SendUntilAnswered(node->GetUrl(), node->GetData(), receive);
  } else {
    HttpClientHelper::Send(node->GetUrl(), node->GetData(),
                           busy ? HttpClientHelper::CancelOnBack(receive) : receive);
  }
}
