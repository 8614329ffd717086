// Stores players' photos. New photos are only in memory until `saveDB` writes them to a file.
#pragma once

#include <atomic>
#include <string>
#include <thread>
#include <vector>

#include "data/ObserverList.h"
#include "engine/base/Geometry.h"

class Image;
class Sprite;
class Texture;
struct sqlite3;

class IUserPhotoObserver {
 public:
  virtual ~IUserPhotoObserver() = default;
  virtual void onUserPhotoUpdate(const std::string& userId) = 0;
};

struct PhotoInfo {
  int64_t date = 0;      // set by `getInfo`
  std::string dateText;  // `setInfoWithImage` stores this, not `date`
  bool loaded = false;
};

class PhotoDB {
 public:
  static PhotoDB& Instance();

  bool getInfo(const std::string& userId, PhotoInfo& info);
  // Stores a photo. Returns false if `image` is not a picture, or has a side longer than `kLongestShrunkSide`
  // (data/Photo.h).
  bool setInfoWithImage(const std::string& userId, const PhotoInfo& info, const std::string& image);
  Sprite* getPhoto(const std::string& userId);  // a placeholder when there is no photo
  Sprite* getPhoto(const std::string& userId, const Size& size);

  // Call `addUse` for each player whose photo is to be shown.
  void addUse(const std::string& userId);
  bool isUse(const std::string& userId) const;
  void addConfirmed(const std::string& userId);
  bool isConfirmed(const std::string& userId) const;
  void addUnconfirmed(const std::string& userId);
  void removeUnconfirmed(const std::string& userId);
  bool isUnconfirmed(const std::string& userId) const;
  bool getUnconfirmedList(std::vector<std::string>& userIds) const;  // appends to `userIds`

  int getListCount() const;
  void setListCount(int count);  // keeps only the `count` photos that were used last
  void clear();                  // removes the observers, and photos long unused if there are too many
  void clearUser();              // deletes all photos

  void saveDBByThread();
  void saveDB();

  void notify(const std::string& userId);
  void attach(IUserPhotoObserver* observer) { observers_.attach(observer); }
  void detach(IUserPhotoObserver* observer) { observers_.detach(observer); }

 private:
  PhotoDB();
  ~PhotoDB();
  bool open();
  Texture* textureOf(const std::string& userId, const Image& image);

  sqlite3* database_ = nullptr;
  std::string path_;
  std::vector<std::string> used_, unconfirmed_, confirmed_;
  std::vector<std::string> shown_;  // players whose photos have textures
  ObserverList<IUserPhotoObserver> observers_;
  std::atomic<bool> dirty_ = false;
  std::thread saver_;
};
