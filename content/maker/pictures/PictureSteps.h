// The maker's steps for pictures.
#pragma once

#include "Maker.h"
#include "PictureList.h"

bool makePictures(const MakerPaths& paths);     // with icons and flags
bool makeNumberFonts(const MakerPaths& paths);  // and the fonts for other texts
bool makeRegions(const MakerPaths& paths);      // the countries that players can choose

// Draws the groups that have changed since they were last drawn.
bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups);

// Adds icons and some pictures of mini-games.
bool addRecordPictures(const std::filesystem::path& source, std::vector<PictureGroup>& groups);

bool addFlags(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
