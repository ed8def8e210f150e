#include "engine/render/Backdrop.h"

#include "engine/core/Run.h"
#include "engine/render/CloseUp.h"
#include "engine/render/Sight.h"
#include "engine/render/Terrain.h"

namespace engine {

namespace {

constexpr int kSmoothing = 4;  // samples of a pixel
constexpr float kMostPixels = 1920 * 1080;
constexpr float kLargest = 0.3f;    // the part of the picture that is worth mending,
constexpr float kAtOnce = 0.25f;    // and that may hold up a frame: a field that is harvested is as large
constexpr float kAround = 0.7f;     // units by which a thing shades what is near it,
constexpr float kSoftEdge = 0.2f;   // and by which its shadow's edge is soft
constexpr double kUntried = 0.007;  // seconds that work may take which has never been done
constexpr double kMargin = 1.3;     // now and then work takes so much longer than the last time
constexpr double kReserve = 0.004;  // seconds before the next frame
// While all is only painted anew as the sun moves on, and behind a window, there is a task after so many
// pictures, whether there is time or not. While a plain picture is seen, and when the new light is urgent,
// there is one after each.
constexpr int kPatience = 5;
// Pixels that are painted at once. Each piece draws all things that reach into it: a strip as wide as the
// picture would meet four times as many.
constexpr IVec2 kPiece(320, 180);
// Radians by which the sun moves on, and how much its light changes,
struct LightStep {
  float turn, change;
};
constexpr LightStep kRepainted{0.015f, 0.03f};  // before all is painted anew,
constexpr LightStep kUrgent{0.1f, 0.06f};       // before the new light is urgent,
constexpr LightStep kSeen{0.2f, 0.12f};         // and before a picture that nobody has seen yet is given up
constexpr double kRelitSeconds = 2;             // until all of a leap in the light is seen
constexpr double kLongestStep = 0.1;            // of that in one picture
constexpr double kComesUp = 0.5;                // seconds, for all of it,
constexpr double kChangesSoftly = 0.25;         // and for a part or its glow

bool HasMovedOn(const Ambience& now, const Ambience& then, const LightStep& step) {
  return glm::distance(now.sunDirection, then.sunDirection) > step.turn ||
         glm::distance(now.sun, then.sun) > step.change || glm::distance(now.sky, then.sky) > step.change ||
         glm::distance(now.ground, then.ground) > step.change ||
         glm::distance(now.haze, then.haze) > step.change ||
         std::abs(now.exposure - then.exposure) > step.change ||
         std::abs(now.moonlight - then.moonlight) > step.change ||
         std::abs(now.lamps - then.lamps) > step.change || std::abs(now.snow - then.snow) > step.change ||
         std::abs(now.rain - then.rain) > step.change;
}

// Of the part above the ground, made larger by that much to the sides and upwards.
std::array<Vec3, 8> CornersOf(const Bounds& box, float larger) {
  const Vec3 low{box.min.x - larger, std::max(box.min.y, 0.f), box.min.z - larger}, high = box.max + larger;
  std::array<Vec3, 8> corners;
  for (int i = 0; i < 8; ++i)
    corners[size_t(i)] = {i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
  return corners;
}

// Where a lamp throws a thing's shadow on the ground, as far as its light is seen.
Vec3 ShadowFrom(const Lamp& lamp, Vec3 thing) {
  const Vec2 from(lamp.position.x, lamp.position.z), way = Vec2(thing.x, thing.z) - from;
  const float far = glm::length(way), lit = lamp.reach * LampMap::kLit;
  if (far == 0 || far >= lit) return thing;
  const float high = std::max(lamp.position.y, 1.f), above = std::max(high - thing.y, 0.01f);
  const Vec2 to = from + way * (std::min(far * high / above, lit) / far);
  return {to.x, 0, to.y};
}

}  // namespace

Backdrop::Backdrop() = default;
Backdrop::~Backdrop() = default;

IVec2 Backdrop::SizeFor(IVec2 shown) {
  return Vec2(shown) * Quality{.mostPixels = kMostPixels}.ScaleFor(shown);
}

void Backdrop::LookAt(const RenderWorld& world, const Shot& shot, const Mat4& toClip, IVec2 size,
                      uint32_t ground) {
  size = SizeFor(size);
  const Color grid = world.terrain ? world.terrain->grid.color : Color();
  const Vec4 subject = Run::Get<CloseUp>().SubjectIn(world);
  const bool serves = world_.lock() == world.life_ && FindChanges(world, shot) && toClip == toClip_ &&
                      subject == subject_ && size == size_ && ground == ground_ && grid == grid_ &&
                      (isWhole_ || !HasMovedOn(shot.ambience, ambience_, kSeen));
  if (serves && (work_ != Work::None || !HasMovedOn(shot.ambience, ambience_, kRepainted))) return;
  if (!serves) {
    isWhole_ = false;
    changes_.clear();
    later_.clear();
    fading_.clear();
  }
  world_ = world.life_;
  version_ = world.version_;
  toClip_ = toClip;
  subject_ = subject;
  size_ = size;
  ground_ = ground;
  grid_ = grid;
  lamps_ = world.lamps;
  ambience_ = shot.ambience;
  work_ = Work::Shadows;
  unpainted_ = {{IVec2(0), size_}};
}

bool Backdrop::FindChanges(const RenderWorld& world, const Shot& shot) {
  const auto changes = world.ChangesSince(std::exchange(version_, world.version_));
  if (!changes) return false;
  std::vector<PicturePart> soft;
  for (const auto& [box, isSoft] : *changes) {
    const PicturePart part = PartOf(box, world, shot);
    AddChange(part);
    if (isSoft && isWhole_ && !part.IsEmpty()) Join(soft, part);
  }
  for (const PicturePart& part : soft) fading_.push_back({part, shot.time + kChangesSoftly});
  if (ambience_.lamps > 0) FindLampChanges(world, shot);
  if (!isWhole_ && !meshes_.IsBusy())
    for (const PicturePart& part : std::exchange(later_, {})) AddChange(part);
  // What shone there may have thrown a glow over more than that.
  if (isWhole_ && work_ == Work::None && !changes_.empty()) work_ = Work::Glow;
  int pixels = -std::exchange(takenIn_, {}).Pixels();
  for (const PicturePart& part : changes_) pixels += part.Pixels();
  return float(pixels) <= (isWhole_ ? kAtOnce : kLargest) * float(size_.x) * float(size_.y);
}

bool Backdrop::TakesIn(const Bounds& box, const RenderWorld& world, const Shot& shot) {
  if (!isWhole_) return !HasBegun();
  if (world.version_ - version_ >= world.changes_.size()) return false;  // it would forget the first of them
  const PicturePart part = PartOf(box, world, shot);
  const PicturePart all = takenIn_.IsEmpty() || part.IsEmpty() ? part : takenIn_.With(part);
  if (float(all.Pixels()) > kAtOnce * float(size_.x) * float(size_.y)) return false;
  if (!part.IsEmpty()) takenIn_ = all;
  return true;
}

void Backdrop::FindLampChanges(const RenderWorld& world, const Shot& shot) {
  if (std::ranges::equal(lamps_, world.lamps, &Lamp::ShinesLike)) return;
  const std::vector<Lamp> before = std::exchange(lamps_, world.lamps);
  const auto addMissing = [&](const std::vector<Lamp>& lamps, const std::vector<Lamp>& others) {
    for (const Lamp& lamp : lamps)
      if (std::ranges::none_of(others, [&](const Lamp& other) { return lamp.ShinesLike(other); }))
        AddChange(PartOf(lamp, shot.eye));
  };
  addMissing(before, lamps_);
  addMissing(lamps_, before);
}

PicturePart Backdrop::PartOf(const Bounds& box, const RenderWorld& world, const Shot& shot) const {
  std::vector<Vec3> places;
  for (const Vec3& corner : CornersOf(box, kAround)) places.push_back(corner);
  const Vec3 sun = shot.ambience.sunDirection;
  const bool isLarge = glm::length(box.Size()) / 2 >= LampMap::kSmallest;
  for (const Vec3& corner : CornersOf(box, kSoftEdge)) {
    places.push_back(corner - sun * (corner.y / std::max(sun.y, 0.2f)));
    if (ambience_.lamps == 0 || !isLarge) continue;
    for (const Lamp& lamp : world.lamps) places.push_back(ShadowFrom(lamp, corner));
  }
  return PartOf(places, shot.eye);
}

PicturePart Backdrop::PartOf(const Lamp& lamp, const Eye& eye) const {
  const Vec3 reach = Vec3(1, 0, 1) * (lamp.reach * LampMap::kLit), at = lamp.position;
  return PartOf(CornersOf({Vec3(at.x, 0, at.z) - reach, at + reach}, 0), eye);
}

PicturePart Backdrop::PartOf(std::span<const Vec3> places, const Eye& eye) const {
  const float aspect = float(size_.x) / float(size_.y);
  Bounds around{places[0], places[0]};
  Vec2 low(1), high(0);
  size_t behind = 0;
  for (const Vec3& place : places) {
    const Vec3 seen = eye.ToPicture(place, aspect);
    behind += seen.z < eye.nearest;
    low = glm::min(low, Vec2(seen)), high = glm::max(high, Vec2(seen));
    around = around.With(place);
  }
  if (behind > 0) {
    // What lies partly behind the eye is mostly far to its side or below it.
    const Vec4 ball(around.Center(), glm::length(around.Size()) / 2);
    const bool isSeen = behind < places.size() && Frustum(eye.ToClip(aspect)).Sees(ball);
    return isSeen ? PicturePart{IVec2(0), size_} : PicturePart();
  }
  // Corners are found at half the size.
  const Vec2 half = Vec2(size_) / 2.f;
  return {glm::clamp(IVec2(glm::floor(low * half)) * 2, IVec2(0), size_),
          glm::clamp(IVec2(glm::ceil(high * half)) * 2, IVec2(0), size_)};
}

void Backdrop::AddChange(const PicturePart& part) {
  if (!part.IsEmpty() && (isWhole_ || !IsUnpainted(part))) Join(changes_, part);
}

void Backdrop::Join(std::vector<PicturePart>& parts, PicturePart part) {
  const auto meets = [&](const PicturePart& other) { return part.Meets(other); };
  for (auto met = parts.begin(); (met = std::ranges::find_if(parts, meets)) != parts.end();) {
    part = part.With(*met);
    parts.erase(met);
  }
  parts.push_back(part);
}

void Backdrop::MakeRoom(const RenderWorld& world, uint32_t layers) {
  if (sight && sight->purpose.size == size_ && sight->worldLife.lock() == world.life_) return;
  sight = std::make_unique<Sight>(
      Sight::Purpose{&world, size_, layers, Quality::Tier::High, true, kSmoothing, true}, world.life_);
  colors = gl::Framebuffer(size_, gl::Format::Rgba8, {}, 1, gl::Format::Rgba8);
}

bool Backdrop::HasMeshes(const RenderWorld& world, const Shot& shot, const PicturePart& part) {
  if (meshes_.IsBusy()) return false;
  sight->still.Gather(world, part.Of(toClip_, size_), shot.eye,
                      {InstanceDrawer::Which::Still, shot.layers, kDetail});
  return meshes_.HasAll(sight->still.Unmade());
}

bool Backdrop::NextPicture(const Ambience& now, double time, bool isSeen) {
  passed_ = std::clamp(time - std::exchange(lastTime_, time), 0., kLongestStep);
  const bool isUrgent = isWhole_ ? HasMovedOn(now, shownAmbience_, kUrgent) : isSeen;
  return getsOn_ = ++waiting_ >= kPatience || isUrgent;
}

std::optional<Backdrop::Task> Backdrop::Next(double seconds) {
  if (!HasWork()) return std::nullopt;
  // What is shown already, if coarsely, has time until all else is done.
  std::vector<PicturePart>& mended = changes_.empty() && work_ == Work::None ? later_ : changes_;
  const Work work = mended.empty() ? work_ : Work::Mending;
  if (work == Work::Colors && NewShare() == 0) return std::nullopt;
  const double cost = costs_[size_t(work)];
  const bool hasTime = cost > 0 ? seconds - kReserve > cost * kMargin : seconds > kUntried;
  if (!std::exchange(getsOn_, false) && !hasTime) return std::nullopt;
  waiting_ = 0;
  if (work == Work::Mending) {
    const PicturePart piece = TakePiece(mended);
    if (&mended == &later_ && isWhole_) fading_.push_back({piece, lastTime_ + kChangesSoftly});
    return Task{work, piece};
  }
  return Task{work, work == Work::Pieces ? TakePiece(unpainted_) : PicturePart()};
}

bool Backdrop::IsUnpainted(const PicturePart& part) const {
  return std::ranges::any_of(unpainted_, [&](const PicturePart& all) { return all.With(part) == all; });
}

PicturePart Backdrop::TakePiece(std::vector<PicturePart>& parts) {
  const PicturePart all = parts.back(), piece{all.low, glm::min(all.high, all.low + kPiece)};
  parts.pop_back();
  for (const PicturePart& rest : {PicturePart{{all.low.x, piece.high.y}, all.high},
                                  PicturePart{{piece.high.x, all.low.y}, {all.high.x, piece.high.y}}})
    if (!rest.IsEmpty()) parts.push_back(rest);
  return piece;
}

void Backdrop::Done(const Task& task, double seconds, double time) {
  costs_[size_t(task.work)] = std::max(seconds, 1e-6);
  if (task.work == Work::Mending || (task.work == Work::Pieces && !unpainted_.empty())) return;
  if (task.work == Work::Colors) {
    const float share = NewShare();
    shownAmbience_ = Lerp(shownAmbience_, ambience_, share);
    relit_ = share < 1 ? relit_ + std::exchange(passed_, 0) : 0;
    if (share < 1) return;
  }
  work_ = Work(int(task.work) + 1);
  if (work_ != Work::None) return;
  if (!std::exchange(isWhole_, true)) wholeAt_ = time;
}

float Backdrop::NewShare() const {
  if (!isWhole_) return 1;
  // Even in the same light, what came or went has changed the glow round it.
  const double seconds = HasMovedOn(ambience_, shownAmbience_, kUrgent) ? kRelitSeconds : kChangesSoftly;
  const double left = seconds - relit_;
  return left > passed_ ? float(passed_ / left) : 1;
}

std::vector<PicturePart> Backdrop::TakeChanges() {
  // They are mended in the light of all that is shown. What is being painted in the next one needs them, too.
  if (work_ != Work::None && HasMovedOn(ambience_, shownAmbience_, {})) {
    for (const PicturePart& part : changes_)
      if (!IsUnpainted(part)) unpainted_.push_back(part);
    if (!changes_.empty()) work_ = std::min(work_, Work::Pieces);
  }
  return std::exchange(changes_, {});
}

std::vector<Backdrop::SoftChange> Backdrop::TakeSoftChanges(double time) {
  const double last = std::min(std::exchange(shownAt_, time), time);
  std::erase_if(fading_, [time](const Fading& one) { return one.until <= time; });
  std::vector<SoftChange> changes;
  for (const auto& [part, until] : fading_) changes.push_back({part, float((until - time) / (until - last))});
  return changes;
}

Ambience Backdrop::LightAt(const Ambience& now) const {
  if (isWhole_) return shownAmbience_;
  Ambience light = now;
  light.sunDirection = ambience_.sunDirection;
  return light;
}

float Backdrop::Strength(double time) const { return float(std::min((time - wholeAt_) / kComesUp, 1.)); }

}  // namespace engine
