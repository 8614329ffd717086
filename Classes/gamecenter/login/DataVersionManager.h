// Which data packages are behind, and in which order they come.
#pragma once

#include <json/json.h>

#include <array>
#include <string>

#include "engine/scene/Node.h"
#include "engine/services/Http.h"

// The packages in the order in which they are fetched.
enum DataPackage { kNoPackage, kFixedImages, kFluidImages, kDesignData, kTexts, kPackageEnd };

struct GCDataUpdateInfo {
  int size = 0;
  int version = 0;
  std::string url;  // of the archive
};

// The four packages as the device holds them, or as the server offers them.
class GCDataUpdateInfoManager : public Node {
 public:
  static GCDataUpdateInfoManager* create();
  void setDataUpdateInfo(const Json::Value& list);
  GCDataUpdateInfo getDataUpdateInfo(int type) const;  // an empty one for an unknown type
  void changeData(int type, const GCDataUpdateInfo& package);
  void saveData(int type) const;
  void saveData() const;
  static void forgetData(int type);  // the device holds none any more but the shipped one
  void loadData(int shippedVersion);
  // The first package to fetch, or none; `moved`: the player has come from another server.
  int getFirstBehind(const GCDataUpdateInfoManager& server, bool moved) const;
  static std::string getDirectory(int type);  // below "files/"; empty for an unknown type

 private:
  std::array<GCDataUpdateInfo, kPackageEnd> packages_;
};

class DataVersionManager : public Ref {
 public:
  static DataVersionManager& Instance();
  void Init(int shippedVersion);
  // One of the three is called, unless the device lacks room: then a popup ends the road.
  void Check(const Callback<void(GCDataUpdateInfoManager*)>& needUpdate, const Callback<void()>& upToDate,
             const Callback<void()>& error);

  int isUpdateVersion();     // compares, and answers the package to fetch now; 0 for none
  bool checkMemorySize();    // true: no room, and the player has been told
  void UpdateDataVersion();  // the package under way is installed
  int nextUpdateVersion();   // notes that, and answers the next one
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
