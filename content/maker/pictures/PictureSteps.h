// The content maker's steps for pictures, number fonts and the list of countries.
#pragma once

#include "Maker.h"
#include "PictureList.h"

bool makePictures(const MakerPaths& paths);     // draws the pictures of content/pictures, icons and flags
bool makeNumberFonts(const MakerPaths& paths);  // draws the number fonts, and copies the fonts for texts
bool makeRegions(const MakerPaths& paths);      // writes the list of the countries that players can choose

// Draws the groups that have changed since they were last drawn.
bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups);

bool addIcons(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
bool addFlags(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
