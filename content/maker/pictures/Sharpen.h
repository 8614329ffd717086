#pragma once

#include "Picture.h"

// Enlarges a drawing two or four times and keeps its edges sharp.
Picture enlargedDrawing(const Picture& small, int times);
