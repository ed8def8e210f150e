/*
 * Builds the home screen on one canvas and keeps the panels that lie on it, by name. Init makes
 * the canvas on its first call; on later ones it finds it and refreshes what may have changed.
 * DestroySelf drops canvas, screen and panels together, so that the next Init starts afresh.
 * GetPanel makes a panel when it is first asked for, and ShownPanel tells the other methods
 * whether one is in sight.
 */
#include "game/scene/hud/TheUI.h"

#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/login/SplashPanel.h"
#include "game/guild/SocializePanel.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/scene/Attention.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// Whatever is opened last lies over what was open before.
class OpensInFront : public Component {
 public:
  void OnEnable() override { object->SetAsLastSibling(); }
};

}  // namespace

void TheUI::Init() {
  Run::Get<SplashPanel>().HideOnceLoaded();
  Run::Get<ResourceAnimController>().Open();
  if (!canvas_) {
    SettingDialog::ApplyFrameRate();
    Canvas* canvas = Canvas::Create("HomeScreen", UILayerConst::HomeScreen);
    canvas_ = canvas->object;
    Run::Get<World>().Keep(*canvas_);
    screen_ = Run::Get<Views>().Open<PlayerUI>(canvas_);
  }
  if (Run::Get<GamePlayScenes>().GetIsMainGamePlay()) {
    // Hidden, not destroyed: it stays in panels_, and GetPanel returns it as it is, without
    // showing it.
    if (Object* visit = ShownPanel("FriendUI")) visit->SetActive(false);
    // While a mini-game was played, its buttons may have been chosen anew.
    if (screen_) screen_->RefreshLevelUnLock();
  }
  GameManager::UIModule().isPlayerFree = [] { return Run::Get<Attention>().IsFreeFor(Interruption::Detour); };
}

void TheUI::DestroySelf() {
  Run::Get<ResourceAnimController>().Close();
  if (canvas_) canvas_->DestroyNow();  // what it shows may be gone before the frame ends
  canvas_ = nullptr;
  screen_ = nullptr;
  panels_.clear();
}

PlayerUI* TheUI::Screen() const { return screen_; }

// Without a canvas the caller gets an empty Hold and needn't ask first.
Hold TheUI::DisableClick() { return canvas_ ? canvas_->Get<Canvas>()->blocked.Take() : Hold(); }

void TheUI::PlayerUISetTriggerEnd() {
  if (screen_) screen_->SetState(State(), true);
}

Rect TheUI::Clearing() const {
  const Vec2 window = Run::Get<Canvases>().Window();
  if (!screen_ || State() != PlayerUIState::Whole) return {0, 0, window.x, window.y};
  const auto place = [&](HomeEntry::Place which) { return Box::Of(screen_->places[which])->OnScreen(); };
  // In a window of 1000 by 600, with columns that end at 100 and begin at 900 and bottom places
  // that reach up to 80 and 120, low is 120 and the result {100, 120, 800, 480}.
  const float left = place(HomeEntry::Left).Right(), right = place(HomeEntry::Right).x,
              low = std::max(place(HomeEntry::BottomLeft).Top(), place(HomeEntry::BottomRight).Top());
  return {left, low, right - left, window.y - low};
}

// --- Panels ---

Object* TheUI::GetPanel(std::string_view view) {
  if (!canvas_) return nullptr;
  // Adds an empty entry if there is none. When the panel is refused below, the entry stays empty:
  // the next call tries again, and ShownPanel has to test the Ref too.
  Ref<Object>& panel = panels_[std::string(view)];
  if (panel) return panel;
  const Object* pattern = Run::Get<Views>().Pattern(view);
  if (!pattern) return nullptr;
  // Asked of the pattern, before anything is made. A panel that exists was returned above and
  // isn't checked again.
  if (const auto* gated = pattern->Get<BasePanelUI>(); gated && !gated->CheckPanelShow()) return nullptr;
  panel = Run::Get<Views>().Open(view, canvas_);
  panel->Add<OpensInFront>();
  return panel;
}

Object* TheUI::ShownPanel(std::string_view view) const {
  const auto found = panels_.find(view);
  return found != panels_.end() && found->second && found->second->Active() ? found->second.Get() : nullptr;
}

bool TheUI::IsChatOpen() const {
  const Object* chat = ShownPanel("SocializePanel");
  return chat && chat->Get<SocializePanel>()->panelIsOn;
}

bool TheUI::IsMainUi() const {
  return !GoFishPanel::GetGoFishIsActive() && !ShownPanel("ResourceWheelUI") &&
         !ShownPanel("ThirdPersonUI") && !IsChatOpen();
}

void TheUI::CloseAllUI() {
  if (Object* chat = ShownPanel("SocializePanel")) chat->Get<SocializePanel>()->CloseGuildChatPanel();
}

}  // namespace game
