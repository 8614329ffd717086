// Requests of the login: whether the application is new enough, the data packages, and the terms.
#include <cstring>

#include "Classes/core/Languages.h"
#include "Families.h"
#include "Shared.h"

namespace {

enum { MayPlay = 1, UpdateRequired = 2, Maintenance = 3 };
constexpr const char* kOldestVersion = "1.0.1";  // older games send no "account_id" to login.php

Outcome updateAppVersion(Call& call) {
  if (std::string text = maintenanceText(call.db, call.content, call.number("language_type"));
      !text.empty()) {
    call.answer["server_check_text"] = text;
    return Maintenance;
  }
  std::string wanted = call.setting("app_version");
  if (wanted.empty()) wanted = kOldestVersion;
  if (strverscmp(call.text("app_version").c_str(), wanted.c_str()) < 0) {
    call.answer["app_version"] = wanted;
    call.answer["market_gamelink"] = call.text("home") + "store.html";
    return UpdateRequired;
  }
  for (int language = 1; language <= kLanguageCount; ++language) call.answer["use_language"].append(language);
  return MayPlay;
}

Outcome updateData(Call& call) {
  int64_t lowest = numberOf(call.setting("data_version"));
  for (const std::string& number : call.content.packages().getMemberNames()) {
    const Json::Value& package = call.content.packages()[number];
    Json::Value& entry = call.answer["data_list"][number];
    entry["data_size"] = package["size"];
    entry["data_version"] = std::max(lowest, numberOf(package["version"]));
    entry["src_file_info"] = call.text("home") + "packages/" + textOf(package["file"]);
  }
  call.answer["server_count"] = Json::UInt(gameServers(call).size());
  return Ok;
}

Outcome terms(Call& call) {
  for (const char* kind : {"info", "use"}) {
    Json::Value& texts = call.answer[std::string(kind) + "_array"] = Json::Value(Json::arrayValue);
    for (const std::string& paragraph :
         call.content.paragraphs(std::string("terms_") + kind, call.number("language_type"))) {
      texts.append(paragraph);
    }
  }
  return Ok;
}

}  // namespace

std::vector<Request> versionRequests() {
  return {
      {"update_appversion.php",
       Caller::Anyone,
       {number("market_id"), text("app_version"), number("language_type")},
       updateAppVersion},
      {"update_data.php",
       Caller::Account,
       {number("market_id"), text("server_num"), text("app_version")},
       updateData},
      {"get_clause_term.php", Caller::Anyone, {number("language_type")}, terms},
  };
}
