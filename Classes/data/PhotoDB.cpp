#include "data/PhotoDB.h"

#include <cstdio>

#include "core/ConfigManager.h"
#include "core/DownFileUtils.h"
#include "core/MyUtil.h"
#include "core/Sqlite.h"
#include "data/Photo.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/graphics/Sprite.h"
#include "platform/PlatformCalls.h"

namespace {

constexpr int kMostPhotos = 5000, kKeptPhotos = 2500;
constexpr size_t kMostTextures = 50;
// `saveDB` copies the database in steps of this many pages. No photo can be read during a step.
constexpr int kPagesAtOnce = 64;

bool has(const std::vector<std::string>& ids, const std::string& id) {
  return std::find(ids.begin(), ids.end(), id) != ids.end();
}
void addOnce(std::vector<std::string>& ids, const std::string& id) {
  if (!has(ids, id)) ids.push_back(id);
}

}  // namespace

PhotoDB& PhotoDB::Instance() {
  static PhotoDB photos;
  return photos;
}

PhotoDB::PhotoDB() : path_(DownFileUtils::Instance().getWritablePath() + "photodb_copy") {
  std::string version = getAppVersionNamePLT();
  bool isOld = !version.empty() && version != ConfigManager::Instance().getPhotoDBVersion();
  if (!isOld && open()) return;
  logLine("PHOTODB : Copy db");
  if (MyUtil::copyFile("client_db/photodb", path_) == 0) ConfigManager::Instance().setPhotoDBVersion(version);
  open();
}

bool PhotoDB::open() {
  sqlite3_close(database_);
  database_ = openInMemory(path_);
  return SqlQuery(database_, "SELECT count(*) FROM photoT").next();
}

PhotoDB::~PhotoDB() {
  if (saver_.joinable()) saver_.join();
  sqlite3_close(database_);
}

bool PhotoDB::getInfo(const std::string& userId, PhotoInfo& info) {
  SqlQuery(database_, "INSERT OR IGNORE INTO photoT (user_id) VALUES (?)").bind(1, userId).run();
  addUse(userId);
  SqlQuery row(database_, "SELECT photo_date, isload FROM photoT WHERE user_id=?");
  bool found = row.bind(1, userId).next();
  if (found) info = {row.number(0), "", row.integer(1) > 0};
  return found;
}

bool PhotoDB::setInfoWithImage(const std::string& userId, const PhotoInfo& info, const std::string& bytes) {
  Image* image = Image::create(bytes, kLongestShrunkSide);
  if (!image) return false;
  SqlQuery(database_,
           "INSERT OR REPLACE INTO photoT (user_id, photo_img, photo_date, isload, used_date) "
           "values (?,?,?,?,datetime(?,'unixepoch'))")
      .bind(1, userId)
      .bindBlob(2, bytes)
      .bind(3, info.dateText)
      .bind(4, int64_t{info.loaded})
      .bind(5, Clock::epochSeconds())
      .run();
  textureOf(userId, *image);
  dirty_ = true;
  removeUnconfirmed(userId);
  addConfirmed(userId);
  notify(userId);
  return true;
}

Sprite* PhotoDB::getPhoto(const std::string& userId) {
  if (userId.empty()) return Sprite::createWithFrame("avatar_nouser.png");
  if (Texture* texture = TextureCache::instance().get(userId)) return Sprite::createWithTexture(texture);
  PhotoInfo info;
  if (getInfo(userId, info) && info.loaded) {
    SqlQuery row(database_, "SELECT photo_img FROM photoT WHERE user_id=?");
    Image* image = row.bind(1, userId).next() ? Image::create(row.blob(0), kLongestShrunkSide) : nullptr;
    if (image) return Sprite::createWithTexture(textureOf(userId, *image));
  }
  return Sprite::createWithFrame("avatar_nophoto.png");
}

// If there are many textures, first removes those that no screen shows.
Texture* PhotoDB::textureOf(const std::string& userId, const Image& image) {
  TextureCache& textures = TextureCache::instance();
  if (shown_.size() >= kMostTextures) {
    std::erase_if(shown_, [&](const std::string& id) {
      const Texture* texture = textures.get(id);
      if (texture && texture->isShared()) return false;
      textures.remove(id);
      return true;
    });
  }
  addOnce(shown_, userId);
  return textures.add(userId, image);
}

Sprite* PhotoDB::getPhoto(const std::string& userId, const Size& size) {
  Sprite* photo = getPhoto(userId);
  if (photo) photo->setContentSize(size);
  return photo;
}

void PhotoDB::addUse(const std::string& userId) {
  SqlQuery(database_, "UPDATE photoT SET used_date=datetime(?,'unixepoch') WHERE user_id=?")
      .bind(1, Clock::epochSeconds())
      .bind(2, userId)
      .run();
  if (userId.empty() || isUse(userId)) return;
  used_.push_back(userId);
  if (!isConfirmed(userId)) addUnconfirmed(userId);
}
bool PhotoDB::isUse(const std::string& userId) const { return has(used_, userId); }
void PhotoDB::addConfirmed(const std::string& userId) { addOnce(confirmed_, userId); }
bool PhotoDB::isConfirmed(const std::string& userId) const { return has(confirmed_, userId); }
void PhotoDB::addUnconfirmed(const std::string& userId) { addOnce(unconfirmed_, userId); }
void PhotoDB::removeUnconfirmed(const std::string& userId) { std::erase(unconfirmed_, userId); }
bool PhotoDB::isUnconfirmed(const std::string& userId) const { return has(unconfirmed_, userId); }

bool PhotoDB::getUnconfirmedList(std::vector<std::string>& userIds) const {
  userIds.insert(userIds.end(), unconfirmed_.begin(), unconfirmed_.end());
  return true;
}

int PhotoDB::getListCount() const {
  SqlQuery count(database_, "SELECT count(*) FROM photoT");
  return count.next() ? count.integer(0) : 0;
}

void PhotoDB::setListCount(int count) {
  int surplus = getListCount() - count;
  if (surplus <= 0) return;
  SqlQuery(database_,
           "DELETE FROM photoT WHERE user_id IN (SELECT user_id from photoT ORDER BY used_date LIMIT ?)")
      .bind(1, int64_t{surplus})
      .run();
}

void PhotoDB::clear() {
  int count = getListCount();
  logLine("PHOTODB : list count is %d.", count);
  if (count >= kMostPhotos) setListCount(kKeptPhotos);
  confirmed_.clear();  // so that the game asks for newer photos
  observers_.clear();
  used_.clear();
  unconfirmed_.clear();
}

void PhotoDB::clearUser() { SqlQuery(database_, "DELETE FROM photoT").run(); }

void PhotoDB::notify(const std::string& userId) {
  std::string id = userId;
  observers_.notify([&](IUserPhotoObserver* observer) { observer->onUserPhotoUpdate(id); });
}

void PhotoDB::saveDBByThread() {
  logLine("PHOTODB : thread Start");
  if (saver_.joinable()) saver_.join();
  saver_ = std::thread(&PhotoDB::saveDB, this);
}

void PhotoDB::saveDB() {
  if (!dirty_ || !database_) return;
  std::string beside = path_ + ".new";
  std::remove(beside.c_str());
  sqlite3* file = nullptr;
  bool good = sqlite3_open(beside.c_str(), &file) == SQLITE_OK;
  for (const char* off : {"PRAGMA journal_mode=OFF", "PRAGMA synchronous=OFF"}) SqlQuery(file, off).run();
  good = good && copyDatabase(file, database_, kPagesAtOnce);
  sqlite3_close(file);
  if (good) std::rename(beside.c_str(), path_.c_str());
}
