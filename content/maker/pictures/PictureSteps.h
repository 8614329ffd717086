// The maker's steps for pictures.
#pragma once

#include "Maker.h"
#include "PictureList.h"

bool makePictures(const MakerPaths& paths);     // draws content/pictures and the records of content/data
bool makeNumberFonts(const MakerPaths& paths);  // also copies the font of all other texts
bool makeRegions(const MakerPaths& paths);      // lists the countries that players can choose

// Draws the groups that have changed, also those of particles and animations.
bool drawGroups(const MakerPaths& paths, std::vector<PictureGroup> groups);

// Adds the icons of all records, and the mini-games' pictures that depend on a table.
bool addRecordPictures(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
bool addFlags(const std::filesystem::path& source, std::vector<PictureGroup>& groups);
