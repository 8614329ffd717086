#pragma once

#include "Picture.h"

// Returns an enlarged copy of a drawing, `times` times as wide and as high, with sharp edges.
Picture enlargedDrawing(const Picture& small, int times);
