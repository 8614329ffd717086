// A counter, where guests order. It works only while the tiles behind it and in front of it are free.
#pragma once

#include "world/FixedObject.h"

class EmpObject;
class GuestObject;

class FixedObjectCounter : public FixedObject {
 public:
  bool init(AreaDelegate* delegate, Area* area, int no, bool fromStorage) override;
  void refresh() override;
  void setIsRunabled(bool runabled) override;

  EmpObject* getEmployee() const { return employee_.get(); }
  Point getEmployeeTileCoordinate() const;
  Point getGuestTileCoordinate() const;  // where a guest stands to order
  void attachGuest(GuestObject* guest);  // adds the guest to the queue
  void detatchGuest(GuestObject* guest);
  bool isGuest() const;  // a guest is ordering
  float waitTimeSecByGuest() const;

 private:
  Point getEmployeePosition() const;
  WeakPtr<EmpObject> employee_;
  std::vector<WeakPtr<GuestObject>> queue_;
};
