#include "gamecenter/login/DataVersionManager.h"

#include <algorithm>

#include "app/GameAdaptor.h"
#include "core/Contract.h"
#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "engine/base/Value.h"
#include "engine/services/SettingsStore.h"
#include "gamecenter/core/GCGameCenterInfo.h"
#include "gamecenter/core/HttpClientHelper.h"
#include "gamecenter/login/AppVersionManager.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/DeviceInfo.h"

namespace {

struct Package {
  const char* directory;
  const char* setting;
  const char* member;  // the package's name in the server's list
};
constexpr Package kPackages[kPackageEnd] = {
    {"", "", ""},
    {"fixedImage/", "GC_newFixedResourceDataVersion", "2"},
    {"fluidImage/", "GC_newResourceDataVersion", "1"},
    {"dataDb/", "GC_newDataDbDataVersion", "3"},
    {"languageDb/", "GC_newLanguageDbDataVersion", "4"},
};
constexpr DataPackage kAll[] = {kFixedImages, kFluidImages, kDesignData, kTexts};

bool isPackage(int type) { return type > kNoPackage && type < kPackageEnd; }

GCDataUpdateInfo readPackage(const Json::Value& entry) {
  return {Value::integer(entry, "data_size"), Value::integer(entry, "data_version"),
          Value::text(entry, "src_file_info")};
}

}  // namespace

GCDataUpdateInfoManager* GCDataUpdateInfoManager::create() { return make<GCDataUpdateInfoManager>(); }

void GCDataUpdateInfoManager::setDataUpdateInfo(const Json::Value& list) {
  for (int type : kAll) packages_[type] = readPackage(Value::member(list, kPackages[type].member));
}

GCDataUpdateInfo GCDataUpdateInfoManager::getDataUpdateInfo(int type) const {
  return isPackage(type) ? packages_[type] : GCDataUpdateInfo();
}

void GCDataUpdateInfoManager::changeData(int type, const GCDataUpdateInfo& package) {
  if (isPackage(type)) packages_[type] = package;
}

void GCDataUpdateInfoManager::saveData(int type) const {
  if (!isPackage(type)) return;
  SettingsStore::instance().setInt(kPackages[type].setting, packages_[type].version);
  SettingsStore::instance().flush();
}

void GCDataUpdateInfoManager::saveData() const {
  for (int type : kAll) saveData(type);
}

void GCDataUpdateInfoManager::forgetData(int type) {
  if (!isPackage(type)) return;
  SettingsStore::instance().setText(kPackages[type].setting, "");
  SettingsStore::instance().flush();
}

void GCDataUpdateInfoManager::loadData(int shippedVersion) {
  for (int type : kAll) {
    packages_[type].version = SettingsStore::instance().getInt(kPackages[type].setting, shippedVersion);
  }
}

// After a move to another game server, its databases are downloaded even if they are older than those on the
// device.
int GCDataUpdateInfoManager::getFirstBehind(const GCDataUpdateInfoManager& server, bool moved) const {
  const auto isBehind = [&](int type) {
    const int here = packages_[type].version, there = server.packages_[type].version;
    const bool database = type == kDesignData || type == kTexts;
    return database && moved ? here != there : here < there;
  };
  const auto* found = std::find_if(std::begin(kAll), std::end(kAll), isBehind);
  return found == std::end(kAll) ? kNoPackage : *found;
}

std::string GCDataUpdateInfoManager::getDirectory(int type) {
  return isPackage(type) ? kPackages[type].directory : "";
}

DataVersionManager& DataVersionManager::Instance() {
  static DataVersionManager manager;
  return manager;
}

DataVersionManager::DataVersionManager()
    : local_(GCDataUpdateInfoManager::create()), server_(GCDataUpdateInfoManager::create()) {}

void DataVersionManager::Init(int shippedVersion) {
  url_ = GCGameCenterInfo::Instance().GetTarvaneAdress() + "update_data.php";
  local_->loadData(shippedVersion);
  type_ = kNoPackage;
}

void DataVersionManager::Check(const Callback<void(GCDataUpdateInfoManager*)>& needUpdate,
                               const Callback<void()>& upToDate, const Callback<void()>& error) {
  GCLoadingCircle::Show();
  needUpdate_ = needUpdate;
  upToDate_ = upToDate;
  error_ = error;
  const GCGameCenterInfo& info = GCGameCenterInfo::Instance();
  Json::Value request;
  request["market_id"] = GameAdaptor::GetMarketId();
  request["server_num"] = info.GetServerNum();
  request["account_id"] = info.GetClientAccountID();
  request["app_version"] = AppVersionManager::Instance().GetAppVersion();
  HttpClientHelper::SendUntilAnswered(url_, request, {this, &DataVersionManager::CheckCallback});
}

void DataVersionManager::CheckCallback(const HttpResponse& response) {
  GCLoadingCircle::Hide();
  int code = 0;
  Json::Value answer;
  if (!HttpClientHelper::ParseData(response, code, answer)) return error_();
  const int result = gcNumber(answer, "result");
  if (result == 0) return error_();
  server_->setDataUpdateInfo(Value::member(answer, "data_list"));
  if (result != Result::Ok && result != 3) return error_();
  GCGameCenterInfo::Instance().SetServerCount(Value::integer(answer, "server_count"));
  if (isUpdateVersion() == kNoPackage) {
    ServerMove::endData();
    return upToDate_();
  }
  if (!checkMemorySize()) needUpdate_(server_);
}

int DataVersionManager::isUpdateVersion() {
  type_ = local_->getFirstBehind(*server_, ServerMove::needsData());
  return type_;
}

bool DataVersionManager::checkMemorySize() {
  int64_t needed = 0;
  for (int type : kAll) needed += server_->getDataUpdateInfo(type).size;
  if (DeviceInfo::Instance().GetAvailableInternalMemorySize() >= needed) return false;
  AddGlobalPopup(QuitPopup(fillText(gcText(kGCNoRoom), {needed})));
  return true;
}

void DataVersionManager::UpdateDataVersion() {
  server_->saveData(type_);
  local_->changeData(type_, server_->getDataUpdateInfo(type_));
}

int DataVersionManager::nextUpdateVersion() {
  UpdateDataVersion();
  return isUpdateVersion();
}
