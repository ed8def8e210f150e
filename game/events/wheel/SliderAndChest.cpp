#include "game/events/wheel/SliderAndChest.h"

#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/RewardDialogs.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ResourceWheelChestBubble, View, "ResourceWheel/ResourceChestBubble")
VIEW(WheelChestInfo, View, "ResourceWheel/WheelChestInfo")
VIEW(SliderAndChest, View, "ResourceWheel/SliderAndChest")

namespace {

enum RewardType { kDefault, kOptional };

ResourceWheelModule& Wheels() { return GameManager::ResourceWheelModule(); }

std::vector<ItemConf> RewardsOf(const ws::TurnProgressRwd& chest) {
  std::vector<ItemConf> rewards;
  for (const ws::CommonItemInfo& item : chest.rewardlist()) rewards.push_back({item.itemid(), item.itemcnt()});
  return rewards;
}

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

void ResourceWheelChestBubble::SetBubbleData(const ws::TurnProgressRwd& chest) {
  const std::vector<ItemConf> rewards = RewardsOf(chest);
  titleText->Set(chest.rewardtype() == kOptional && !rewards.empty()
                     ? LanguageHelper::Format(ChoiceKey(rewards.front().id), chest.rewardnumber())
                     : LanguageHelper::Text("Treasure_chest_reward"));
  TaskChestBubble::SetBubbleData(rewards);
}

// --- A chest ---

void WheelChestInfo::Awake() {
  chestButton->onClick.Add([this] { ChestButtonOnClick(); });
}

void WheelChestInfo::SetChestInfo(const ws::TurnProgressRwd& chest, int turnTableType) {
  chest_ = chest;
  turnTableType_ = turnTableType;
  chestPointsText->Set(std::to_string(chest.unlocknext()));
  chestImage->sprite = chest.rewardlevel() <= 2 ? "chest" : chest.rewardlevel() <= 4 ? "silver_chest" : "golden_chest";
  look->SetCurrentState(Wheels().GetRewardLevel(turnTableType) >= chest.rewardlevel()  ? "Claimed"
                        : Wheels().GetTotalCount(turnTableType) >= chest.unlocknext() ? "Ready"
                                                                                      : "Locked");
}

void WheelChestInfo::ChestButtonOnClick() {
  const int claimed = Wheels().GetRewardLevel(turnTableType_);
  if (claimed >= chest_.rewardlevel())
    return EventTipMessage::ShowTipMessage(LanguageHelper::Text("Claimed"));
  if (Wheels().GetTotalCount(turnTableType_) < chest_.unlocknext()) {
    if (auto* bubble = CommonBaseBubble::CreateBubble<ResourceWheelChestBubble>(*object))
      bubble->SetBubbleData(chest_);
    return;
  }
  if (chest_.rewardlevel() != claimed + 1)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Text("Please_collect_chest_first"));

  const auto claim = [type = turnTableType_, level = chest_.rewardlevel()](const std::vector<ItemConf>& rewards,
                                                                           const std::vector<int>& indexes) {
    const auto send = [type, level, indexes] {
      Wheels().AddRewardLevel(type);
      Wheels().SendGetTurnBoxProgressReq(type, level, indexes);
    };
    GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .webSendCallBack = send});
  };
  ResourceWheelOptionalRewardDialog::ShowDialog(RewardsOf(chest_), chest_.rewardnumber(), claim);
}

// --- The track ---

void SliderAndChest::InitData(int turnTableType) {
  turnTableType_ = turnTableType;
  UpdateData();
}

void SliderAndChest::UpdateData() {
  std::vector<ws::TurnProgressRwd> chests = Wheels().GetProgressBarReward(turnTableType_);
  if (chests.empty()) return LogError("转盘{}进度配置奖励异常", turnTableType_);
  std::vector<int> thresholds;
  for (const ws::TurnProgressRwd& chest : chests) thresholds.push_back(chest.unlocknext());
  const int spun = Wheels().GetTotalCount(turnTableType_);
  scheduleText->Set(fmt::format("{}/{}", spun, thresholds.back()));
  slider->value = ActivityModule::GetSliderValueByScoreAndRewardConf(spun, thresholds);
  chestInfos.Show(std::move(chests), [type = turnTableType_](WheelChestInfo& cell, const ws::TurnProgressRwd& chest) {
    cell.SetChestInfo(chest, type);
  });
}

}  // namespace game
