// The base of the game center's requests: builds the address and reads the result code.
#pragma once

#include "core/Contract.h"
#include "gamecenter/requests/RequestHandlerNode.h"

class GCBaseRequest : public RequestHandlerNode {
 public:
  enum class Server { Account, Login, Game };
  GCBaseRequest(const char* name, Server server, const std::string& endpoint);
  void OnSuccess(const Json::Value& answer) final;

 protected:
  // `code` is 0 if the answer has no result code.
  virtual void onResult(int code, const Json::Value& answer) = 0;

 private:
  const char* name_;
};

// `onResult` calls OnOk for the result 1, otherwise OnFail.
class GCOkRequest : public GCBaseRequest {
 public:
  using GCBaseRequest::GCBaseRequest;
  virtual void OnOk() {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};
