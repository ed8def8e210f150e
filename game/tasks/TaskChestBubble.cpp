#include "game/tasks/TaskChestBubble.h"

#include "engine/core/EnumNames.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(TaskChestBubbleItem, View, "Info/TaskChestBubbleItem")
VIEW(TaskChestBubble, View, "Info/TaskChestBubble")
VIEW(TaskChestBubbleRight, View, "Info/TaskChestBubbleRight")
VIEW(TaskChestBubbleUp, View, "Info/TaskChestBubbleUp")
VIEW(MergeChestBubble, View, "Info/MergeChestBubble")
VIEW(TaskChestBubbleLeague, View, "Info/TaskChestBubbleLeague")
VIEW(TaskTipsChestBubble, View, "Info/TaskTipsChestBubble")

void TaskChestBubbleItem::InitDate(int itemId, int count) {
  const bool isChest = TypeOfItem(itemId) == ItemType::TreasureChest;
  icon->sprite = isChest ? ItemArt::GetChestSprite(itemId) : ItemArt::GetItemSprite(itemId);
  icon->object->SetLocalScale(TypeOfItem(itemId) == ItemType::Build ? 1.5f : 1);
  countText->Set(std::to_string(isChest ? 1 : count));
}

void TaskChestBubble::SetBubbleData(const std::vector<ItemConf>& rewards) {
  for (const auto [id, count] : rewards) {
    if (auto* cell = Run::Get<Views>().Open<TaskChestBubbleItem>(itemParent)) cell->InitDate(id, count);
  }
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
