// The steps of the maker that draw.
#pragma once

#include "Maker.h"
#include "PictureList.h"

bool makePictures(const MakerPaths& paths);     // content/pictures/*.txt
bool makeIcons(const MakerPaths& paths);        // of the records in content/data/*.tsv
bool makeNumberFonts(const MakerPaths& paths);  // and the font of all other texts

// Draws all groups, but not those whose lines were drawn before. For steps with picture lines of their own.
bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups);
