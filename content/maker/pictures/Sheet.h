// Packs many pictures into one texture and writes it with the list of its frames.
#pragma once

#include <string>
#include <vector>

#include "Picture.h"

struct Frame {
  std::string name;
  Picture picture;
};

// Copies the area `cutOuts[i]` of each frame to one page. `places[i]` receives the area's place on
// the page: its left edge as `width` and its top edge as `height`, in pixels.
Picture packPage(const std::vector<Frame>& frames, const std::vector<Picture::Area>& cutOuts,
                 std::vector<Size>& places);

// Saves the list of the frames as NAME.plist, and the texture with their pictures as NAME.pvr.ccz beside it.
bool saveSheet(const std::vector<Frame>& frames, const std::filesystem::path& plist);
