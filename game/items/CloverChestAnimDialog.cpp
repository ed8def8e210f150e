/*
 * Hands rewards over with an animated chest. ShowDialog first books the claims and adds them to
 * the granted rewards, then opens the window, waits behind one that is already open, or books the
 * rewards itself if no window can be shown. ShowStart registers the gain and plays the chest or
 * skips it; ShowRewards then pops up the slots in turn and offers the exit button last.
 */
#include "game/items/CloverChestAnimDialog.h"

#include "engine/ui/ViewBuilder.h"
#include "game/config/records/ConfigEnums.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shop/chests/ChestCardDialog.h"
#include "game/tasks/TaskDialogUpdate.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {

VIEW(CloverChestAnimSlot, View)
VIEW(CloverChestAnimDialog, UI::Dialog)

namespace {

constexpr float kOpening = 1, kBetweenRewards = 0.1f;  // seconds

// Null for the card of a worker whom nobody knows.
Object* MakeSlot(ItemConf reward, Object* parent) {
  if (TypeOfItem(reward.id) != ItemType::Npc) {
    auto* slot = Run::Get<Views>().Open<CloverChestAnimSlot>(parent);
    slot->SetReward(reward);
    return slot->object;
  }
  const std::vector<WorkerCard> cards = WorkerCard::Among({reward});
  if (cards.empty()) return nullptr;
  auto* slot = Run::Get<Views>().Open<CardItemAnimSlot>(parent);
  slot->SetSlotInfo(cards.front());
  return slot->object;
}

// Shared by the window and by the path without one, so that the caller's action goes along with
// the rewards in both.
ResourcesAddEvent GainOf(const CloverChestAnimDialogContext& context) {
  return {.itemList = context.rewardList, .addData = AddData::Done, .webSendCallBack = context.action};
}

}  // namespace

void CloverChestAnimSlot::SetReward(ItemConf reward) {
  Box::Of(object)->about = reward.id;
  look->SetCurrentState(TypeOfItem(reward.id) == ItemType::IsLandCard ? "Card" : "Item");
  itemIcon->sprite = ItemArt::GetItemSprite(reward.id);
  amount->Set(fmt::format("x{}", reward.num));
}

void CloverChestAnimDialog::ShowDialog(CloverChestAnimDialogContext context) {
  // The claims are taken out of the context before it is copied for later. A waiting context goes
  // through ShowDialog a second time, and would otherwise book and request the same rewards again.
  for (const auto& [rewards, ask] : std::exchange(context.claims, {})) {
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = rewards, .isAnim = false, .webSendCallBack = ask});
    std::ranges::copy(rewards, std::back_inserter(context.rewardList));
    context.rewardList = MergeItem(context.rewardList);
  }
  if (auto* open = GameManager::UIModule().FindDialog<CloverChestAnimDialog>()) {
    std::function<void()>& afterwards = open->dialogContext.onCloseAction;
    // Each newcomer wraps what waited before it. With A open and B and C waiting, the close action
    // of A shows B first; the call for C then finds B open and queues behind it, so the order of
    // arrival is kept.
    afterwards = [earlier = afterwards, context] {
      if (earlier) earlier();
      ShowDialog(context);
    };
  } else if (!UI::Show<CloverChestAnimDialog>(context)) {
    // No window will hand these over, so they are booked here, and the update that CloseStart
    // would publish is sent as well.
    GameManager::PlayerData().AddPlayerResources(GainOf(context));
    Publish(TaskDialogUpdate());
  }
}

void CloverChestAnimDialog::ShowStart() {
  // Stands before the early return below, so that the gain is registered with or without a chest.
  Keep(GainOf(dialogContext), *rewardLayout->object);
  if (!dialogContext.title.empty()) titleText->Set(dialogContext.title);
  if (!dialogContext.isBoxEnabled) {
    animator->Play("Rewards");
    return ShowRewards();
  }
  if (!dialogContext.boxIcon.empty()) chestIcon->sprite = dialogContext.boxIcon;
  animator->Play("Open");
  Reveal(kOpening, [this] {
    UGMAnimUtil::SwingLid(*chestIcon);
    animator->Play("Stands");
    // They rise from the chest, clear of it.
    constexpr Vec3 kInside(0, -60, 0), kAbove(0, 260, 0);
    Object& rewards = *rewardLayout->object;
    rewards.SetLocalPosition(kInside);
    Tween::Move(&rewards, kAbove, 0.4f, {.ease = Ease::OutBack});
    ShowRewards();
  });
}

void CloverChestAnimDialog::ShowRewards() {
  sparkles->Burst();
  Celebration::Announce(
      {.size = std::max(Celebration::Size::Medium, Celebration::SizeFor(dialogContext.rewardList)),
       .place = chestIcon->GetBox().OnScreen().Center()});
  continueTxt->object->SetActive(true);
  float delay = 0;
  for (const ItemConf& reward : dialogContext.rewardList) {
    Object* slot = MakeSlot(reward, rewardLayout->object);
    // A skipped reward adds no delay, so it leaves no pause between its neighbours.
    if (!slot) continue;
    slot->SetLocalScale(0);
    // The delay grows before it is used: three slots appear after 0.1, 0.2 and 0.3 seconds, and
    // the exit button kAdmired after the last.
    Reveal(delay += kBetweenRewards, [slot] { UGMAnimUtil::PopIn(*slot, 0); });
  }
  Reveal(delay + kAdmired, [this] {
    continueTxt->object->SetActive(false);  // the button says it
    exitBtn->object->SetActive(true);
  });
}

void CloverChestAnimDialog::CloseStart() {
  PrizeDialog::CloseStart();
  Publish(TaskDialogUpdate());
}

}  // namespace game
