#include "game/scene/hud/TheUI.h"

#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/login/SplashPanel.h"
#include "game/guild/SocializePanel.h"
#include "game/minigames/GoFishPanel.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/shell/GameManager.h"
#include "game/shell/GamePlayScenes.h"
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
  // A mini-game keeps the room that it has made.
  if (Run::Get<GamePlayScenes>().GetIsMainGamePlay()) {
    if (Object* visit = ShownPanel("FriendUI")) visit->SetActive(false);
    MakeRoom(false, PlayerUIState::Whole);
  }
  GameManager::UIModule().OpenCacheDialog();
}

void TheUI::DestroySelf() {
  Run::Get<ResourceAnimController>().Close();
  if (canvas_) canvas_->Destroy();
  *this = {};
}

PlayerUI* TheUI::Screen() const { return screen_; }

void TheUI::DisableClick(bool disable) {
  if (canvas_) canvas_->Get<Canvas>()->takesInput = !disable;
}

// --- Who has the screen ---

void TheUI::MakeRoom(bool on, PlayerUIState state) {
  isPlayerUi_ = !on;
  if (screen_) screen_->SetState(on ? state : PlayerUIState::Whole);
}

void TheUI::DialogEditUi(bool covered) {
  if (screen_ && isPlayerUi_) screen_->SetState(covered ? PlayerUIState::Counters : PlayerUIState::Whole);
}

// --- Panels ---

Object* TheUI::GetPanel(std::string_view view) {
  if (!canvas_) return nullptr;
  Ref<Object>& panel = panels_[std::string(view)];
  if (!panel) panel = Run::Get<Views>().Open(view, canvas_);
  return panel;
}

Object* TheUI::ShownPanel(std::string_view view) const {
  const auto found = panels_.find(view);
  return found != panels_.end() && found->second && found->second->Active() ? found->second.Get() : nullptr;
}

bool TheUI::IsMainUi() const {
  const Object* chat = ShownPanel("SocializePanel");
  return !GoFishPanel::GetGoFishIsActive() && !ShownPanel("ResourceWheelUI") &&
         !ShownPanel("ThirdPersonUI") && !(chat && chat->Get<SocializePanel>()->panelIsOn);
}

void TheUI::CloseAllUI() {
  if (Object* chat = ShownPanel("SocializePanel")) chat->Get<SocializePanel>()->CloseGuildChatPanel();
}

}  // namespace game
