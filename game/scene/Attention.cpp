#include "game/scene/Attention.h"

#include "engine/platform/Input.h"
#include "game/account/login/SplashPanel.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/LevelModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/FollowedHint.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"

namespace game {
namespace {

// A lesson has their attention, or something that is about to open.
bool IsTaken() {
  return Run::Get<SplashPanel>().CoversScreen() || Run::Get<Situation>().IsInGuide() ||
         Run::Get<ResourceAnimController>().handingOver;
}

// Their island is in front of them, and nothing leads them on, as some hint does most of the time at the
// first levels. Who has just worked with a frame, as with the seeds, looks for the next field, and is left in
// peace for longer.
bool IsIdle() {
  constexpr double kRest = 2, kRestFromWork = 8;  // seconds
  const UIModule& ui = GameManager::UIModule();
  return ui.IfInMainScene() && !Run::Get<Situation>().isLoading && Run::Get<OpenThings>().IsEmpty() &&
         ui.HasRested(kRest) && ui.HasRestedFromWork(kRestFromWork) && !ui.HasJustClosed() &&
         !GameManager::NewGuideModule().IsinNewGuide() && !Run::Get<FollowedHint>().IsRecent();
}

}  // namespace

bool Attention::IsFreeFor(Interruption what) const {
  return Admits(what) && (what == Interruption::Notice || IsCalm());
}

bool Attention::Admits(Interruption what) const {
  const UIModule& ui = GameManager::UIModule();
  return !IsTaken() && (what < Interruption::Help || !(ui.HasDialogOpen() || IsHushed())) &&
         (what < Interruption::Remark || !ui.HasFrameOpen()) && (what < Interruption::Detour || IsIdle()) &&
         (what < Interruption::News || Now() >= nextNews_);
}

bool Attention::AdmitsSigns() const {
  return Run::Get<CameraPerspective>().GetCameraMove() == Run::Get<Input>().IsTouched();
}

bool Attention::IsCalm() const {
  return !Run::Get<Input>().IsTouched() && Now() >= changesUntil_ && WindowMotion::IsAllStill() &&
         !Run::Get<CameraPerspective>().GetCameraMove() && !Run::Get<ResourceAnimController>().IsCounting() &&
         !PlayerUI::IsComing() && !GameManager::LevelModule().IsAboutToTell();
}

}  // namespace game
