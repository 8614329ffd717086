// Photos of other players, kept between runs, and the players whose photos are still to be asked for. The
// database is in memory; its file changes only when it is saved.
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
  int64_t date = 0;  // as the server counts it
  std::string dateText;
  bool loaded = false;
};

class PhotoDB {
 public:
  static PhotoDB& Instance();

  bool getInfo(const std::string& userId, PhotoInfo& info);  // makes the row when there is none
  // Keeps a photo that `PlainPhoto` has made. Bytes that are no picture leave the old one; false then.
  bool setInfoWithImage(const std::string& userId, const PhotoInfo& info, const std::string& image);
  Sprite* getPhoto(const std::string& userId);  // a stand-in picture when there is no photo
  Sprite* getPhoto(const std::string& userId, const Size& size);

  void addUse(const std::string& userId);
  bool isUse(const std::string& userId) const;
  void addConfirmed(const std::string& userId);
  bool isConfirmed(const std::string& userId) const;
  void addUnconfirmed(const std::string& userId);
  void removeUnconfirmed(const std::string& userId);
  bool isUnconfirmed(const std::string& userId) const;
  bool getUnconfirmedList(std::vector<std::string>& userIds) const;  // appends

  int getListCount() const;
  void setListCount(int count);  // drops those that were looked at longest ago
  void clear();                  // for a new game scene
  void clearUser();              // every photo

  void saveDBByThread();  // waits for an earlier save
  void saveDB();          // now

  void notify(const std::string& userId);
  void attach(IUserPhotoObserver* observer) { observers_.attach(observer); }
  void detach(IUserPhotoObserver* observer) { observers_.detach(observer); }

 private:
  PhotoDB();
  ~PhotoDB();  // waits for a save under way
  bool open();
  Texture* textureOf(const std::string& userId, const Image& image);

  sqlite3* database_ = nullptr;
  std::string path_;
  std::vector<std::string> used_, unconfirmed_, confirmed_;
  std::vector<std::string> shown_;  // whose textures were opened
  ObserverList<IUserPhotoObserver> observers_;
  std::atomic<bool> dirty_ = false;
  std::thread saver_;
};
