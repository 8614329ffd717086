// What all request classes share: the address, the result code and its log line.
#pragma once

#include "core/Contract.h"
#include "gamecenter/requests/RequestHandlerNode.h"

class GCBaseRequest : public RequestHandlerNode {
 public:
  enum class Server { Account, Login, Game };
  GCBaseRequest(const char* name, Server server, const std::string& endpoint);
  void OnSuccess(const Json::Value& answer) final;

 protected:
  // Handles the result codes of this endpoint. An answer without a code has the code 0.
  virtual void onResult(int code, const Json::Value& answer) = 0;

 private:
  const char* name_;
};

// Calls OnOk for the result 1 and OnFail for any other.
class GCOkRequest : public GCBaseRequest {
 public:
  using GCBaseRequest::GCBaseRequest;
  virtual void OnOk() {}

 protected:
  void onResult(int code, const Json::Value& answer) override;
};
