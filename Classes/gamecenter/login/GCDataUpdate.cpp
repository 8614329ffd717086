// The part of the login page that downloads data packages.
#include <filesystem>
#include <utility>

#include "core/GCTextDb.h"
#include "core/TextFormat.h"
#include "engine/base/Log.h"
#include "engine/services/Files.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/login/GCLoginCenter.h"
#include "gamecenter/login/ServerMove.h"
#include "gamecenter/widgets/GCLoadingCircle.h"
#include "gamecenter/widgets/GCPopup.h"
#include "platform/DeviceInfo.h"
#include "ui/NodeHelpers.h"

namespace fs = std::filesystem;

namespace {

enum Part {
  kReady = 20001,
  kNetwork = 20003,
  kTable,
  kBar,
  kPlate,
  kComplete,
  kPercent,
  kPatience = 20011,
};
constexpr int kParts[] = {kReady, kNetwork, kTable, kBar, kPlate, kComplete, kPercent, kPatience};
constexpr int kBarParts[] = {kPlate, kTable, kPercent, kPatience, kBar};

enum Stage { kWaiting, kLoading, kUnpacking, kFinished, kShown };
enum Text { kPatienceText = 23, kCompleteText, kUnpackText, kLoadText, kReadyText = 57, kFailed = 108 };

constexpr float kBarLeft = -268;

void createDirectory(const std::string& path) {
  std::error_code error;
  fs::create_directories(path, error);
  if (!error) fs::permissions(path, fs::perms(0755), error);
  if (!error) return;
  logLine("data path create path error");
  logLine("ERROR %s", error.message().c_str());
}

}  // namespace

void GCLoginCenter::DataUpdate(Node*) {
  LoadPVRCCZ("gc_update");
  GCGameCenterInfo::Instance().SetClearData();
  setDataUpdate();
  showWheel(true);
  buildProgress();
}

void GCLoginCenter::setDataUpdate() {
  const int type = DataVersionManager::Instance().getDownloadType();
  downloader_.setPackageUrl(packages_->getDataUpdateInfo(type).url);
  const std::string directory = GCDataUpdateInfoManager::getDirectory(type);
  logLine("filePath = %s", directory.c_str());
  const std::string path = Files::instance().getWritablePath() + "files/" + directory;
  // Makes the next login download the package again if this download is interrupted.
  GCDataUpdateInfoManager::forgetData(type);
  if (fs::exists(path) && !RemoveDirectory(path)) logLine("REMOVE DIR ERROR %s", path.c_str());
  createDirectory(path);
  logLine("data path %s", path.c_str());
  downloader_.setDelegate(this);
  downloader_.setStoragePath(path);
  downloader_.update();
  stage_ = kWaiting;
}

void GCLoginCenter::buildProgress() {
  const DimHelper& screen = DimHelper::Instance();
  const auto put = [&](Node* node, int tag, const Point& place) {
    if (!node) return;
    node->setPosition(place);
    node->setVisible(tag == kReady || tag == kNetwork);
    addChild(node, 1, tag);
  };
  const auto below = [&](float distance) { return screen.Center() - Point{0, distance}; };
  const auto sign = [](const char* frame, int text, const Size& box = {}) {
    return LabelSprite::createWithSpriteFrameName(frame, gcText(text),
                                                  LabelTypeManager::Instance()->labelType2, !frame[0], box);
  };

  const Point ground = below(190), bar = below(195);
  put(sign("gc_updata_ready.png", kReadyText), kReady, ground);
  constexpr const char* kNetworks[] = {"", "gc_icon_wifi.png", "gc_icon_3g.png"};
  const int network = DeviceInfo::Instance().NetworkState();
  if (network == 1 || network == 2) {
    put(Sprite::createWithFrame(kNetworks[network]), kNetwork, screen.LeftTop() + Point{42, -42});
  }
  put(Sprite::createWithFrame("gc_updata_progress_subtable.png"), kPlate, below(184));
  put(Sprite::createWithFrame("gc_updata_progress_table.png"), kTable, bar);
  put(Sprite::createWithFrame("gc_updata_progressbar.png"), kBar, bar);
  put(sign("gc_updata_complete.png", kCompleteText), kComplete, ground);
  put(sign("", kPatienceText, {533, 42}), kPatience, below(164));
  Label* percent = Label::create("", kCaptionFont, 15);
  if (percent) percent->enableOutline(kInk, 2);
  put(percent, kPercent, bar);
}

void GCLoginCenter::removeProgress() {
  for (int tag : kParts) removeChildByTag(tag);
  showWheel(false);
}

void GCLoginCenter::showWheel(bool shown) {
  if (shown == std::exchange(wheel_, shown)) return;
  if (!shown) return GCLoadingCircle::Hide();
  GCLoadingCircle::Show();
  GCLoadingCircle::OnBack({this, [this] {
                             showWheel(false);
                             keyActionLoginCenter();
                           }});
}

void GCLoginCenter::showProgressBar(bool shown) {
  for (int tag : kBarParts) {
    if (Node* part = getChildByTag(tag)) part->setVisible(shown);
  }
}

void GCLoginCenter::fillProgressBar(float share, int text) {
  if (Node* bar = getChildByTag(kBar)) {
    bar->setScaleX(share);
    AlignLeft(bar, {DimHelper::Instance().Center().x + kBarLeft, bar->getPositionY()});
  }
  if (auto* label = getChild<Label>(kPercent)) {
    label->setString(text ? fillText(gcText(text), {static_cast<int>(share * 100)}) : "");
  }
}

// The bar fills once for the download (`percent` 0 to 50) and once for the unpacking (50 to 100).
void GCLoginCenter::onProgress(int percent) {
  constexpr int kHalf = 50, kNearlyAll = 99;
  constexpr float kSteps = 49;
  if (stage_ == kWaiting && percent >= 2) {
    showWheel(false);
    removeChildByTag(kReady);
    stage_ = kLoading;
    showProgressBar(true);
    fillProgressBar(0, 0);
  } else if (stage_ == kLoading && percent <= kHalf) {
    if (percent > 1) fillProgressBar(static_cast<float>(percent - 1) / kSteps, kLoadText);
  } else if (stage_ == kLoading) {
    stage_ = kUnpacking;
    fillProgressBar(0, 0);
  } else if (stage_ == kUnpacking && percent <= kNearlyAll) {
    if (percent > kHalf) fillProgressBar(static_cast<float>(percent - kHalf) / kSteps, kUnpackText);
  } else if (stage_ == kUnpacking) {
    showWheel(false);
    stage_ = DataVersionManager::Instance().isUpdateVersion() != kNoPackage ? kWaiting : kFinished;
  } else if (stage_ == kFinished) {
    stage_ = kShown;
    showProgressBar(false);
    if (Node* complete = getChildByTag(kComplete)) complete->setVisible(true);
    showWheel(true);
  }
}

void GCLoginCenter::onSuccess() {
  if (DataVersionManager::Instance().nextUpdateVersion() != kNoPackage) return setDataUpdate();
  ServerMove::endData();
  removeProgress();
  OnDataVersionOk();
}

void GCLoginCenter::onError(CustomAssetManager::ErrorCode) {
  showWheel(false);
  if (DataVersionManager::Instance().checkMemorySize()) return;
  ShowPopup(TryAgainPopup(gcText(kFailed), {this, &GCLoginCenter::setDataUpdate}));
}

bool RemoveDirectory(const std::string& path) {
  logLine("RMDIR PATH : %s", path.c_str());
  std::error_code error;
  const fs::path directory =
      path.empty() || path.back() != '/' ? fs::path(path) : fs::path(path).parent_path();
  if (!IsDirectory(directory)) {
    logLine("RM ERROR PDIR");
    return false;
  }
  fs::remove_all(directory, error);
  logLine(error ? "ERROR TO DELETE %s" : "DELETE %s", path.c_str());
  return !error;
}
