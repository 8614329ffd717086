// Fetches a data package and unpacks it, on a thread of its own. What it has to say reaches the delegate on
// the main thread, one message a frame.
#pragma once

#include <memory>
#include <string>
#include <thread>

#include "engine/base/Ref.h"

class CustomAssetManagerDelegateProtocol;

class CustomAssetManager {
 public:
  enum ErrorCode { kCreateFile = 0, kNetwork = 1, kUncompress = 3 };

  CustomAssetManager(const std::string& packageUrl, const std::string& storagePath);
  ~CustomAssetManager();  // a package under way is given up
  CustomAssetManager(const CustomAssetManager&) = delete;
  CustomAssetManager& operator=(const CustomAssetManager&) = delete;

  void setPackageUrl(const std::string& url) { packageUrl_ = url; }
  void setStoragePath(const std::string& path);  // ends in a slash afterwards
  void setDelegate(CustomAssetManagerDelegateProtocol* delegate) { delegate_ = delegate; }

  // Starts on the current address and path. Exactly one of onSuccess and onError ends every run; only then
  // may the next one start.
  void update();
  void setSearchPath();  // the files just unpacked are looked in first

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

bool IsDirectory(const std::string& path);  // a link to one is none
