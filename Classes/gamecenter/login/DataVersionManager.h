// Finds out which data packages on the device are out of date, and which of them to download next.
#pragma once

#include <json/json.h>

#include <array>
#include <string>

#include "engine/scene/Node.h"
#include "engine/services/Http.h"

// The data packages, in the order in which they are downloaded.
enum DataPackage { kNoPackage, kFixedImages, kFluidImages, kDesignData, kTexts, kPackageEnd };

struct GCDataUpdateInfo {
  int size = 0;
  int version = 0;
  std::string url;
};

// The versions of the four packages: either those on the device or those on the server.
class GCDataUpdateInfoManager : public Node {
 public:
  static GCDataUpdateInfoManager* create();
  void setDataUpdateInfo(const Json::Value& list);
  GCDataUpdateInfo getDataUpdateInfo(int type) const;
  void changeData(int type, const GCDataUpdateInfo& package);
  void saveData(int type) const;
  void saveData() const;
  static void forgetData(int type);  // makes the next login download the package again
  void loadData(int shippedVersion);
  // Returns the first package to download, or kNoPackage. `moved`: the player has changed the game server.
  int getFirstBehind(const GCDataUpdateInfoManager& server, bool moved) const;
  static std::string getDirectory(int type);  // relative to "files/" in the writable path

 private:
  std::array<GCDataUpdateInfo, kPackageEnd> packages_;
};

class DataVersionManager : public Ref {
 public:
  static DataVersionManager& Instance();
  void Init(int shippedVersion);
  void Check(const Callback<void(GCDataUpdateInfoManager*)>& needUpdate, const Callback<void()>& upToDate,
             const Callback<void()>& error);

  int isUpdateVersion();     // the package to download now, or kNoPackage
  bool checkMemorySize();    // if too little storage is free, shows a message and returns true
  void UpdateDataVersion();  // stores the version of the package that was just installed
  int nextUpdateVersion();   // calls UpdateDataVersion, then returns isUpdateVersion
  int getDownloadType() const { return type_; }

 private:
  DataVersionManager();
  void CheckCallback(const HttpResponse& response);
  Ptr<GCDataUpdateInfoManager> local_, server_;
  std::string url_;
  int type_ = kNoPackage;
  Callback<void(GCDataUpdateInfoManager*)> needUpdate_;
  Callback<void()> upToDate_, error_;
};
