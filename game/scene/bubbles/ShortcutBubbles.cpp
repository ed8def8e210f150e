/*
 * Gives the shortcut bubbles their pictures, sizes and words, and puts into act_ what a tap does.
 * BubbleBuildStatePrefab pulses while its work can be finished and otherwise shows what is
 * lacking. BubbleNpcTipCommon can close by a timer that asks OneSpeaker how long its words have
 * been heard.
 */
#include "game/scene/bubbles/ShortcutBubbles.h"

#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/ui/Box.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaSelectable.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/OneSpeaker.h"
#include "game/scene/world/Craftable.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

VIEW(BubbleBuildStatePrefab, View)
VIEW(BubbleBuildCanUpgrade, View)
WIDGET(BubbleProductItem)
VIEW(BubbleProductStatePrefab, View)
VIEW(BubbleOrderStatePrefab, View)
VIEW(WorldTradeBubble, View)
VIEW(BubbleOrderHelpTip, View)
VIEW(BubbleNpcTipCommon, View)

// --- What waits to be finished ---

void BubbleBuildStatePrefab::Begin() {
  ShortcutBubble::Begin();
  PlayGuide();
}

// While the work can't be finished, the first cost that the player has too little of is shown. If
// none is lacking, or the target has no Craftable, the general picture is used.
std::string BubbleBuildStatePrefab::Picture() const {
  const auto* unit = Target()->Get<Craftable>();
  if (unit && !canFinish_) {
    for (const ItemConf& cost : BuildingInfo::GetBuildCostAfterById(unit->unitId, 1))
      if (GameManager::PlayerData().GetItemNum(cost.id) < cost.num) return ItemArt::GetItemSprite(cost.id);
  }
  // The comparison rests on the order of BuildingType: Community and what stands before it count
  // as homes.
  const bool isHome = unit && BuildDataManager::GetBuildTypeByUnitId(unit->unitId) <= BuildingType::Community;
  return isHome ? ItemArt::GetItemSprite(kPopulationKey) : "hammer";
}

void BubbleBuildStatePrefab::SetSwitchState(bool canFinish) {
  const bool same = std::exchange(canFinish_, canFinish) == canFinish;
  // Set before the early return, since what is lacking can change while canFinish stays the same.
  buildIcon->sprite = Picture();
  if (same) return;
  icon->object->SetActive(canFinish);
  flash->object->SetActive(canFinish);
  Rest();
  if (ActiveAndEnabled()) Animate();
}

// The tweens go first, or they would go on changing the values that are put back here.
void BubbleBuildStatePrefab::Rest() {
  Tween::KillAll(flash);
  Tween::KillAll(buildIcon->object);
  flash->alpha = 1;
  buildIcon->object->SetLocalScale(1);
}

void BubbleBuildStatePrefab::Animate() {
  if (!canFinish_) return;
  TweenOptions breathe{.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true};
  Tween::To<&Group::alpha>(flash.Get(), 0.3f, 0.5f, breathe);
  // Set between the two calls, so only the scaling waits.
  breathe.delay = 1.2f;
  Tween::Scale(buildIcon->object, 1.15f, 0.5f, breathe);
}

void BubbleBuildStatePrefab::PlayGuide() const {
  NewGuideModule& guides = GameManager::NewGuideModule();
  if (const auto* area = Target()->Get<AreaSelectable>()) {
    if (area->Holds(kBakery)) guides.TriggerGuide(GuideTypeAreaUnlockComBread);
    if (area->Holds(kFarmhouse)) guides.TriggerGuide(GuideTypeAreaComTenement);
  } else if (Target()->Get<Selectable>()) {
    const int next = guides.AutoPlayGuide();
    if (next != GuideTypeForComResidenceNew && next != GuideTypeForCompleteBuildBreadNew) return;
    guides.TriggerGuide(next);
    guides.TriggerUiGuide(next);
  }
}

// --- The others ---

void BubbleBuildCanUpgrade::Show(bool canUpgrade) {
  Upgrade->SetActive(canUpgrade);
  StashFull->SetActive(!canUpgrade);
}

void BubbleProductStatePrefab::InitProductData(std::vector<int> items,
                                               std::function<void(Object& from)> takeIn) {
  act_ = [this, takeIn = std::move(takeIn)] { takeIn(*Target()); };
  Box& box = *Box::Of(object);
  // A box 120 wide with a content of 100 leaves 20 around; three cells of 50 then make it 20 + 150
  // = 170.
  const float around = box.Size().x - Content->GetBox().Size().x;
  // The count is taken here because items is moved away below.
  box.SetSize({around + Content->cell.x * float(items.size()), box.Size().y});
  Content.Show(std::move(items), [](BubbleProductItem& cell, int itemId) {
    cell.icon->sprite = ItemArt::GetItemSprite(itemId);
  });
}

// --- Words ---

void BubbleOrderHelpTip::Show(std::string_view picture, int friendship, std::function<void()> act) {
  icon->sprite = picture;
  gain->object->SetActive(friendship > 0);
  gain->Set(fmt::format("+{}", friendship));
  act_ = std::move(act);
}

void BubbleNpcTipCommon::SetLabel(Phrase text, int itemId, NpcTipManner manner) {
  label->Set(std::move(text));
  icon->object->SetActive(itemId != 0);
  if (itemId != 0) icon->sprite = ItemArt::GetItemSprite(itemId);
  if (manner.closeOnClick) act_ = [this] { Close(); };
  // A timer of an earlier label must not close the new one.
  CancelInvokes();
  if (manner.seconds == 0) return;
  LeaveIn(manner.seconds);
  subscriptions_ += Subscribe<CloudsCome>([this](const CloudsCome&) { Close(); });
}

// Who has had to wait for the word is still heard to the end. Words that nobody has heard by then are old.
void BubbleNpcTipCommon::LeaveIn(double seconds) {
  // After 5 seconds, words heard for 2 stay for 3 more; those heard for 5 or not at all are
  // closed. At the second call the limit is 3 and they have been heard for 5, so they close.
  Invoke(float(seconds), [this, seconds] {
    const double heard = Run::Get<OneSpeaker>().HeardFor(*object);
    heard > 0 && heard < seconds ? LeaveIn(seconds - heard) : Close();
  });
}

}  // namespace game
