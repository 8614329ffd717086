// The part that the profile tab and the mini profile share: photo, nickname, comment, flag, sex and age,
// place, numbers of visitors and friends.
#pragma once

#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCPhoto.h"

class GCProfileCard : public Node {
 public:
  // `place`: where the line with the player's country stands. `firstAge`: the age of somebody born this year.
  static GCProfileCard* Card(const GCProfileInfo& profile, const Point& place, int firstAge);
  bool Init(const GCProfileInfo& profile, const Point& place, int firstAge);
  Texture* GetPhotoTexture() const { return photo_->GetPhotoTexture(); }
  void Trans(Node* sender);

 private:
  void addCounts(const char* table, float y, const std::vector<std::pair<int, std::string>>& rows);
  std::string comment_;
  Ptr<GCPhoto> photo_;
};

// Returns the picture name of a country's flag.
std::string getNationFileName(int nation);
