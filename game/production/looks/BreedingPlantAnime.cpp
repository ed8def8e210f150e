#include "game/production/looks/BreedingPlantAnime.h"

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "game/art/kit/Dice.h"
#include "game/production/looks/AnimalControl.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Craftable.h"

namespace game {
namespace {

// How far the idle ones turn away, in degrees.
const std::vector<float>& RotationList(int unitId) {
  static const std::map<int, std::vector<float>> kAngles = {{kCowPasture, {-140, -40, 60}},
                                                            {kChickenCoop, {90, 40, 50}},
                                                            {kSheepPasture, {180, -60, 180}},
                                                            {kDuckPond, {-60, 70, 180}},
                                                            {kPigsty, {-50, -100, 70}}};
  static const std::vector<float> kNone;
  const auto found = kAngles.find(unitId);
  return found == kAngles.end() ? kNone : found->second;
}

std::string_view ClipOf(SlotStatus state) {
  return state == SlotStatus::InProduct ? "Eat" : state == SlotStatus::Complete ? "Idle02" : "Idle01";
}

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
  if (animals_.empty()) FindAnimals();
  if (animals_.empty()) return LogError("养殖动画引用未绑定");
  std::ranges::sort(slots, {}, &ProductSlot::slotId);
  std::map<SlotStatus, int> counts;
  for (const ProductSlot& slot : slots) ++counts[slot.state];
  std::vector<std::pair<int, SlotStatus>> states;  // the rarest first
  for (const auto& [state, count] : counts) states.emplace_back(count, state);
  std::ranges::sort(states);
  for (size_t i = 0; i < animals_.size(); ++i) {
    Object* animal = animals_[i].object;
    if (!animal) continue;
    const SlotStatus state = i < states.size() ? states[i].second : SlotStatus::Empty;
    auto* legs = animal->GetOrAdd<AnimalControl>();
    legs->waterTank = animal->Parent()->Find("Trough");
    legs->SetProductionState(state == SlotStatus::InProduct, [this, i, state] { Play(i, state); });
  }
}

void BreedingPlantAnime::Play(size_t number, SlotStatus state) {
  const Animal& animal = animals_[number];
  if (!animal.object) return;
  const std::vector<float>& angles = RotationList(object->Get<Craftable>()->unitId);
  const bool turns = state == SlotStatus::Empty && number < angles.size();
  animal.object->SetLocalRotation(turns ? animal.rotation *
                                              glm::angleAxis(glm::radians(angles[number]), Vec3(0, 1, 0))
                                        : animal.rotation);
  // Each animal begins its movement at another point, so that they aren't all in step.
  Dice dice(fmt::format("{} {}", object->InstanceId(), number));
  if (Animator* animator = animal.object->Get<Animator>())
    animator->Play(ClipOf(state), {.from = dice.Roll()});
}

}  // namespace game
