#pragma once

#include "Picture.h"

// Enlarges a drawing by the factor `times`, with sharp edges.
Picture enlargedDrawing(const Picture& small, int times);
