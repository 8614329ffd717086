// Downloads and unpacks a data package on a separate thread. The delegate is called on the main thread.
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
  ~CustomAssetManager();
  CustomAssetManager(const CustomAssetManager&) = delete;
  CustomAssetManager& operator=(const CustomAssetManager&) = delete;

  void setPackageUrl(const std::string& url) { packageUrl_ = url; }
  void setStoragePath(const std::string& path);
  void setDelegate(CustomAssetManagerDelegateProtocol* delegate) { delegate_ = delegate; }

  void update();         // starts the download; one that is still running is stopped
  void setSearchPath();  // makes the game look for files in the storage path first
  static inline std::chrono::milliseconds pause{1000};  // between a failed transfer and the next try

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
  virtual void onProgress(int percent) = 0;  // 0 to 50: download, 50 to 100: unpacking
  virtual void onSuccess() = 0;
};

bool IsDirectory(const std::string& path);  // false for a link to a directory
