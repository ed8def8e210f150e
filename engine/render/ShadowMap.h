// Shadows: whatever lies behind what the sun sees is in the shade. Things that stand still are drawn again
// only when the sun or the eye has moved on. What moves is added to them in each picture, or from afar in
// each third while nothing moves fast.
#pragma once
#include "engine/render/InstanceDrawer.h"
#include "engine/render/PicturePart.h"
#include "engine/render/Shaders.h"

namespace engine {

class ShadowMap {
 public:
  // Whether what moves throws its shadows together with all the rest, by itself as well, or not at all.
  enum class Lively : uint8_t { Together, Apart, StillOnly };
  struct Options {
    int size = 1024;  // of the map's side, in pixels
    uint32_t layers = ~0u;
    float detail = 1;
    Lively lively = Lively::Together;
    // Between its pixels. A plain picture has about as many, and a software renderer reads them four times as
    // fast without.
    bool isSmooth = true;
  };
  // `world` is the same in all calls.
  void Draw(Shaders& shaders, const RenderWorld& world, const Eye& eye, float aspect, Vec3 sunDirection,
            const Options& options);

  // All of them as of the last Draw.
  const Mat4& ToMap() const { return toMap_; }  // from the world to 0 to 1
  // The way along the ground that the sun sees as that many units to its right and upwards.
  Vec3 OnGround(Vec2 units) const;
  float UnitsAcross() const { return across_; }
  const gl::Texture& Map() const { return (hasLively_ ? whole_ : still_).Depth(); }
  // Only the shadows of what moves, after those were drawn apart.
  const gl::Texture& LivelyMap() const { return lively_.Depth(); }
  // The parts of the eye's picture, from 0 to 1, in which shadows of what moves may lie.
  std::vector<Rect> LivelyParts(const RenderWorld& world, const Eye& eye, float aspect) const;
  // Whether something has leapt out of its shadow since the last picture.
  bool HasLeapt() const { return hasLeapt_; }

 private:
  // Looks from the sun at the part of the world that the eye sees. False when the old view still serves.
  bool Fit(const Eye& eye, float aspect, Vec3 sunDirection, int size);
  void DrawInto(gl::Framebuffer& target, InstanceDrawer& casters);
  // The part of the map that shows all these boxes.
  PicturePart PartOf(const std::vector<RenderWorld::Change>& changes) const;
  // Whether something has moved out of its shadow since that was drawn, and would stand in it now.
  bool IsShadowLeft(const RenderWorld& world) const;
  void RememberPlaces(const RenderWorld& world);

  gl::Framebuffer still_, whole_, lively_;
  InstanceDrawer stillCasters_, livelyCasters_;
  Mat4 toMap_{1}, toClip_{1}, toSun_{1};
  Vec3 sun_{0};
  Bounds area_;  // as the sun sees it
  float across_ = 1;
  bool hasLively_ = false;
  bool hasLeapt_ = false;
  bool isApart_ = false;
  int livelyAge_ = 0;                                // in pictures
  std::vector<std::pair<uint32_t, Vec3>> livelyAt_;  // the places of larger things, as the map shows them
  uint32_t version_ = 0;                             // of the world, as the map of still things shows it
};

}  // namespace engine
