// The home screen: a button for each feature that is open to the player, as HomeEntry.cpp lists them. Its
// counters are in ResourceBars.h, and TheUI says when they make room.
#pragma once
#include <any>
#include <array>
#include <optional>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/orders/OrderManager.h"
#include "game/scene/Attention.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/scene/hud/TheUI.h"

namespace game {

class ActivityBubble;
class HomeButton;

// A button of the orders calls for the player, or stops that. Published on the event bus.
enum class PlayerUIButtonEffect { TraderFlash = 1, HarborFlash };
struct PlayerUIButtonEffectEvent {
  PlayerUIButtonEffect type;
  bool isOn;
};

class PlayerUI : public View {
 public:
  std::array<Part<Object>, 5> places;  // by HomeEntry::Place
  FIELDS(places)

  // The player sees all of it, and may be aiming at something there.
  static bool IsInSight();
  // It is about to be in sight again, or still fades in.
  static bool IsComing();

  void Start() override;
  // Hides what doesn't belong to that state, and brings back what does.
  void SetState(PlayerUIState state, bool atOnce = false);
  // Late, so that it stays where it is when one window makes way for the next. What comes back takes taps at
  // once, as the player knows its place. It is seen when the mode or window before it has left.
  void LateUpdate() override;

  // --- Buttons, by the names of their entries ---
  // Hidden until the next refresh. Nothing happens while the entry's view doesn't exist.
  void Add(const HomeEntry& entry);
  // Null for one that wasn't added.
  Object* Find(std::string_view name) const;
  // The same, or the menu that it is folded behind.
  Object* FindInSight(std::string_view name) const;
  template <class T = HomeButton>
  T* Get(std::string_view name) const {
    const Object* found = Find(name);
    return found ? found->Get<T>() : nullptr;
  }
  // The number on a button's dot, or 0 when it calls for the player without one. None: it has no news.
  static std::optional<int> News(const Object& button);
  // Shows what is open to the player and hides the rest, as soon as the game has loaded.
  void RefreshLevelUnLock();

  // --- What features have to tell. Nothing happens where their button is missing ---
  // Something can be sent off there.
  void SetOrderMarking(OrderType type, bool on);
  static void SendPlayerButtonEffectEvent(PlayerUIButtonEffect type, bool isOn);
  // The offer that ends first.
  void OperationGiftBtn(bool isOn, int64_t expireTime, int giftPackageId);
  void DragonGiftUI();
  // The expedition's panel, in place of the life tree's button.
  void ShowIsLandUI() { SetIsLandUI(true); }
  void HideIsLandUI() { SetIsLandUI(false); }
  // In the screen's own space; (0, 0) without one.
  Vec2 GetChatBtnPosition() const;

  // --- The counters ---
  // That of the crystals is hidden unless somebody holds this.
  static Hold ShowCrystal();

  // --- What taps do, for others who do the same ---
  static void OnClickEditBtn();
  static void OnClickIsLandRanking();
  void NewUserBuffOnclick();

 private:
  // The button opens the view: a dialog, a panel, or a bubble beside it.
  void Bind(Button& button, std::string_view view, std::any context = {});
  static void ShowBubble(std::string_view view, Object& beside);
  void BindCounters();
  void WatchFeatures();
  void WatchSigns();
  void SetIsLandUI(bool on);
  Task<> RefreshWhenLoaded(std::stop_token stop);
  Task<> CheckActivityBubble(std::stop_token stop);
  // Until something may be said beside a button: the player is free for it, and nobody else speaks.
  Task<> AwaitTurn(Interruption what, std::stop_token stop);
  bool MaySpeak(Interruption what);
  // Says that beside a button, or the menu that it is folded behind, once the player sees the island and all
  // is calm. It comes again if a window hid it before they could read it. False when there is nothing to say.
  Task<bool> Tell(Interruption what, std::string_view name, std::function<Phrase()> words,
                  std::stop_token stop);
  // What levels have brought comes one after the other, once the player is free for it. Each button flashes
  // and says once what it is for; from then on its badge counts. The last one flashes until it is tapped.
  void LetFlash(HomeButton* fresh);  // null: none
  Task<> Introduce(std::stop_token stop);
  // What makes room for others, each with the last state in which it is in sight.
  std::vector<std::pair<Object*, PlayerUIState>> Parts() const;
  void TakeTouches(PlayerUIState state) const;

  struct Shown {
    HomeEntry entry;
    Ref<Object> object;
  };
  std::vector<Shown> entries_;
  Ref<HomeButton> fresh_;  // it flashes
  PlayerUIState state_ = PlayerUIState::Whole;
  Ref<ActivityBubble> hint_;  // beside a button: one at a time
};

}  // namespace game
