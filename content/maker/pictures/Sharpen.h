#pragma once

#include "Picture.h"

// Two or four times as large, with edges as clear as in the small one: for drawings, not for photographs.
Picture enlargedDrawing(const Picture& small, int times);
