// Downloads a data package and unpacks it, on a thread of its own. The delegate is called on the main thread.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <thread>

#include "engine/base/Ref.h"

class CustomAssetManagerDelegateProtocol;

class CustomAssetManager {
 public:
  enum ErrorCode { kCreateFile = 0, kNetwork = 1, kUncompress = 3 };

  CustomAssetManager(const std::string& packageUrl, const std::string& storagePath);
  ~CustomAssetManager();  // stops a download
  CustomAssetManager(const CustomAssetManager&) = delete;
  CustomAssetManager& operator=(const CustomAssetManager&) = delete;

  void setPackageUrl(const std::string& url) { packageUrl_ = url; }
  void setStoragePath(const std::string& path);  // ends in a slash afterwards
  void setDelegate(CustomAssetManagerDelegateProtocol* delegate) { delegate_ = delegate; }

  // Starts with the current address and path. Every download ends with one call of onSuccess or onError; only
  // then may the next one start.
  void update();
  void setSearchPath();  // the game looks for files among the unpacked ones first
  static inline std::chrono::milliseconds pause{1000};  // before another try on a broken line

 private:
  class Helper;
  struct Worker;
  void handleUpdateSucceed();
  void stop();

  std::string packageUrl_, storagePath_;
  CustomAssetManagerDelegateProtocol* delegate_ = nullptr;
  Ptr<Helper> helper_;
  std::shared_ptr<Worker> worker_;
  std::thread thread_;
};

class CustomAssetManagerDelegateProtocol {
 public:
  virtual ~CustomAssetManagerDelegateProtocol() = default;
  virtual void onError(CustomAssetManager::ErrorCode code) = 0;
  virtual void onProgress(int percent) = 0;  // 0 to 50 while it loads, 50 to 100 while it unpacks
  virtual void onSuccess() = 0;
};

bool IsDirectory(const std::string& path);  // false for a link to a directory
