/*
 * Draws glyphs and pictures on first request, packs them into one shared texture and remembers
 * where each lies. A request looks up its key; if that is unknown, the image is made, given room
 * on a shelf by FindRoom and uploaded by Add. Once no room is left the caller gets null and must
 * draw what it has before Clear, which makes all earlier sprite pointers and places invalid.
 * Pictures too large for sharing have textures of their own, which Clear leaves alone.
 */
#include "engine/render/SpriteCache.h"

#include "engine/core/Run.h"
#include "engine/render/Font.h"
#include "engine/render/Sticker.h"

namespace engine {
namespace {

constexpr int kSide = 2048, kLargestSide = 4096;

// Everything is drawn with colours that their alpha has already been applied to: only those can be smoothed.
Bitmap Premultiplied(Bitmap image) {
  for (size_t i = 0; i < image.pixels.size(); i += 4) {
    const int alpha = image.pixels[i + 3];
    for (size_t c = i; c < i + 3; ++c)
      image.pixels[c] = static_cast<uint8_t>((image.pixels[c] * alpha + 127) / 255);
  }
  return image;
}

// Sizes and widths are told apart by quarters of a pixel.
uint64_t Quarters(float pixels) { return static_cast<uint64_t>(std::lround(pixels * 4)); }

}  // namespace

SpriteCache::SpriteCache() { Clear(false); }

void SpriteCache::Clear(bool larger) {
  // The texture never shrinks: after one larger Clear, Clear(false) keeps the 4096.
  const int side = larger ? kLargestSide : std::max(texture_.Size().x, kSide);
  if (side != texture_.Size().x) texture_ = gl::Texture(IVec2(side), gl::Format::Rgba8);
  glyphs_.clear();
  pictures_.clear();
  const std::vector<uint8_t> white(4 * 4 * 4, 255);
  texture_.Update({0, 0}, {4, 4}, white.data());
  // The white spot takes the first shelf, so nothing is laid over it and shelves_.back() always
  // exists.
  shelves_ = {{0, 4, 4}};
}

const SpriteCache::Sprite* SpriteCache::FindGlyph(int font, uint32_t index, float size, float outline,
                                                  int quarter) {
  // Each part has its own bits: 20 for the index, 4 each for font and quarter, 20 for the size and
  // the rest for the outline. A size of 12.5 is stored as 50.
  const uint64_t key =
      index | uint64_t(font) << 20 | uint64_t(quarter) << 24 | Quarters(size) << 28 | Quarters(outline) << 48;
  if (const auto known = glyphs_.find(key); known != glyphs_.end()) return &known->second;

  const GlyphImage glyph =
      Run::Get<Fonts>().Draw(font, index, float(Quarters(size)) / 4, outline, float(quarter) / 4);
  // A glyph without pixels is remembered as an empty sprite, since null would mean a full texture.
  if (glyph.coverage.empty()) return &glyphs_.emplace(key, Sprite()).first->second;
  Bitmap image{glyph.size, std::vector<uint8_t>(glyph.coverage.size() * 4)};
  for (size_t i = 0; i < glyph.coverage.size(); ++i) std::fill_n(&image.pixels[i * 4], 4, glyph.coverage[i]);
  const std::optional<Sprite> sprite = Add(image, glyph.corner);
  return sprite ? &glyphs_.emplace(key, *sprite).first->second : nullptr;
}

const SpriteCache::Sprite* SpriteCache::FindPicture(PictureId id, IVec2 pixels, float edge) {
  const Pictures::Picture& picture = Run::Get<Pictures>().Get(id);
  // Width and height have 10 bits each, so both must stay below 1024. A new version makes a new
  // key; the old image keeps its room until Clear.
  const uint64_t key = uint64_t(id) | uint64_t(pixels.x) << 20 | uint64_t(pixels.y) << 30 |
                       uint64_t(picture.version & 0xFFF) << 40 | Quarters(edge) << 52;
  if (const auto known = pictures_.find(key); known != pictures_.end()) return &known->second;

  Bitmap image = Resize(picture.image, pixels);
  if (picture.sticker) image = MakeSticker(image, edge);
  // A sticker outgrows its picture evenly: 64 pixels that became 90 give a corner of -13.
  const std::optional<Sprite> sprite = Add(Premultiplied(std::move(image)), (pixels - image.size) / 2);
  return sprite ? &pictures_.emplace(key, *sprite).first->second : nullptr;
}

const gl::Texture& SpriteCache::LargePicture(PictureId id) {
  const Pictures::Picture& picture = Run::Get<Pictures>().Get(id);
  Large& large = large_[id];
  if (!large.texture || large.version != picture.version) {
    large = {gl::Texture(Premultiplied(picture.image), true), picture.version};
  }
  return large.texture;
}

std::optional<IVec2> SpriteCache::FindRoom(IVec2 size) {
  const int side = texture_.Size().x;
  for (Shelf& shelf : shelves_) {
    // A shelf 40 high takes images from 30 to 40 high; lower ones would waste too much of it.
    if (size.y > shelf.height || size.y * 4 < shelf.height * 3 || shelf.used + size.x > side) continue;
    shelf.used += size.x;
    return IVec2(shelf.used - size.x, shelf.y);
  }
  const int y = shelves_.back().y + shelves_.back().height;
  if (y + size.y > side || size.x > side) return std::nullopt;
  shelves_.push_back({y, size.y, size.x});
  return IVec2(0, y);
}

std::optional<SpriteCache::Sprite> SpriteCache::Add(const Bitmap& image, IVec2 corner) {
  // An empty rim keeps neighbours from shining in when the image is turned or stretched.
  const IVec2 size = image.size + 2;
  const std::optional<IVec2> room = FindRoom(size);
  if (!room) return std::nullopt;
  std::vector<uint8_t> rimmed(size_t(size.x) * size_t(size.y) * 4);
  for (int y = 0; y < image.size.y; ++y) {
    std::copy_n(&image.pixels[size_t(y) * size_t(image.size.x) * 4], size_t(image.size.x) * 4,
                &rimmed[(size_t(y + 1) * size_t(size.x) + 1) * 4]);
  }
  // The rim is uploaded too, because Clear doesn't wipe what lay here before.
  texture_.Update(*room, size, rimmed.data());
  const auto side = static_cast<float>(texture_.Size().x);
  const Vec2 low = Vec2(*room + 1) / side;
  return Sprite{low, low + Vec2(image.size) / side, image.size, corner};
}

}  // namespace engine
