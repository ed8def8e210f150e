/*
 * Shows a reward chest and decides what a tap on it does. SetChestState has to come first, since
 * it stores the rewards, the claim and the side that the click uses later. A claimable chest sends
 * its claim, at once or through a dialog; any other opens a bubble with its contents.
 */
#include "game/minigames/hub/island/IslandChestItem.h"

#include "engine/core/Run.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/items/IsLandCardBubble.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskArrows.h"
#include "game/tasks/TaskChestBubble.h"

namespace game {

VIEW(IslandChestItem, View)

namespace {

// Outlasts the chest's window. A refusal or a lost connection brings the whole state instead of an answer.
struct AwaitedCards {
  Subscriptions answer;
};

void ShowCardsWhenTheyCome(int chestId) {
  Subscriptions& answer = Run::Get<AwaitedCards>().answer;
  // A new claim drops the wait of the one before, so one answer can't open two windows.
  answer.End();
  answer += GameManager::StashModule().userResourceChangeAction.Subscribe(
      [chestId, &answer](const std::vector<ItemConf>& changes, const std::string& cause) {
        if (cause != "activity.prog.claim") return;
        answer.End();
        CloverChestAnimDialog::ShowDialog(
            {.rewardList = changes, .boxIcon = ItemArt::GetItemSprite(chestId)});
      });
  answer +=
      Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe([&answer](const auto&) { answer.End(); });
}

}  // namespace

void IslandChestItem::Awake() {
  button->onClick.Add([this] { OnClickChest(); });
}

void IslandChestItem::SetChestState(ProgState state, std::vector<ItemConf> rewards,
                                    std::function<void()> claim, CommonBaseBubble::Side side) {
  state_ = state;
  rewards_ = std::move(rewards);
  claim_ = std::move(claim);
  side_ = side;
  const auto isChest = [](ItemConf reward) { return TypeOfItem(reward.id) == ItemType::TreasureChest; };
  const auto chest = std::ranges::find_if(rewards_, isChest);
  // Zero stands for no treasure chest among the rewards; it picks the general icon here and the
  // other branch on a click.
  chestId_ = chest == rewards_.end() ? 0 : chest->id;
  chestIcon->sprite = chestId_ ? ItemArt::GetChestSprite(chestId_) : "chest";
  look->SetCurrentState(state);
}

void IslandChestItem::RefreshVfx(const Object& list) {
  if (state_ == ProgState::Claimable) TaskArrows::IsUIElementWrapped(*object, list, *chestVfx);
}

void IslandChestItem::OnClickChest() {
  if (state_ == ProgState::Claimable) {
    if (chestId_) {
      // Listening starts before the claim is sent, so that the answer can't slip by.
      ShowCardsWhenTheyCome(chestId_);
      return claim_();
    }
    // Without a treasure chest the contents are known beforehand, so the dialog shows them and is
    // handed the claim itself.
    return CloverChestAnimDialog::ShowDialog({.claims = {{rewards_, claim_}}, .isBoxEnabled = false});
  }
  if (chestId_)
    CommonBaseBubble::Open<IsLandCardBubble>(*object, chestId_, CommonBaseBubble::Side::Down);
  else if (side_ == CommonBaseBubble::Side::Up)
    CommonBaseBubble::Open<TaskChestBubbleUp>(*object, rewards_);
  else
    CommonBaseBubble::Open<TaskChestBubble>(*object, rewards_);
}

}  // namespace game
