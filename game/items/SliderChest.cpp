#include "game/items/SliderChest.h"

#include "engine/ui/ScrollView.h"
#include "game/events/RewardDialogs.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskChestBubble.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(SliderChest, View)
VIEW(SliderChestLeague, View)

namespace {

bool IsWhollyInItsTrack(const Object& chest) {
  const ScrollView* track = chest.GetInParent<ScrollView>();
  if (!track) return true;
  const Rect own = Box::Of(&chest)->OnScreen(), window = track->GetBox().OnScreen();
  return own.x >= window.x && own.Right() <= window.Right();
}

}  // namespace

void SliderChest::Awake() {
  button->onClick.Add([this] { OnClickChest(); });
  subscriptions_ += GameManager::ProgDataModule().OnProgChange.Subscribe([this] { RefreshChest(); });
}

void SliderChest::InitChest(ChestListItemModel model) {
  model_ = std::move(model);
  progressValue->Set(ItemInfo::GetItemCount(model_.prog));
  RefreshChest();
}

void SliderChest::RefreshChest() {
  state_ = GameManager::ProgDataModule().GetProgDataItem(model_.progKey).StateOf(model_.prog);
  const bool locked = state_ == ProgState::UnClaimable, claimable = state_ == ProgState::Claimable;
  chestImage->sprite = locked && !model_.LockSprite.empty() ? model_.LockSprite : model_.Sprite;
  look->SetCurrentState(state_);
  if (claimable && GameManager::TaskModule().IsTask(0))
    GameManager::TaskModule().AddArrow(*chestImage->object);
}

void SliderChest::Update() {
  if (state_ == ProgState::Claimable) canGetVFX->SetActive(IsWhollyInItsTrack(*object));
}

void SliderChest::OnClickChest() {
  if (state_ == ProgState::Claimable) {
    const ChestListItemModel chest = model_;  // its list may fill it anew when it hears of the claim
    const auto claim = [chest] {
      ProgDataModule& tracks = GameManager::ProgDataModule();
      const int sid = tracks.GetProgDataItem(chest.progKey).sid;
      tracks.SendProgClaimReq(chest.prog, sid, chest.progKey);
      tracks.SetProgClaim(chest.prog, sid, chest.progKey);
    };
    CloverChestAnimDialog::ShowDialog({.rewardList = chest.rewards,
                                       .boxIcon = chest.AnimSprite.empty() ? chest.Sprite : chest.AnimSprite,
                                       .claim = claim});
  } else {
    ShowBubble();
  }
  GameManager::GuideModule().PlayNextGuide();
}

void SliderChest::ShowBubble() {
  CommonBaseBubble::Open<TaskChestBubble>(*object, model_.rewards, directionype);
}

void SliderChestLeague::ShowBubble() {
  const auto league =
      model_.progKey == ProgKey::guildLeague ? LeagueMatchType::LaborUnion : LeagueMatchType::Order;
  auto* bubble = CommonBaseBubble::CreateBubble<TaskChestBubbleLeague>(*object, directionype);
  if (bubble) bubble->SetBubbleData(model_.rewards, league);
}

}  // namespace game
