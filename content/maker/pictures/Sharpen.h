#pragma once

#include "Picture.h"

// Returns a drawing `times` times as wide and as high, with sharp edges.
Picture enlargedDrawing(const Picture& small, int times);
