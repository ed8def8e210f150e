// Fades what stands between the player and the things that they are busy with. What takes the place of such a
// thing fades less: the player has to see what is in the way.
#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class ModelView;

class SeeThrough {
 public:
  ~SeeThrough() { End(); }
  // Asked again and again, as the things and the camera move. What hides them no longer is solid again a
  // moment later: a small thing is carried past many gaps.
  void Reveal(const engine::Object& hidden) { Reveal(std::array{&hidden}); }
  void Reveal(std::span<const engine::Object* const> hidden);
  void End();

  // Whether taps go through that thing, if another thing behind it takes them: that is what the player sees.
  static bool IsGlass(const engine::Object& thing);
  // So many things would stand before that one, if the view moved there as it is turned now.
  static size_t CountBefore(const engine::Object& hidden);
  // Nothing would stand before any part of it, nor right beside the way there: it is more than glimpsed
  // between two roofs.
  static bool IsInTheOpen(const engine::Object& thing);
  // How much of a thing of that size would lie behind others, if it were placed there: 0 to 1.
  static float HiddenPart(const engine::Bounds& thing, engine::Vec3 position);
  // Whether it would stand before most of that building there.
  static bool WouldHide(const engine::Bounds& thing, engine::Vec3 position, const engine::Object& building);

 private:
  struct Faded {
    engine::Ref<ModelView> view;
    double hidAt = 0;  // when it last stood before one of the things
    float alpha = 1;
  };
  void Fade(ModelView& view, float alpha);

  std::vector<Faded> faded_;
  double nextLook_ = 0;
};

}  // namespace game
