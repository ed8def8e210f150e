/*
 * Shows how far the player's spins have come along an arc of chests, and hands out what the chests
 * hold. InitData makes as many chest views as the wheel has steps, UpdateData gives them their
 * state, and UpdateSliderData moves the filling; whenever the arc turns, PlaceChests moves chests,
 * marker and arrows along with it. Spins and claimed levels are kept in Wheels() and read anew on
 * each update and tap, so after a change there UpdateData must be called for the looks to follow.
 */
#include "game/events/wheel/SliderAndChest.h"

#include "engine/core/Log.h"
#include "engine/ui/ViewBuilder.h"
#include "game/base/kits/StringKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/RewardDialogs.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ResourceWheelChestBubble, View)
VIEW(WheelChestInfo, View)
VIEW(SliderAndChest, View)

namespace {

enum RewardType { kDefault, kOptional };

// Judges by a single item, so a chest of choice is named after its first reward. Types without a
// case of their own get the last text.
std::string_view ChoiceKey(int itemId) {
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::BuildingPdt:
      return "building_materials_of_your_choice";
    case ItemUseingType::WarehouseUpgradesPdt:
      return "Warehouse_materials_of_your_choice";
    case ItemUseingType::GraphicLockMaterial:
      return "Unlock_materials_for_your_choice";
    default:
      return "Npc_fragments_of_your_choice";
  }
}

}  // namespace

// A chest of choice shows one cell with the sum instead of its list: 2 picks of 10 each give x20,
// and the title names 20 as well. An empty list is never treated as a choice, since front() would
// have nothing to read.
void ResourceWheelChestBubble::SetBubbleData(const ws::TurnProgressRwd& chest) {
  std::vector<ItemConf> rewards = ToItemConfs(chest.rewardlist());
  const bool isChoice = chest.rewardtype() == kOptional && !rewards.empty();
  if (isChoice)
    rewards = {{rewards.front().id, chest.rewardnumber() * rewards.front().num}};  // all bring as many
  titleText->Set(isChoice ? LanguageHelper::Format(ChoiceKey(rewards.front().id), rewards.front().num)
                          : LanguageHelper::Text("Treasure_chest_reward"));
  itemParent.Show(rewards, [isChoice](TaskChestBubbleItem& cell, ItemConf reward) {
    cell.icon->sprite = isChoice ? "Icon_Optional" : ItemArt::GetItemSprite(reward.id);
    cell.countText->Set(fmt::format("x{}", reward.num));
  });
}

// --- A chest ---

void WheelChestInfo::Awake() {
  chestButton->onClick.Add([this] { ChestButtonOnClick(); });
}

void WheelChestInfo::SetChestInfo(const ws::TurnProgressRwd& chest, int turnTableType) {
  chest_ = chest;
  turnTableType_ = turnTableType;
  chestPointsText->Set(std::to_string(chest.unlocknext()));
  chestImage->sprite = chest.rewardlevel() <= 2   ? "chest"
                       : chest.rewardlevel() <= 4 ? "silver_chest"
                                                  : "golden_chest";
  // Claimed is tested first, because a claimed chest has its spins too and would otherwise look
  // ready. The claimed level covers all below it: at 2, chests 1 and 2 are claimed.
  look->SetCurrentState(Wheels().GetRewardLevel(turnTableType) >= chest.rewardlevel() ? "Claimed"
                        : Wheels().GetTotalCount(turnTableType) >= chest.unlocknext() ? "Ready"
                                                                                      : "Locked");
}

void WheelChestInfo::ChestButtonOnClick() {
  const int claimed = Wheels().GetRewardLevel(turnTableType_);
  if (claimed >= chest_.rewardlevel()) return Toast("Claimed");
  if (Wheels().GetTotalCount(turnTableType_) < chest_.unlocknext()) {
    CommonBaseBubble::Open<ResourceWheelChestBubble>(*object, chest_);
    return;
  }
  // Chests are claimed in order. AddRewardLevel is told no level, so with 1 claimed, taking chest
  // 3 before chest 2 would leave the count on the wrong chest.
  if (chest_.rewardlevel() != claimed + 1) return Toast("Please_collect_chest_first");

  // Holds type and level by value and not the view, as the dialog calls it later and InitData may
  // have destroyed this chest by then. Rewards and level are booked here at once; the request
  // follows without its answer being awaited.
  const auto claim = [type = turnTableType_, level = chest_.rewardlevel()](
                         const std::vector<ItemConf>& rewards, const std::vector<int>& indexes) {
    GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .isAnim = false});
    Wheels().AddRewardLevel(type);
    Wheels().SendGetTurnBoxProgressReq(type, level, indexes);
  };
  ResourceWheelOptionalRewardDialog::ShowDialog(ToItemConfs(chest_.rewardlist()), chest_.rewardnumber(),
                                                claim);
}

// Fades a chest out over 60 units beyond either end of the visible stretch. At y = 365 it is 15
// beyond, which gives 1 - 15 / 60 = 0.75; at 380 it is down to 0.5 and takes no more touches, so a
// faint chest can't be tapped.
void WheelChestInfo::Place(Vec2 at) {
  constexpr float kMaxY = 350, kMinY = -330, kFadingRange = 60;
  Box::Of(object)->SetPosition(at);
  const float beyond = std::max({at.y - kMaxY, kMinY - at.y, 0.f});
  canvasGroup->alpha = std::max(0.f, 1 - beyond / kFadingRange);
  canvasGroup->takesTouches = canvasGroup->alpha > 0.5f;
}

// --- The track ---

void SliderAndChest::Awake() {
  subscriptions_ += arcSlider->onTurned.Subscribe([this] { PlaceChests(); });
  upButton->onClick.Add([this] { TurnTo(-ArcSlider::kScale); });
  downButton->onClick.Add([this] { TurnTo(0); });
}

void SliderAndChest::InitData(int turnTableType) {
  turnTableType_ = turnTableType;
  const std::vector<ws::TurnProgressRwd> chests = Wheels().GetProgressBarReward(turnTableType);
  // Must return before UpdateData, which calls back here when there are no chests; the two would
  // go round for ever.
  if (chests.empty()) return LogError("转盘{}进度配置奖励异常", turnTableType);
  // Views that exist are used again for another wheel; only the difference is destroyed or made.
  while (chestInfos_.size() > chests.size()) {
    chestInfos_.back()->object->DestroyNow();
    chestInfos_.pop_back();
  }
  while (chestInfos_.size() < chests.size()) {
    auto* chest = Run::Get<Views>().Open<WheelChestInfo>(chestParent);
    chest->object->name = std::to_string(chestInfos_.size());
    chestInfos_.emplace_back(chest);
  }
  UpdateData();
}

void SliderAndChest::UpdateData() {
  const std::vector<ws::TurnProgressRwd> chests = Wheels().GetProgressBarReward(turnTableType_);
  // The steps may have changed since InitData. It evens out the numbers and calls back, and the
  // second pass gets through.
  if (chests.empty() || chests.size() != chestInfos_.size()) return InitData(turnTableType_);
  for (size_t i = 0; i < chests.size(); ++i) chestInfos_[i]->SetChestInfo(chests[i], turnTableType_);
  UpdateSliderData();
}

void SliderAndChest::UpdateSliderData() {
  constexpr float kSeconds = 0.5f;
  std::vector<int> thresholds;
  for (const ws::TurnProgressRwd& chest : Wheels().GetProgressBarReward(turnTableType_))
    thresholds.push_back(chest.unlocknext());
  const int spun = Wheels().GetTotalCount(turnTableType_);
  // Needs at least one chest for back(), which UpdateData has made sure of.
  scheduleText->Set(StringKit::OutOf(spun, thresholds.back()));
  const float value = ActivityModule::GetSliderValueByScoreAndRewardConf(spun, thresholds);
  filling_.Kill();
  // Starts from the filling as it stands, so an update in the middle of a tween goes on without a
  // jump.
  filling_ = Tween::Value<float>(this, arcSlider->Fill(), value, kSeconds,
                                 [this](const float& now) { arcSlider->SetFill(now); });
  // A turn begun by an arrow would otherwise pull against the new location.
  turning_.Kill();
  arcSlider->LocationSlider(value);
}

void SliderAndChest::TurnTo(float angle) {
  turning_.Kill();
  turning_ = Tween::Value<float>(this, arcSlider->Angle(), angle, 0.25f,
                                 [this](const float& now) { arcSlider->Turn(now); });
}

void SliderAndChest::PlaceChests() {
  // Chests stand at even distances, whatever spins they ask for: five of them at 0.2, 0.4 and so
  // on up to 1, the end of the arc.
  for (size_t i = 0; i < chestInfos_.size(); ++i)
    chestInfos_[i]->Place(arcSlider->PointAt(float(i + 1) / float(chestInfos_.size())));
  Box::Of(scheduleIcon)->SetPosition(arcSlider->PointAt(arcSlider->Fill()));
  scheduleIcon->SetActive(arcSlider->Shows(arcSlider->Fill()));
  UpdateButtonCanvasGroup();
}

// The angle runs from 0 at the start down to -kScale. The down button appears from -1 on, and the
// up button goes 6 before the far end, so neither offers a way that is already used up.
void SliderAndChest::UpdateButtonCanvasGroup() {
  constexpr float kAtTheStart = -1, kUpButtonHidden = 6;
  const auto show = [](Button& button, bool isShown) {
    // interactable doubles as the memory of what was last asked for. This is called again with
    // each turn of the arc, and without the test the tween would keep starting over.
    if (button.interactable == isShown) return;
    button.interactable = isShown;
    // A tween still hiding the button would switch it off at its end, even though it has been
    // asked for again.
    Tween::KillAll(button.object);
    // On in both cases, so that the shrinking is seen as well; onComplete then settles whether it
    // stays.
    button.object->SetActive(true);
    Tween::Scale(button.object, isShown ? 1.f : 0.f, 0.1f,
                 {.onComplete = [&button, isShown] { button.object->SetActive(isShown); }});
  };
  show(*downButton, arcSlider->Angle() <= kAtTheStart);
  show(*upButton, arcSlider->Angle() >= -(ArcSlider::kScale - kUpButtonHidden));
}

}  // namespace game
