#include "gamecenter/requests/GCBaseRequest.h"

#include "app/GameAdaptor.h"
#include "engine/base/Log.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/requests/GCRecords.h"

namespace {

std::string baseOf(GCBaseRequest::Server server) {
  const GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  switch (server) {
    case GCBaseRequest::Server::Account:
      return info.GetTarvaneAdress();
    case GCBaseRequest::Server::Login:
      return info.GetLoginAddress();
    case GCBaseRequest::Server::Game:
      return info.GetGameAddress();
  }
  return {};
}

}  // namespace

GCBaseRequest::GCBaseRequest(const char* name, Server server, const std::string& endpoint)
    : RequestHandlerNode(baseOf(server) + endpoint + ".php"), name_(name) {}

void GCBaseRequest::OnSuccess(const Json::Value& answer) {
  int code = gcNumber(answer, "result");
  logLine("%s OnSuccess result is %d", name_, code);
  if (GameAdaptor::CheckResult(code)) onResult(code, answer);
}

void GCOkRequest::onResult(int code, const Json::Value&) {
  if (code == Result::Ok) return OnOk();
  OnFail();
}
