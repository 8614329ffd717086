// Named pictures cut out of sheets.
//
// A sheet is a property list beside its texture:
//   scale    pixels per point (1 when missing)
//   texture  file beside the list; when missing: the list's name with the ending "pvr.ccz" or "png"
//   frames   by name, each with these values in pixels:
//              rect    "x y w h", the frame's place in the texture, from the upper left
//            A trimmed frame, whose transparent border was cut off, also has:
//              size    "w h", the size of the untrimmed picture
//              offset  "x y", the trimmed picture's place in the untrimmed one, from the upper left
#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/graphics/Texture.h"

class SpriteFrame : public Ref {
 public:
  static SpriteFrame* create(Texture* texture);                      // the whole texture
  static SpriteFrame* create(Texture* texture, const Rect& pixels);  // a part, measured from the upper left
  bool init() { return true; }

  Size getSize() const;  // size of the untrimmed picture, in points
  // Where the trimmed picture lies in the untrimmed one, in points from the lower left.
  Rect getBox() const;
  Texture* getTexture() const { return texture; }

  std::string name;
  Ptr<Texture> texture;
  Rect rect;                 // place in the texture: pixels from the upper left
  float untrimmedWidth = 0;  // pixels
  float untrimmedHeight = 0;
  Point offset;  // the trimmed picture's place in the untrimmed one: pixels from the upper left
  float pixelsPerPoint = 1;
};

// Finds a frame by its name, whichever sheet it is in. The sheet must have been added before; call `remove`
// as often as `add`.
class SpriteFrameCache {
 public:
  static constexpr size_t kMaxIdle = 64 << 20;  // bytes of unused pictures that may stay loaded

  static SpriteFrameCache& instance();
  void prepare(const std::string& plist) const;  // begins to read the sheet's picture on another thread
  bool add(const std::string& plist);            // false when it cannot be read
  bool add(const std::string& plist, const std::string& texture);  // `texture`: path of the sheet's picture
  void remove(const std::string& plist);
  SpriteFrame* get(const std::string& name) const;  // null when no loaded sheet has the frame
  bool has(const std::string& name) const { return names_.count(name) > 0; }
  bool isLoaded(const std::string& plist) const;
  void removeUnused();      // removes all sheets of which no frame is in use, however often they were added
  void dropIdlePictures();  // called by Director once a frame
  void clear();

 private:
  using Frames = std::map<std::string, Ptr<SpriteFrame>>;
  struct Sheet {
    int users = 0;
    bool named = false;  // its frames are in `names_`
    unsigned used = 0;   // the value of `now_` when the sheet was last in use
    std::string texturePath;
    Ptr<Texture> texture;  // null while the picture is not loaded
    Frames frames;
    bool isHeld() const;
  };
  struct Named {
    Sheet* sheet;
    SpriteFrame* frame;
  };
  static bool read(const std::string& plist, Sheet& sheet);
  bool bringBack(Sheet& sheet) const;
  void name(Sheet& sheet);
  void unname(Sheet& sheet);
  std::unordered_map<std::string, Sheet> sheets_;
  std::unordered_map<std::string, std::vector<Named>> names_;
  mutable bool grown_ = false;  // a sheet or picture was read since the last dropIdlePictures
  unsigned now_ = 0;
};
