#include "game/minigames/hub/fishing/FishingStrrng.h"

#include "engine/core/Run.h"
#include "engine/render/Terrain.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/npc/NpcModule.h"
#include "game/shell/GameManager.h"

namespace game {

void FishingStrrng::OnEnable() {
  Ribbon::OnEnable();
  line.width = 0.035f;
  line.color = Color::Hex(0xFFF8EA);
  line.points.clear();
  isArmed_ = true;
}

void FishingStrrng::LateUpdate() {
  Bobber& bobber = Run::Get<Bobber>();
  const NpcController* angler = GameManager::NPCModule().npcController;
  if (!angler || !angler->toolTop) return;
  const Object* end = bobber.LineEnd();
  const bool isHooked = end != bobber.Float();
  // The line sags while nothing pulls on it.
  const Vec3 from = angler->toolTop->Position();
  const Vec3 to = end->Position() + Vec3(0, isHooked ? 0 : 0.2f, 0);
  const float slack = isHooked ? 0.1f : 1;
  line.points = FishingValues::BezierPath(12, from, to, (from + to) / 2.f - Vec3(0, slack, 0));

  if (!isArmed_ || bobber.GetFishState() != FishState::Waiting ||
      !GameManager::CollectModule().IsBobberUnhook())
    return;
  isArmed_ = false;
  bobber.BobberReset(FishState::Over, 0.3f);
  bobber.ShowHideFishNpcTips("fish_failure_toast2");
}

}  // namespace game
