// Decoded pictures, textures (pictures in the graphics memory), and a cache of textures.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class TexturePage;
struct SDL_Rect;
struct SDL_Texture;

// A decoded picture: rows of RGBA pixels from the top, with colours already multiplied by alpha. Safe on any
// thread.
struct Pixels {
  static constexpr int kMaxSide = 8192;
  // Reads a PNG, a JPEG or a zlib-packed PVR container. Empty when damaged or longer than `longestSide`.
  static Pixels read(const std::string& bytes, int longestSide = kMaxSide);
  std::string toJpeg() const;  // on a white background; empty when it fails
  bool isEmpty() const { return pixels.empty(); }

  int width = 0;
  int height = 0;
  float pixelsPerPoint = 1;
  std::vector<uint8_t> pixels;
};

// Pixels as a counted object, for the main thread only.
class Image : public Ref, public Pixels {
 public:
  static Image* create(const std::string& bytes, int longestSide = kMaxSide);
  static Image* createFromFile(const std::string& path);
  static Image* createFromPixels(int width, int height, std::vector<uint8_t> premultiplied);
  bool init(Pixels&& decoded);

  // Whether PVR textures count as premultiplied when their header does not say so.
  static void setPackedPremultiplied(bool premultiplied);
};

class Texture : public Ref {
 public:
  static Texture* create(const Image& image);
  Texture();
  ~Texture() override;
  bool init(const Image& image);

  Size getSize() const;  // points
  int getPixelWidth() const { return width_; }
  int getPixelHeight() const { return height_; }
  size_t getByteCount() const { return static_cast<size_t>(width_) * static_cast<size_t>(height_) * 4; }
  float getPixelsPerPoint() const { return pixelsPerPoint_; }
  void setPixelsPerPoint(float scale) { pixelsPerPoint_ = scale; }
  SDL_Texture* getDevice() const;    // SDL's texture, which several textures may share; null without a window
  bool isSolid(int x, int y) const;  // false where the picture is transparent; (0, 0) is the upper left

 private:
  friend class RenderTarget;
  friend class Renderer;
  friend class TexturePage;
  bool initTarget(int width, int height, float pixelsPerPoint);
  bool createPage(int access);
  SDL_Rect getPlaceOnPage() const;
  void moveTo(TexturePage* page, int left, int top);
  void fillMask(const uint8_t* pixels) const;
  void readMask() const;
  Ptr<TexturePage> page_;   // null when made without a window
  int left_ = 0, top_ = 0;  // place on the page
  unsigned drawnFrame_ = 0;
  int width_ = 0, height_ = 0;
  float pixelsPerPoint_ = 1;
  mutable std::vector<bool> mask_;
};

// Finds textures by a key: a file path, or a text that the caller chooses.
class TextureCache {
 public:
  static TextureCache& instance();
  void prepare(const std::string& path);                     // begins to read the picture on another thread
  Texture* add(const std::string& path);                     // loaded once; null when it cannot be read
  Texture* add(const std::string& key, const Image& image);  // replaces what the key held
  Texture* get(const std::string& key) const;                // null for an unknown key
  void remove(const std::string& key);
  void remove(Texture* texture);
  void removeUnused();  // removes the textures that only the cache holds
  void removeUnused(const Texture* texture);
  void clear();

 private:
  std::unordered_map<std::string, Ptr<Texture>> textures_;
};
