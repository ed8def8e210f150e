#include "engine/render/ShadowMap.h"

#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Shaders.h"
#include "engine/render/Terrain.h"

namespace engine {

namespace {

constexpr float kLow = -1, kHigh = 10;  // the heights between which things throw and catch shadows
constexpr float kTurn = 0.0015f;        // radians by which the sun may move on unnoticed
constexpr float kAnchors = 8;           // units from one place to the next that pixels of the map keep to
constexpr float kWalkersStep = 0.035f;  // how far a walker gets from one picture to the next
constexpr int kLongest = 3;             // pictures that shadows of what moves may stay behind
constexpr float kOutOfShadow = 0.1f;    // units that a thing may move before it stands in its own old shadow
constexpr float kSoftEdge = 0.2f;       // units that a shadow may reach beyond what throws it
constexpr float kStride = 2;            // units of a shadow's way that are looked at together
constexpr float kRoofs = 6;             // no higher thing catches a shadow that anybody would miss
constexpr float kBird = 0.6f;           // what isn't larger may stand there: nobody sees that

// Shaders read the nearest pixel of it from now on.
void MakeSharp(const gl::Texture& map) {
  map.Bind(Shaders::Own);
  for (const GLenum filter : {GL_TEXTURE_MAG_FILTER, GL_TEXTURE_MIN_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
}

// What the eye sees between the two heights, as the sun sees it.
Bounds SeenFrom(const Eye& eye, float aspect, const Mat4& toSun) {
  // Whoever stands on the ground and looks at the horizon gets no shadows there.
  const float reach = std::min(std::max(eye.position.y * 6, 50.f), eye.farthest);
  Bounds box{Vec3(1e9f), Vec3(-1e9f)};
  for (Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
    const Ray ray = eye.Through(corner, aspect);
    float from = 0, to = reach;
    if (ray.direction.y < -1e-3f) {
      from = std::clamp((kHigh - ray.origin.y) / ray.direction.y, 0.f, to);
      to = std::clamp((kLow - ray.origin.y) / ray.direction.y, 0.f, to);
    }
    for (float distance : {from, to})
      box = box.With(Vec3(toSun * Vec4(ray.origin + ray.direction * distance, 1)));
  }
  return box;
}

}  // namespace

bool ShadowMap::Fit(const Eye& eye, float aspect, Vec3 sunDirection, int size) {
  const bool turned = glm::distance(sunDirection, sun_) > kTurn;
  if (turned) {
    const Vec3 up = std::abs(sunDirection.y) > 0.99f ? Vec3(0, 0, 1) : Vec3(0, 1, 0);
    sun_ = sunDirection;
    toSun_ = glm::lookAtLH(Vec3(0), -sunDirection, up);
  }
  const Bounds seen = SeenFrom(eye, aspect, toSun_);
  const float needed = std::max(seen.Size().x, seen.Size().y);
  if (!turned && area_.Contains(seen.min) && area_.Contains(seen.max) && needed > across_ * 0.6f)
    return false;

  // A little more than is seen, so that the map serves for a while when the eye moves.
  if (!turned || needed > across_ || needed < across_ * 0.75f) across_ = needed * 1.15f;
  // The map's pixels keep their places on the ground as the sun turns, or the edges of all shadows would
  // twitch.
  const float pixel = across_ / float(size);
  const Vec3 middle = glm::round(Vec3(glm::inverse(toSun_) * Vec4(seen.Center(), 1)) / kAnchors) * kAnchors;
  const Vec2 anchor(toSun_ * Vec4(middle.x, 0, middle.z, 1));
  const Vec2 corner = anchor + glm::round((Vec2(seen.Center()) - across_ / 2 - anchor) / pixel) * pixel;
  area_ = {Vec3(corner, seen.min.z - across_ * 0.2f), Vec3(corner + across_, seen.max.z + across_ * 0.2f)};
  // What stands between the sun and the picture throws its shadow into it, however far away.
  const float slant = (kHigh - kLow) / std::max(sun_.y, 0.15f);
  toClip_ =
      glm::orthoLH_NO(area_.min.x, area_.max.x, area_.min.y, area_.max.y, area_.min.z - slant, area_.max.z) *
      toSun_;
  toMap_ = glm::translate(Mat4(1), Vec3(0.5f)) * glm::scale(Mat4(1), Vec3(0.5f)) * toClip_;
  return true;
}

void ShadowMap::Draw(Shaders& shaders, const RenderWorld& world, const Eye& eye, float aspect,
                     Vec3 sunDirection, const Options& options) {
  const auto makeRoom = [&](gl::Framebuffer& map, bool isSmooth = true) {
    if (map.Size().x == options.size) return;
    map = gl::Framebuffer(IVec2(options.size), {}, gl::Format::DepthCompared);
    if (!isSmooth) MakeSharp(map.Depth());
  };
  makeRoom(still_, options.isSmooth);
  const bool moved = Fit(eye, aspect, sunDirection, options.size);
  shaders.Use("shadow").Set("toMap", toClip_);
  const bool isNew = moved || version_ != world.version_;
  if (isNew) {
    const auto changes = world.ChangesSince(std::exchange(version_, world.version_));
    const PicturePart all{IVec2(0), still_.Size()}, part = moved || !changes ? all : PartOf(*changes);
    if (!part.IsEmpty()) {
      stillCasters_.Gather(world, part.Of(toClip_, still_.Size()), eye,
                           {InstanceDrawer::Which::Still, options.layers, options.detail, true});
      const OnlyPart only(part);
      still_.Bind();
      glClear(GL_DEPTH_BUFFER_BIT);
      DrawInto(still_, stillCasters_);
    }
  }
  if (options.lively == Lively::StillOnly) return;
  // From afar, a walker needs several pictures to get on by one pixel of the map.
  const int lasts = std::clamp(int(std::round(across_ / float(options.size) / kWalkersStep)), 1, kLongest);
  hasLeapt_ = IsShadowLeft(world);
  const bool isApart = options.lively == Lively::Apart;
  if (++livelyAge_ < lasts && !isNew && !hasLeapt_ && isApart == isApart_) return;
  isApart_ = isApart;
  livelyAge_ = 0;
  RememberPlaces(world);
  livelyCasters_.Gather(world, toClip_, eye,
                        {InstanceDrawer::Which::Lively, options.layers, options.detail, true});
  hasLively_ = livelyCasters_.Count() > 0;
  if (hasLively_) {
    makeRoom(whole_, options.isSmooth);
    still_.CopyTo(whole_, true);
    DrawInto(whole_, livelyCasters_);
  }
  if (isApart) {
    makeRoom(lively_);
    lively_.Clear();
    DrawInto(lively_, livelyCasters_);
  }
}

PicturePart ShadowMap::PartOf(const std::vector<RenderWorld::Change>& changes) const {
  const IVec2 size = still_.Size();
  PicturePart part{size, IVec2(0)};
  for (const auto& [box, isSoft] : changes) {
    const Vec3 half = box.Size() / 2.f;
    const Vec2 middle(toMap_ * Vec4(box.Center(), 1));
    const Vec2 reach = glm::abs(Vec2(toMap_[0])) * half.x + glm::abs(Vec2(toMap_[1])) * half.y +
                       glm::abs(Vec2(toMap_[2])) * half.z;
    part = part.With({IVec2((middle - reach) * Vec2(size)) - 1, IVec2((middle + reach) * Vec2(size)) + 2});
  }
  return {glm::max(part.low, IVec2(0)), glm::min(part.high, size)};
}

Vec3 ShadowMap::OnGround(Vec2 units) const {
  if (!still_) return Vec3(0);
  const glm::mat2 groundToMap{Vec2(toMap_[0]), Vec2(toMap_[2])};
  const Vec2 way = glm::inverse(groundToMap) * (units / across_);
  return Vec3(way.x, 0, way.y);
}

std::vector<Rect> ShadowMap::LivelyParts(const RenderWorld& world, const Eye& eye, float aspect) const {
  std::vector<Rect> parts;
  const Frustum map(toClip_);
  const float slant = 1 / std::max(sun_.y, 0.15f);
  for (const uint32_t index : world.lively_) {
    if (!world.slots_[index].castsShadow || !map.Sees(world.spheres_[index])) continue;
    // The box goes along the sunlight, in strides: a slanting way lies in a large part of the picture, but in
    // few of its tiles.
    const Bounds box = world.BoxOf(index);
    const float last = std::max(box.max.y - Terrain::kSeaLevel, 0.f) * slant;
    for (float way = std::max(box.min.y - kRoofs, 0.f) * slant; way < last; way += kStride) {
      const Vec3 from = sun_ * way, to = sun_ * std::min(way + kStride, last);
      Bounds lit{box.min - glm::max(from, to) - kSoftEdge, box.max - glm::min(from, to) + kSoftEdge};
      lit.min.y = std::max(lit.min.y, Terrain::kSeaLevel);
      parts.push_back(eye.AreaOf(lit, aspect));
    }
  }
  return parts;
}

void ShadowMap::RememberPlaces(const RenderWorld& world) {
  livelyAt_.clear();
  const Frustum map(toClip_);
  for (const uint32_t index : world.lively_) {
    const Vec4 sphere = world.spheres_[index];
    if (sphere.w > kBird && world.slots_[index].castsShadow && map.Sees(sphere))
      livelyAt_.emplace_back(index, Vec3(sphere));
  }
}

bool ShadowMap::IsShadowLeft(const RenderWorld& world) const {
  return std::ranges::any_of(livelyAt_, [&](const auto& caster) {
    return glm::distance(Vec3(world.spheres_[caster.first]), caster.second) > kOutOfShadow;
  });
}

void ShadowMap::DrawInto(gl::Framebuffer& target, InstanceDrawer& casters) {
  target.Bind();
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 2);
  casters.DrawOpaque();
  glDisable(GL_POLYGON_OFFSET_FILL);
}

}  // namespace engine
