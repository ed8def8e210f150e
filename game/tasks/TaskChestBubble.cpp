#include "game/tasks/TaskChestBubble.h"

#include "engine/core/EnumNames.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(TaskChestBubbleItem, View)
VIEW(TaskChestBubble, View)
VIEW(TaskChestBubbleRight, View)
VIEW(TaskChestBubbleUp, View)
VIEW(MergeChestBubble, View)
VIEW(TaskChestBubbleLeague, View)
VIEW(TaskTipsChestBubble, View)

void TaskChestBubbleItem::InitDate(int itemId, int count) {
  const bool isChest = TypeOfItem(itemId) == ItemType::TreasureChest;
  icon->sprite = ItemArt::GetItemSprite(itemId);
  icon->object->SetLocalScale(TypeOfItem(itemId) == ItemType::Build ? 1.5f : 1);
  countText->Set(std::to_string(isChest ? 1 : count));
}

void TaskChestBubble::SetBubbleData(const std::vector<ItemConf>& rewards) {
  itemParent.Show(rewards,
                  [](TaskChestBubbleItem& cell, ItemConf reward) { cell.InitDate(reward.id, reward.num); });
}

void TaskChestBubbleLeague::SetBubbleData(const std::vector<ItemConf>& rewards, LeagueMatchType type) {
  league = type;
  clickMode = false;
  leagueText->Set(LanguageHelper::Text(EnumName(type) + "_bubbleDesc"));
  goButton->onClick.Set([this] { JumpToLeague(); });
  TaskChestBubble::SetBubbleData(rewards);
}

void TaskChestBubbleLeague::JumpToLeague() {
  GameManager::LeagueMatchModule().OnClickGoBtnEvent(league);
  CloseBubble();
}

}  // namespace game
