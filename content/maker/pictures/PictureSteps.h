// The steps of the maker that draw.
#pragma once

#include "Maker.h"
#include "PictureList.h"

bool makePictures(const MakerPaths& paths);     // of content/pictures and of the records in content/data
bool makeNumberFonts(const MakerPaths& paths);  // and the font of all other texts
bool makeRegions(const MakerPaths& paths);      // names and flags of the places a player can choose

// Draws all groups, but not those whose lines were drawn before. For steps with picture lines of their own.
bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups);

// Icons of all records, and pictures that show what a table says.
bool addRecordPictures(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
bool addFlags(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
