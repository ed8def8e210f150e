// Glyphs and pictures as the graphics card needs them: drawn for exactly the size in which they are seen, so
// that they are sharp, and side by side in one texture, so that they are drawn together.
#pragma once
#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/render/Bitmap.h"
#include "engine/render/Gl.h"
#include "engine/render/Pictures.h"

namespace engine {

class SpriteCache {
 public:
  struct Sprite {
    Vec2 low, high;   // in the texture, 0 to 1
    IVec2 size{0};    // in pixels
    IVec2 corner{0};  // the lower left pixel: from the pen, or from the picture's own corner
  };
  // The settings of all caches: Run::Get<SpriteCache::Settings>().
  struct Settings {
    int halvings = 0;  // of the sizes of pictures, for coarser ones; letters stay sharp
  };
  SpriteCache();

  // Null when the texture is full: draw what uses it, then Clear. `quarter` moves the glyph right by quarters
  // of a pixel.
  const Sprite* FindGlyph(int font, uint32_t index, float size, float outline, int quarter);
  // `edge` is the width of a sticker's white edge in pixels.
  const Sprite* FindPicture(PictureId id, IVec2 pixels, float edge);
  // Makes room; `larger` when one frame needs more than the texture holds.
  void Clear(bool larger);

  // Too large to share a texture.
  static bool IsLarge(IVec2 pixels) { return pixels.x > 512 || pixels.y > 512; }
  const gl::Texture& LargePicture(PictureId id);

  const gl::Texture& Texture() const { return texture_; }
  // A spot that is white all round: shapes are pictures of it.
  Vec2 White() const { return Vec2(1.5f) / Vec2(texture_.Size()); }

 private:
  struct Large {
    gl::Texture texture;
    uint32_t version;
  };
  std::optional<Sprite> Add(const Bitmap& image, IVec2 corner);
  std::optional<IVec2> FindRoom(IVec2 size);

  gl::Texture texture_;
  std::unordered_map<uint64_t, Sprite> glyphs_, pictures_;
  std::unordered_map<PictureId, Large> large_;
  // Images stand on shelves as high as the first of them.
  struct Shelf {
    int y, height, used;
  };
  std::vector<Shelf> shelves_;
};

}  // namespace engine
