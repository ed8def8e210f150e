#include "game/scene/bubbles/StateBubbles.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

VIEW(BubbleNameplate, View)
VIEW(BubbleBuildShowPerfab, View)
VIEW(BubbleArrow, View)
VIEW(NewGuideBubbleArrow, View)

// --- What a building is ---

void BubbleNameplate::Show(int unitId) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  const bool hasPeople = type == BuildingType::Tenement || type == BuildingType::Community;
  NameAuto->Set(ItemInfo::GetNameByUnitId(unitId));
  people->SetActive(hasPeople);
  if (!hasPeople) return;
  const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  PeopleAuto->Set(std::to_string(BuildingInfo::GetBuildPopulation(unitId, number)));
}

void BubbleBuildShowPerfab::Begin() {
  const auto* building = Target()->Get<Construction>();
  if (!building) return Close();
  GameManager::SoundModule().PlayClickBuildSound();
  nameplate->Show(building->unitId);
  // The nameplate tells what a home is for.
  const bool isHome = BuildDataManager::GetBuildTypeByUnitId(building->unitId) <= BuildingType::Community;
  useText->object->SetActive(!isHome);
  if (!isHome) useText->Set(ItemInfo::GetItemInfoByUnitId(building->unitId).description);
  Target()->GetOrAdd<BuildPerformance>()->IsStartChangerColor(true);
}

void BubbleBuildShowPerfab::End() {
  if (auto* looks = Target() ? Target()->Get<BuildPerformance>() : nullptr) looks->IsStartChangerColor(false);
}

// --- Arrows ---

// The player has found it, and the hand would lie over the window that opens; or they do something else.
void BubbleArrow::OnClickTarget(bool) {
  if (!GameManager::GuideModule().IsInGuide()) Close();
}

std::vector<Rect> BubbleArrow::Spared() const { return GameManager::BubbleModule().SignPlaces(); }

void BubbleArrow::Update() {
  constexpr float kHeight = 30;
  const Group* group = object->GetExact<Group>();
  if (!group || group->alpha <= 0) return;  // it drops once it is seen
  const Rect inner = WithAir(Place(), -1);  // it stands right beside those that it spares
  if (std::ranges::any_of(Spared(), [&](const Rect& sign) { return sign.Overlaps(inner); })) Follow();
  // It points down, or to its thing's sign, which it stands beside.
  Vec2 way(0, -1);
  for (const BubblePrefabBase* sign : GameManager::BubbleModule().Over(*Target()))
    if (sign != this && sign->object->Active())
      way = glm::normalize(Box::Of(sign->object)->OnScreen().Center() - Place().Center());
  anim->SetLocalRotation(glm::angleAxis(std::atan2(way.x, -way.y), Vec3(0, 0, 1)));
  timeToPlay_ += Run::Get<Clock>().FrameTime();
  // The bubble drops onto its target, and bounces there.
  const float height =
      timeToPlay_ < 1 ? 1 - timeToPlay_ : std::abs(std::sin(timeToPlay_ * std::numbers::pi_v<float>));
  Box::Of(anim)->SetPosition(-way * height * kHeight);
}

}  // namespace game
