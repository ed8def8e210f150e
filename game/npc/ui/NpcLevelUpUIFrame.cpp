/*
 * Plays the short show after a worker's level-up, then closes itself. Update moves a clock that
 * first fades the backdrop in and then pops up the panel; pressing anywhere speeds the clock up or
 * ends it. On closing, the camera is brought to the worker.
 */
#include "game/npc/ui/NpcLevelUpUIFrame.h"

#include "engine/core/Clock.h"
#include "game/npc/NpcModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(NpcLevelUpUIFrame, UIFrame)

namespace {

constexpr float kFadeStart = 0.6f, kPanelStart = 0.65f, kEnd = 4;  // seconds of its own clock
constexpr float kFastest = 4;

}  // namespace

void NpcLevelUpUIFrame::ShowStart() {
  const std::string name = NpcDevelopmentInfo::GetNpcNameById(dialogContext.npcId);
  if (name.empty()) return Close();
  npcNameText->Set(NpcDevelopmentInfo::GetNpcName(dialogContext.npcId));
  npcIcon->sprite = NpcDevelopmentInfo::GetNpcIcon(name);
  // Each press doubles the speed until it reaches 4; the next one jumps to the end. From a speed
  // of 1 that is the third press.
  anywhere->onPointDown.Add([this] { speed_ < kFastest ? speed_ *= 2 : clock_ = kEnd; });
}

void NpcLevelUpUIFrame::Update() {
  if (clock_ >= kEnd) return Close();
  clock_ += Run::Get<Clock>().FrameTime() * speed_;
  // The fade takes one second of the clock: 1.1 gives an alpha of 0.5, and 1.6 gives 1.
  maskBgCanvasGroup->alpha = std::clamp(clock_ - kFadeStart, 0.f, 1.f);
  // The panel's own active flag makes the pop-up start just once.
  if (clock_ < kPanelStart || npcInfoPanel->ActiveSelf()) return;
  npcInfoPanel->SetActive(true);
  npcInfoPanel->SetLocalScale(0.5f);
  Tween::Scale(npcInfoPanel, 1, 0.4f, {.ease = Ease::OutBack});
}

void NpcLevelUpUIFrame::CloseStart() {
  // The figure may not be on the island, and then the camera stays.
  if (const NpcActionController* npc = GameManager::NPCModule().GetNpcByAvatarId(dialogContext.npcId))
    Run::Get<CameraPerspective>().KeepInSight(npc->object->Position());
}

}  // namespace game
