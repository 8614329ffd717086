// What a player tells about himself, as it stands on the profile tab and on the mini profile: photo,
// nickname, comment, flag, sex and age, place, visitors and friends. Its origin is the middle of the screen.
#pragma once

#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCPhoto.h"

class GCProfileCard : public Node {
 public:
  // `place`: of the line that says where the player lives. `firstAge`: of somebody born this year.
  static GCProfileCard* Card(const GCProfileInfo& profile, const Point& place, int firstAge);
  bool Init(const GCProfileInfo& profile, const Point& place, int firstAge);
  Texture* GetPhotoTexture() const { return photo_->GetPhotoTexture(); }
  void Trans(Node* sender);

 private:
  void addCounts(const char* table, float y, const std::vector<std::pair<int, std::string>>& rows);
  std::string comment_;
  Ptr<GCPhoto> photo_;
};

// "028.png" for a place's number.
std::string getNationFileName(int nation);
