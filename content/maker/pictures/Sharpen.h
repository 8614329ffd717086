#pragma once

#include "Picture.h"

// Enlarges a drawing, with sharp edges.
Picture enlargedDrawing(const Picture& small, int times);
