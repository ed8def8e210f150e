/*
 * Matches a row of swimmers to the slots and moves each by the state of its slot. PlayAnimation
 * adds swimmers that are lacking, hides those beyond the last slot and hands the others to
 * PlayAnimator. A swimmer is a body set off from the middle of its orbit object: turning the orbit
 * makes it circle, and moving the body makes it leap.
 */
#include "game/production/looks/AnimControllerBase.h"

#include "game/art/ModelView.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/scene/world/Craftable.h"
#include "game/scene/world/Effects.h"

namespace game {
namespace {

constexpr float kLapSeconds = 6, kLeapSeconds = 0.45f, kLeapHeight = 0.9f;
constexpr float kGoldenAngle = 137.5f;  // however many there are, none sits on another

}  // namespace

AnimControllerBase::Swimmer AnimControllerBase::AddSwimmer() {
  const int unitId = object->Get<Craftable>()->unitId, number = int(swimmers_.size());
  const bool isFish = ProductAnimator::IsFishProduct(unitId);
  Object* orbit = Object::Create("Swimmer", object);
  orbit->SetLocalPosition(isFish ? Vec3(0, -0.2f, 0) : Vec3(-0.5f, -0.14f, -0.4f));  // the water's middle
  // Swimmers 0, 1 and 2 start at 0, 137.5 and 275 degrees.
  orbit->SetLocalRotation(FromEuler({0, kGoldenAngle * float(number), 0}));
  Object* body = ModelView::Make(ProductAnimator::GetPen(unitId).animal, orbit, number);
  // Three distances take turns: fish swim at 1.2, 1.45 and 1.7, and the fourth is at 1.2 again.
  // PlayAnimator reads this x back to set the pace.
  body->SetLocalPosition({(isFish ? 1.2f : 0.9f) + 0.25f * float(number % 3), 0, 0});
  body->SetLocalRotation(FromEuler({0, isFish ? 90 : 180, 0}));
  body->SetLocalScale(isFish ? 0.5f : 0.8f);
  return {orbit, body};
}

void AnimControllerBase::PlayAnimation(const std::vector<ProductSlot>& slots) {
  // The swimmers take the place of the animals that stand in the model for its picture.
  if (const Object* model = swimmers_.empty() ? object->Find("Body") : nullptr) {
    for (Object* part : model->Children()) {
      if (part->name == "Animal") part->SetActive(false);
    }
  }
  while (swimmers_.size() < slots.size()) swimmers_.push_back(AddSwimmer());
  for (size_t i = 0; i < swimmers_.size(); ++i) {
    // Swimmers without a slot are hidden, not removed, and serve again when there are more slots.
    swimmers_[i].orbit->SetActive(i < slots.size());
    if (i < slots.size()) PlayAnimator(swimmers_[i], slots[i].state);
  }
  if (!splashes_) splashes_ = Effects::Splashes(*object);
  splashes_->SetActive(std::ranges::count(slots, SlotStatus::InProduct, &ProductSlot::state) > 0);
}

void AnimControllerBase::PlayAnimator(Swimmer& swimmer, SlotStatus state) {
  // A new swimmer has no state yet, so its first call always gets past this, even for an empty
  // slot.
  if (std::exchange(swimmer.state, state) == state) return;
  // The old tween has to stop before the body is put back to height 0, or a leap could go on
  // moving it.
  swimmer.motion.Kill();
  const Vec3 rest(swimmer.body->LocalPosition().x, 0, 0);
  swimmer.body->SetLocalPosition(rest);
  if (state == SlotStatus::InProduct) {
    // Outer swimmers take longer for a lap, 7.7 s at 1.7 against 7.2 s at 1.2, so they drift
    // apart.
    swimmer.motion = Tween::Turn(swimmer.orbit, 360, {0, 1, 0}, kLapSeconds + rest.x,
                                 {.ease = Ease::Linear, .loops = Tween::kForever});
  } else if (state == SlotStatus::Complete) {
    // The distance sets the rhythm here too: 0.45 * 1.2 = 0.54 s for the way up, and alternate
    // brings the body down again.
    swimmer.motion = Tween::Move(swimmer.body, rest + Vec3(0, kLeapHeight, 0), kLeapSeconds * rest.x,
                                 {.ease = Ease::OutQuad, .loops = Tween::kForever, .alternate = true});
  }
}

}  // namespace game
