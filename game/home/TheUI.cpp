/*
 * Brings up the home screen, takes it down, and moves its buttons out while somebody else needs
 * the room. The canvas is made once, so a repeated Init only resets its state.
 */
#include "game/home/TheUI.h"

#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/SplashPanel.h"
#include "game/home/PlayerUI.h"
#include "game/player/ResourceAnimController.h"
#include "game/settings/SettingDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

void TheUI::Init() {
  Run::Get<SplashPanel>().Hide();
  Run::Get<ResourceAnimController>().Open();
  if (!canvas_) {
    SettingDialog::ApplyFrameRate();
    Canvas* canvas = Canvas::Create("HomeScreen");
    canvas->order = -1;  // under all windows
    canvas_ = canvas->object;
    Run::Get<World>().Keep(*canvas_);
    screen_ = Run::Get<Views>().Open<PlayerUI>(canvas_);
  }
  // Claims from before a new Init are forgotten, or one that was never released would keep the
  // buttons out.
  claims_ = 0;
  if (screen_) screen_->SetOut(false);
  GameManager::UIModule().OpenCacheDialog();
}

void TheUI::DestroySelf() {
  Run::Get<ResourceAnimController>().Close();
  if (canvas_) canvas_->Destroy();
  canvas_ = nullptr;
}

PlayerUI* TheUI::Screen() const { return screen_; }

void TheUI::DisableClick(bool disable) {
  if (canvas_) canvas_->Get<Canvas>()->takesInput = !disable;
}

void TheUI::Claim(int who, bool on) {
  // Each claimant has its own bit: with 1 and 4 set the sum is 5, and releasing 1 leaves 4, so the
  // buttons stay out. Claiming twice needs only one release.
  claims_ = on ? claims_ | who : claims_ & ~who;
  if (screen_) screen_->SetOut(claims_ != 0);
}

}  // namespace game
