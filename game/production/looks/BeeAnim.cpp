/*
 * Sends bees to a flower of their own and back, over and over. Awake makes the pairs; from then on
 * PlayAnim and BackHome call each other through timers, and isPlay_ decides whether another round
 * follows. Both drop the pending timer first, so that a single chain runs at a time.
 */
#include "game/production/looks/BeeAnim.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"

namespace game {
namespace {

constexpr float kFlight = 4, kRest = 2;  // seconds

}  // namespace

void BeeAnim::Awake() {
  const Object* body = object->Find("Body");
  if (!body) return;
  std::vector<Vec3> flowers;
  for (const Object* part : body->Children())
    if (part->name == "Flower") flowers.push_back(part->LocalPosition());
  // The next flower not yet taken is number bees_.size(); with five bees and three flowers, the
  // last two bees stay out of the list.
  for (Object* part : body->Children())
    if (part->name == "Animal" && bees_.size() < flowers.size())
      bees_.push_back({part, part->LocalPosition(), flowers[bees_.size()]});
}

void BeeAnim::PlayAnimation() {
  if (!std::exchange(isPlay_, true)) PlayAnim();
}

void BeeAnim::StopAnimation() {
  if (std::exchange(isPlay_, false)) BackHome();
}

void BeeAnim::PlayAnim() {
  CancelInvokes();
  for (Bee& bee : bees_) Fly(bee, bee.flower);
  // At the flower by second 4, off again at 6, home at 10: then the next round starts.
  Invoke(kFlight + kRest, [this] { BackHome(); });
}

void BeeAnim::BackHome() {
  CancelInvokes();
  for (Bee& bee : bees_) Fly(bee, bee.home);
  Invoke(kFlight, [this] {
    if (isPlay_) PlayAnim();
  });
}

void BeeAnim::Fly(Bee& bee, Vec3 to) {
  if (!bee.object) return;
  Object* object = bee.object;
  Tween::KillAll(object);
  object->Get<Animator>()->Play("Fly");
  const Vec3 way = to - object->LocalPosition();
  if (glm::length(way) > 0.01f)
    object->SetLocalRotation(glm::angleAxis(std::atan2(way.x, way.z), Vec3(0, 1, 0)));
  Tween::Move(object, to, kFlight,
              {.ease = Ease::InOutQuad, .onComplete = [object] { object->Get<Animator>()->Play("Idle"); }});
}

}  // namespace game
