// Points of the visible screen, for placing the parts of a page. All are zero until Init.
#pragma once

#include "engine/base/Geometry.h"

class DimHelper {
 public:
  static DimHelper& Instance();
  static void Init();
  const Point& Center() const { return center_; }
  const Point& CenterTop() const { return centerTop_; }
  const Point& CenterBottom() const { return centerBottom_; }
  const Point& LeftTop() const { return leftTop_; }
  const Point& RightTop() const { return rightTop_; }
  const Rect& ViewRect() const { return view_; }
  static Size ViewSize();

 private:
  Point center_, centerTop_, centerBottom_, leftTop_, rightTop_;
  Rect view_;
};
