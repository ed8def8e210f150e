/*
 * Keeps the lights over locked plots, at most one for each plot id. The static senders publish
 * events and the handlers subscribed in Awake act on them, so a caller needs no pointer to this
 * component.
 */
#include "game/map/plots/MapLockLightGroup.h"

#include "engine/core/EventBus.h"
#include "engine/stage/Accent.h"

namespace game {

void MapLockLightGroup::Awake() {
  subscriptions_ +=
      Subscribe<CreateLight>([this](const CreateLight& event) { CreateSceneLightForTree(event); });
  subscriptions_ +=
      Subscribe<ClearAllLight>([this](const ClearAllLight& event) { ClearSceneMapLight(event); });
}

void MapLockLightGroup::SendCreateLight(Vec3 position, int mapId) { Publish(CreateLight{mapId, position}); }
void MapLockLightGroup::SendClearMapLight(int mapId) { Publish(ClearAllLight{mapId}); }

void MapLockLightGroup::CreateSceneLightForTree(const CreateLight& event) {
  constexpr float kReach = 12, kStrength = 0.35f;  // the village is brighter
  // A reference into the map: a new id gets a null entry here, and the assignment below fills it.
  // A second event for the same plot stops at the check.
  Ref<Object>& light = lightGroupDic_[event.mapId];
  if (light) return;
  light = Object::Create("Light", object);
  light->SetPosition({event.lightPos.x, kLightHigh, event.lightPos.z});
  light->Add<Lantern>(kReach, kStrength);
}

void MapLockLightGroup::ClearSceneMapLight(const ClearAllLight& event) {
  // The predicate does two jobs: it destroys the light and tells erase_if to drop the entry.
  std::erase_if(lightGroupDic_, [&](const auto& entry) {
    const auto& [mapId, light] = entry;
    const bool goes = event.mapId == 0 || event.mapId == mapId;
    if (goes && light) light->Destroy();
    return goes;
  });
}

}  // namespace game
