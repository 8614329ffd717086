// Pictures that are wanted soon.
#pragma once

#include <string>

// Opens the picture beside the main thread; the TextureCache takes it when it is asked for that path.
void preparePicture(const std::string& path);
