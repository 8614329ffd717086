// The photo that players give of themselves: a small square JPEG, whatever the device's album or camera
// gives.
#pragma once

#include <string>

// The middle of the picture in the size the pages show; empty when the bytes are no picture.
std::string PhotoForUpload(const std::string& picture);
