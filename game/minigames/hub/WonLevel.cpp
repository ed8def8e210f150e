/*
 * Plays the scene of a won level: a star flies to its counter, then the bar of the next chest
 * fills, and a chest reached by this win is announced. Show starts it all, and the pieces keep
 * step only through their delays, not by waiting for one another. ShowChest runs again with no new
 * stars once chests have been opened.
 */
#include "game/minigames/hub/WonLevel.h"

#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/board/ResultAnimals.h"
#include "game/shell/GameManager.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {

VIEW(WonLevel, View)

void WonLevel::Show(GameModuleId game, int stars, int most, const std::vector<std::string>& models,
                    int fresh) {
  using AnimalMatch::ResultAnimals;
  Run::Get<FreshStars>().won[game] += fresh;
  starNumText->Set(fmt::format("{}/{}", stars, most));
  ShowChest(game, fresh);
  chestButton->onClick.Set([this, game] {
    // The callback may come after the window has gone, so it holds a Ref and checks it.
    OpenChests(game, [won = Ref(this), game] {
      if (won) won->ShowChest(game, 0);
    });
  });
  // Since the last win it lies small beside its number. It comes with the window, which would else be empty.
  Box::Of(star.Get())->SetPosition(Vec2(0));
  star->SetLocalScale(1);
  starNumText->object->SetLocalScale(0);
  const auto join = [this] {
    constexpr float kSeconds = 0.35f;
    const auto count = [this] { UGMAnimUtil::PopIn(*starNumText->object, 0); };
    Tween::MoveInWorld(star, starPlace->Position(), kSeconds, {.ease = Ease::InOutSine, .onComplete = count});
    // Shrinks the star to the width of its place: from 240 to 60 wide, the scale becomes 0.25.
    Tween::Scale(star, Box::Of(starPlace)->Size().x / Box::Of(star)->Size().x, kSeconds);
  };
  constexpr float kSeen = 0.55f;  // by then the window stands still, too
  Tween::Chain(star, {Tween::Pause(kSeen), Tween::Call(join)});

  rays->CancelInvokes();
  const auto celebrate = [this] {
    rays->Begin({.size = Celebration::Size::Large, .place = rays->GetBox().OnScreen().Center()});
  };
  // Show of the animals runs at once, while the chain is built; what it returns is how long the
  // rays wait.
  Tween::Chain(rays->object,
               {Tween::Pause(ResultAnimals::Show(*animals, true, models)), Tween::Call(celebrate)});
}

void WonLevel::ShowChest(GameModuleId game, int won) {
  CollectModule& hub = GameManager::CollectModule();
  const int stars = hub.GetStarNum(game);
  const auto before = hub.ChestAfter(game, stars - won), now = hub.ChestAfter(game, stars);
  const bool isReady = hub.HasChestReady(game);
  chestImage->sprite = hub.ChestIcon(game);
  // The star fills the bar, and only then the chest stirs. Another may have waited there.
  const bool isReached = isReady && won > 0 && before.number != now.number;
  // Runs at once when no chest was newly reached, otherwise when the bar is full.
  const auto tell = [this, &hub, game, isReady, isReached] {
    chestBar->text = hub.ChestNews(game);
    look->SetCurrentState(isReady ? "Ready" : "Closed");
    if (isReached)
      Celebration::Announce(
          {.size = Celebration::Size::Medium, .place = chestImage->GetBox().OnScreen().Center()});
  };
  // The star's pause of 0.55 and flight of 0.35 seconds add up to kArrives; change them together,
  // or the bar fills before or after the landing.
  constexpr float kArrives = 0.9f, kFills = 0.4f;  // seconds
  Tween::KillAll(chestBar);
  // A chest that was already waiting shows a full bar from the start; otherwise the bar starts at
  // the share before this win.
  chestBar->value = isReady && !isReached ? 1 : before.share;
  chestBar->text = {};
  look->SetCurrentState("Closed");
  if (!isReached) tell();
  Tween::To<&Slider::value>(
      chestBar, isReady ? 1 : now.share, kFills,
      {.delay = won > 0 ? kArrives : 0, .onComplete = isReached ? tell : std::function<void()>()});
}

void WonLevel::OpenChests(GameModuleId game, std::function<void()> then) {
  CollectModule& hub = GameManager::CollectModule();
  const auto ready = hub.ReadyChest(game);
  if (!ready) return then();
  // Opens one chest after another, each from the callback of the one before, until none is ready.
  // Then must hold a function, since calling an empty one throws.
  hub.OpenChest(game, *ready, [game, then = std::move(then)] { OpenChests(game, then); });
}

}  // namespace game
