#pragma once

#include <filesystem>

#include "Synth.h"

bool saveOgg(const Track& track, const std::filesystem::path& file);
