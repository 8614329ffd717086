// Link the game account to Facebook or to the platform's game service, or take the link off (flag).
#pragma once

class Layer;

struct GCFacebookLoginLayer {
  static ::Layer* Layer(bool unlink);
};
struct GCGameCenterLogin {
  static ::Layer* Layer(bool unlink);
};
