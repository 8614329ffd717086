// Players' photos.
#pragma once

#include <string>

#include "data/PhotoDB.h"
#include "engine/graphics/Sprite.h"

// A picture that is stretched to the node's size.
class Photo : public Node {
 public:
  using Node::init;
  bool init(const std::string& name, Sprite* picture, const Size& size);
  void setContentSize(const Size& size) override;
  virtual void setImage(Sprite* picture);

 private:
  void fill();
  Ptr<Sprite> picture_;
};

// The photo of a player. Shows a new photo as soon as PhotoDB has it.
class UserPhoto : public Photo, public IUserPhotoObserver {
 public:
  static UserPhoto* create(const std::string& userId);  // in the photo's own size
  static UserPhoto* create(const std::string& userId, const Size& size);
  // The photo in a frame, with the nickname below.
  static Sprite* createWithTable(const std::string& userId, const std::string& nickname);

  UserPhoto() { PhotoDB::Instance().attach(this); }
  ~UserPhoto() override { PhotoDB::Instance().detach(this); }
  using Photo::init;
  virtual bool init(const std::string& userId);
  virtual bool initWithSize(const std::string& userId, const Size& size);
  void onUserPhotoUpdate(const std::string& userId) override;
};
