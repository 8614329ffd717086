// What the profile tab and the mini profile both show: photo, nickname, numbers of friends and so on.
#pragma once

#include "gamecenter/requests/GCRecords.h"
#include "gamecenter/widgets/GCPhoto.h"

class GCProfileCard : public Node {
 public:
  static GCProfileCard* Card(const GCProfileInfo& profile);
  bool Init(const GCProfileInfo& profile);
  Texture* GetPhotoTexture() const { return photo_->GetPhotoTexture(); }
  void Trans(Node* sender);

 private:
  void addCounts(const char* table, float y, const std::vector<std::pair<int, std::string>>& rows);
  std::string comment_;
  Ptr<GCPhoto> photo_;
};

// The picture of a country's flag.
std::string getNationFileName(int nation);
