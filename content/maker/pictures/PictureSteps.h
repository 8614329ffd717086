// The steps of the maker that draw.
#pragma once

#include "Maker.h"
#include "PictureList.h"

bool makePictures(const MakerPaths& paths);     // of content/pictures and of the records in content/data
bool makeNumberFonts(const MakerPaths& paths);  // also copies the font of all other texts
bool makeRegions(const MakerPaths& paths);      // names and flags of the places a player can choose

// Draws the groups that have changed. Steps with picture lines of their own call it too.
bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups);

// The icons of all records, and the mini-games' pictures that depend on a table.
bool addRecordPictures(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
bool addFlags(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
