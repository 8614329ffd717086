// The base of all request classes: builds the address, and reads and logs the result code.
#pragma once

#include "core/Contract.h"
#include "gamecenter/requests/RequestHandlerNode.h"

class GCBaseRequest : public RequestHandlerNode {
 public:
  enum class Server { Account, Login, Game };
  GCBaseRequest(const char* name, Server server, const std::string& endpoint);
  void OnSuccess(const Json::Value& answer) final;

 protected:
  // Handles the result codes of this endpoint. `code` is 0 when the answer has none.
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
