/*
 * Joins the rules of the line to what is seen: each frame Step feeds time and the fish's place to
 * LineTension, passes the resulting move and speed to the shadow, updates the bubble and reports
 * the end to CollectModule. Bobber must have a fish with a FishShadow throughout.
 */
#include "game/minigames/hub/fishing/Tension.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/hub/fishing/FishShadow.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(BubbleFish, View)
VIEW(BubbleFishTension, View)

void BubbleFish::Begin() {
  const CollectModule& hub = GameManager::CollectModule();
  const auto show = [](const HookedFish& fish, Image& icon, Image& record, Text& coins) {
    icon.sprite = ItemArt::GetItemSprite(fish.fish);
    if (fish.longest == 0) icon.color = Color::Hex(0x2A2036);
    record.object->SetActive(fish.IsRecord());
    coins.Set(std::to_string(fish.coins));
  };
  show(hub.hooked, *icon, *record, *coins);
  next->SetActive(hub.Next());
  if (hub.Next()) show(*hub.Next(), *nextIcon, *nextRecord, *nextCoins);
  // With two pieces left, the third to the fifth are dimmed. Nothing restores their colour here.
  for (size_t i = 0; i < piece.size(); ++i)
    if (int(i) >= hub.hooked.baitLeft) piece[i]->color = Color::Hex(0x2A2036, 0.3f);
}

FishShadow& Tension::Fish() const { return *Run::Get<Bobber>().Fish()->Get<FishShadow>(); }

Task<> Tension::Begin(std::stop_token stop) {
  const CollectModule& hub = GameManager::CollectModule();
  line_ = LineTension(GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig,
                      hub.HookedKind());
  GameManager::BubbleModule().Create<BubbleFishTension>(*Fish().Shown(), BubblePlace::Guide);
  // No move is -1, so the first Step always starts the fish's behaviour. The loop has no end of
  // its own and relies on the stop token.
  for (move_ = -1;; Step()) co_await NextFrame(stop);
}

void Tension::CloseOn() { GameManager::BubbleModule().Remove<BubbleFishTension>(*Fish().Shown()); }

void Tension::Step() {
  CollectModule& rules = GameManager::CollectModule();
  // Before the first catch, a hand that goes against the sign freezes the fight: no time passes on
  // the line and the fish stands still.
  const bool waits = rules.IsFirstFish() && IsHeld() != ShouldHold();
  const LineTension::Outcome outcome =
      line_.Step(waits ? 0 : Run::Get<Clock>().FrameTime(), rules.IsUnhook());
  // A behaviour starts only when the move changes; the speed is set each frame, as it follows the
  // tension.
  if (std::exchange(move_, line_.move) != line_.move)
    Fish().PerformFishBehavior(line_.move, line_.FishSpeed());
  Fish().LookOut(line_.IsWild());
  Fish().SetSpeed(waits ? 0 : line_.FishSpeed());
  if (auto* bar = GameManager::BubbleModule().Get<BubbleFishTension>(*Fish().Shown())) {
    bar->slider->value = line_.value / LineTension::kBreaks;
    bar->hand->SetCurrentState(Look());
    bar->slider->text = LanguageHelper::Text(Advice());
    bar->look->SetCurrentState(line_.Look());
  }
  // Told last, once fish and bubble show the final step.
  if (outcome == LineTension::Outcome::Won) rules.GoFishing();
  if (outcome == LineTension::Outcome::Lost) rules.Unhook();
}

}  // namespace game
