// The fine picture of all that stands still in a view that rests, for machines without a graphics card. It is
// painted bit by bit, in the time that frames have to spare, and a little where they have none: it becomes
// whole on slow and on busy machines, too. From then on a frame only draws before it what moves, which takes
// less time than a plain picture of everything.
//
// The Renderer paints; this knows what is to be painted, and when.
#pragma once
#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Ahead.h"
#include "engine/render/Gl.h"
#include "engine/render/PicturePart.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Renderer.h"

namespace engine {

struct Sight;

class Backdrop {
 public:
  // More than in a moving view: bushes that are smooth heaps there have their leaves here.
  static constexpr float kDetail = 2.5f;
  // In this order, but for what has changed meanwhile, which is mended first.
  enum class Work : uint8_t { Mending, Shadows, Pieces, Corners, Glow, Colors, None };
  struct Task {
    Work work;
    PicturePart part;  // for Mending and Pieces
  };

  Backdrop();
  ~Backdrop();
  // In pixels, where that many are shown.
  static IVec2 SizeFor(IVec2 shown);

  // Before each picture of `size`. Begins anew when the eye has moved, or when more has changed than can be
  // mended; `ground` is the terrain's version. What is there stays in use while the light changes, however
  // fast, and all is repainted.
  void LookAt(const RenderWorld& world, const Shot& shot, const Mat4& toClip, IVec2 size, uint32_t ground);
  // Whether it can be shown.
  bool IsWhole() const { return isWhole_; }
  // From 0 to 1 in the first half second after it has become whole: it comes up softly.
  float Strength(double time) const;
  // Whether a thing that has come to rest there may count as standing still: if it can be painted in with the
  // next picture. Nothing may before all is shown, once that is being painted. Creatures that soon walk on
  // would leave places to be mended faster than a slow machine can mend them.
  bool TakesIn(const Bounds& box, const RenderWorld& world, const Shot& shot);
  // Where something has changed since the last call: to be mended before all is shown.
  std::vector<PicturePart> TakeChanges();
  // What only looks different, such as a tree that was seen through, changes softly.
  struct SoftChange {
    PicturePart part;
    float left;  // how much is still seen there of the last picture
  };
  // Once for each picture.
  std::vector<SoftChange> TakeSoftChanges(double time);

  // Before anything is painted.
  void MakeRoom(const RenderWorld& world, uint32_t layers);
  bool HasWork() const {
    return work_ != Work::None || !changes_.empty() || (!later_.empty() && !meshes_.IsBusy());
  }
  bool HasBegun() const { return work_ > Work::Shadows; }
  // Gathers what this part shows, to be painted at once. False while some of it has never been drawn so
  // finely: another thread makes those meshes first.
  bool HasMeshes(const RenderWorld& world, const Shot& shot, const PicturePart& part);
  // Counts the part as changed again once the meshes that it lacks are made.
  void MendLater(const PicturePart& part) { later_.push_back(part); }
  // Before the first task after each picture, while the daylight is `now`. `isSeen` is false behind a window.
  // False when a task has to wait until there is time for it.
  bool NextPicture(const Ambience& now, double time, bool isSeen);
  // What can be painted in so many seconds, which are less than none when the next picture is late: even then
  // there may be one small task after a picture. None when nothing is left to do.
  std::optional<Task> Next(double seconds);
  // The task is done, and took so long.
  void Done(const Task& task, double seconds, double time);
  // The light in which a task paints.
  const Ambience& LightOf(Work work) const {
    return work == Work::Mending && isWhole_ ? shownAmbience_ : ambience_;
  }
  // How much of the colours that are shown the next ones replace in this picture: the light never leaps.
  float NewShare() const;
  // The light of a picture while the daylight is `now`. What moves before the backdrop needs the light in
  // which that was painted. Before it is whole, shadows already stay where it will show them: each step of
  // theirs would be seen as a dotted edge.
  Ambience LightAt(const Ambience& now) const;

  // Where it is painted: as light, with the depth of all places. Its `picture` has room for one strip.
  std::unique_ptr<Sight> sight;
  // As it is shown. Alpha is 1 where no wind moves anything. Beside it is how each place looks in the shade:
  // there what moves throws its shadow.
  gl::Framebuffer colors;

 private:
  // False when the changes are too many, or too large.
  bool FindChanges(const RenderWorld& world, const Shot& shot);
  // What shows a thing, its shade and its shadows.
  PicturePart PartOf(const Bounds& box, const RenderWorld& world, const Shot& shot) const;
  PicturePart PartOf(const Lamp& lamp, const Eye& eye) const;
  PicturePart PartOf(std::span<const Vec3> places, const Eye& eye) const;
  void FindLampChanges(const RenderWorld& world, const Shot& shot);
  // Some of it may still have to be painted anyway.
  void AddChange(const PicturePart& part);
  // Parts that meet become one.
  static void Join(std::vector<PicturePart>& parts, PicturePart part);
  bool IsUnpainted(const PicturePart& part) const;
  // As much of them as is painted at once.
  static PicturePart TakePiece(std::vector<PicturePart>& parts);

  Work work_ = Work::None;                          // that comes next
  std::array<double, size_t(Work::None)> costs_{};  // seconds that each kind of work took the last time
  std::vector<PicturePart> unpainted_;
  int waiting_ = 0;      // pictures since the last task
  bool getsOn_ = false;  // with the next task, whether there is time or not
  // Seconds since the last picture, and since a leap in the light began to be seen.
  double lastTime_ = 0, passed_ = 0, relit_ = 0;
  Ahead<MeshData> meshes_;
  std::vector<PicturePart> later_;
  bool isWhole_ = false;
  double wholeAt_ = 0;
  std::vector<PicturePart> changes_;
  PicturePart takenIn_;  // by the next picture
  struct Fading {
    PicturePart part;
    double until;
  };
  std::vector<Fading> fading_;
  double shownAt_ = 0;
  Ambience ambience_, shownAmbience_;  // of what is being painted, and of what is shown
  // What it shows.
  std::weak_ptr<const bool> world_;  // its life
  Mat4 toClip_{0};
  Vec4 subject_{0};
  IVec2 size_{0};
  uint32_t version_ = 0, ground_ = 0;
  Color grid_;
  std::vector<Lamp> lamps_;
};

}  // namespace engine
