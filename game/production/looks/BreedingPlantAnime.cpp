/*
 * Shares the states of a pen's slots out among its animals and shows them by place, direction and
 * clip. RefreshAnimalAnimPlay picks a state for an animal and hands it to its AnimalControl, which
 * calls Play once the animal has arrived. Play stores the state, turns the animal, starts the clip
 * and lets LooksForFood move the head of a hungry one. Cheer borrows another clip for a while and
 * then has Play bring back the stored state.
 */
#include "game/production/looks/BreedingPlantAnime.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/art/kit/Dice.h"
#include "game/production/looks/AnimalControl.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Craftable.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

// How far the idle ones turn away, in degrees.
const std::vector<float>& RotationList(int unitId) {
  static const std::map<int, std::vector<float>> kAngles = {{kCowPasture, {-140, -40, 60}},
                                                            {kChickenCoop, {90, 40, 50}},
                                                            {kSheepPasture, {180, -60, 180}},
                                                            {kDuckPond, {-60, 70, 180}},
                                                            {kPigsty, {-50, -100, 70}}};
  // Static, since the function hands out a reference to it.
  static const std::vector<float> kNone;
  const auto found = kAngles.find(unitId);
  return found == kAngles.end() ? kNone : found->second;
}

std::string_view ClipOf(SlotStatus state) {
  return state == SlotStatus::InProduct ? "Eat" : state == SlotStatus::Complete ? "Idle02" : "Idle01";
}

// Turns its head to the player now and then, after the animator has moved it.
class LooksForFood : public Component {
 public:
  float phase = 0;  // 0 to 1: those of a pen don't look up together

  void LateUpdate() override {
    constexpr float kPeriod = 7, kLook = 2.8f, kTurn = 0.35f;  // seconds
    const float time = glm::fract(float(Run::Get<Clock>().Time()) / kPeriod + phase) * kPeriod;
    // Rises from 0 to 1 in the first 0.35 seconds, stays there until 2.45 and is back at 0 at 2.8.
    // At second 5 the smaller value is 2.8 - 5 = -2.2, which gives 0 and leaves the head to the
    // animator.
    const float share = glm::smoothstep(0.f, kTurn, std::min(time, kLook - time));
    Object* head = share > 0 ? object->FindDeep("Head") : nullptr;
    if (!head) return;
    constexpr float kNeck = glm::radians(65.f), kLift = glm::radians(12.f);
    // The way to the camera, seen from what the head hangs on, because the rotation set below is a
    // local one.
    const Vec3 way = glm::inverse(head->Parent()->Rotation()) * -Run::Get<TheCamera>().GetFacingDir();
    const float turn = std::clamp(std::atan2(-way.x, -way.z), -kNeck, kNeck);  // its front is at -z
    const Quat there = glm::angleAxis(turn, Vec3(0, 1, 0)) * glm::angleAxis(kLift, Vec3(1, 0, 0));
    head->SetLocalRotation(glm::slerp(head->LocalRotation(), there, share));
  }
};

}  // namespace

// Isn't done in Awake: while a mini-game is played, the island's objects aren't awake, but still hear from
// the server.
void BreedingPlantAnime::FindAnimals() {
  const Object* body = object->Find("Body");
  if (!body) return;
  for (Object* part : body->Children())
    if (part->name == "Animal") animals_.push_back({part, part->LocalRotation()});
}

void BreedingPlantAnime::RefreshAnimalAnimPlay(std::vector<ProductSlot> slots) {
  // Has to come before any walk: it notes how each animal stands, and walking turns them.
  if (animals_.empty()) FindAnimals();
  if (animals_.empty()) return LogError("养殖动画引用未绑定");
  std::ranges::sort(slots, {}, &ProductSlot::slotId);
  std::map<SlotStatus, int> counts;
  for (const ProductSlot& slot : slots) ++counts[slot.state];
  std::vector<std::pair<int, SlotStatus>> states;  // the rarest first
  for (const auto& [state, count] : counts) states.emplace_back(count, state);
  // Pairs sort by count, then by state. With one slot complete, two in production and three empty,
  // the first animal is glad, the second eats and the third is hungry; a fourth would count as
  // empty.
  std::ranges::sort(states);
  for (size_t i = 0; i < animals_.size(); ++i) {
    Object* animal = animals_[i].object;
    if (!animal) continue;
    const SlotStatus state = i < states.size() ? states[i].second : SlotStatus::Empty;
    auto* legs = animal->GetOrAdd<AnimalControl>();
    legs->waterTank = animal->Parent()->Find("Trough");
    // An animal that is there already, as at the first call, gets its Play before this returns;
    // others get it after the walk.
    legs->SetProductionState(state == SlotStatus::InProduct, [this, i, state] { Play(i, state); });
  }
}

void BreedingPlantAnime::OnEnable() {
  subscriptions_ += Subscribe<Celebration::News>([this](const Celebration::News& news) {
    if (news.Reaches(*object)) Cheer();
  });
}

// Those that don't eat, or walk there.
void BreedingPlantAnime::Cheer() {
  constexpr float kSeconds = 3;
  for (size_t i = 0; i < animals_.size(); ++i) {
    Animator* animator = animals_[i].object ? animals_[i].object->Get<Animator>() : nullptr;
    // Asks for the clip and not for the state, since a walking animal plays Walk while its old
    // state is still stored.
    if (!animator || animator->Playing() != ClipOf(SlotStatus::Empty)) continue;
    animator->Play(ClipOf(SlotStatus::Complete));
    Invoke(kSeconds, [this, i] { Play(i, animals_[i].state); });
  }
}

void BreedingPlantAnime::Play(size_t number, SlotStatus state) {
  Animal& animal = animals_[number];
  if (!animal.object) return;
  animal.state = state;
  const std::vector<float>& angles = RotationList(object->Get<Craftable>()->unitId);
  const bool turns = state == SlotStatus::Empty && number < angles.size();
  // The angle is added to the first rotation and not to the present one, so repeated calls don't
  // add up. One that eats is turned to the trough by AnimalControl after this.
  animal.object->SetLocalRotation(turns ? animal.rotation *
                                              glm::angleAxis(glm::radians(angles[number]), Vec3(0, 1, 0))
                                        : animal.rotation);
  auto* looks = animal.object->GetOrAdd<LooksForFood>();
  looks->phase = float(number) / float(animals_.size());
  looks->SetEnabled(state == SlotStatus::Empty);
  // Each animal begins its movement at another point, so that they aren't all in step.
  Dice dice(fmt::format("{} {}", object->InstanceId(), number));
  if (Animator* animator = animal.object->Get<Animator>())
    animator->Play(ClipOf(state), {.from = dice.Roll()});
}

}  // namespace game
