#pragma once

#include "Picture.h"

// Enlarges a drawing two or four times with sharp edges.
Picture enlargedDrawing(const Picture& small, int times);
