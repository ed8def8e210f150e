/*
 * Keeps one chest in step with its progress track and answers taps on it. InitChest stores the
 * model, and RefreshChest derives state_ from the track, then and on each change of progress. That
 * state picks the sprite and the look, drives the shine in Update, and decides whether a tap
 * claims or opens the bubble.
 */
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

// Compares left and right edges only, not height. A chest from 90 to 150 in a window from 100 to
// 400 does not count as inside; one without a scroll view does.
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
  // Has to come after model_ is stored, since it looks up the state by progKey and prog.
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
  // Checked anew in each Update because scrolling moves the chest without any change of progress.
  if (state_ == ProgState::Claimable) canGetVFX->SetActive(IsWhollyInItsTrack(*object));
}

void SliderChest::OnClickChest() {
  state_ == ProgState::Claimable ? ClaimAll() : ShowBubble();
  GameManager::GuideModule().PlayNextGuide();
}

// The tapped chest comes first, then the others that are claimable, in stage order. With 10 and 20
// claimable and 30 not yet reached, a tap on 20 claims 20, then 10.
void SliderChest::ClaimAll() const {
  CloverChestAnimDialogContext chests{.boxIcon =
                                          model_.AnimSprite.empty() ? model_.Sprite : model_.AnimSprite};
  const ProgDataItem& track = ProgressTracks().GetProgDataItem(model_.progKey);
  const auto add = [&](int threshold, const std::vector<ItemConf>& rewards) {
    // Threshold, key and sid are captured by value, because the dialog keeps this function and the
    // locals here are gone once ClaimAll returns.
    chests.claims.push_back({rewards, [threshold, key = model_.progKey, sid = track.sid] {
                               ProgressTracks().SendProgClaimReq(threshold, sid, key);
                               ProgressTracks().SetProgClaim(threshold, sid, key);
                             }});
  };
  add(model_.prog, model_.rewards);
  for (const ProgDataItem::Stage& stage : track.stageInfo)
    if (stage.prog != model_.prog && track.StateOf(stage.prog) == ProgState::Claimable)
      add(stage.prog, stage.rewards);
  CloverChestAnimDialog::ShowDialog(chests);
}

void SliderChest::ShowBubble() {
  CommonBaseBubble::Open<TaskChestBubble>(*object, model_.rewards, directionype);
}

void SliderChestLeague::ShowBubble() {
  // Any key other than guildLeague counts as Order.
  const auto league =
      model_.progKey == ProgKey::guildLeague ? LeagueMatchType::LaborUnion : LeagueMatchType::Order;
  CommonBaseBubble::CreateBubble<TaskChestBubbleLeague>(*object, directionype)
      ->SetBubbleData(model_.rewards, league);
}

}  // namespace game
