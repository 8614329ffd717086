// The counter, where guests order. It can be used while there is room behind it and before it.
#pragma once

#include "world/FixedObject.h"

class EmpObject;
class GuestObject;

class FixedObjectCounter : public FixedObject {
 public:
  EmpObject* getEmployee() const;
  Point getGuestTileCoordinate() const;  // where guests stand
  void attachGuest(GuestObject* guest);  // joins the queue
  void detatchGuest(GuestObject* guest);
  void clearGuest();
  bool isGuest() const;  // somebody is ordering
  float waitTimeSecByGuest() const;
};
