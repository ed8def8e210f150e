/*
 * Fills the bubbles that show the rewards of a chest. SetBubbleData makes a cell for each reward,
 * and InitDate gives it picture and number; the league's variant adds a text and a button that
 * leads to that league and closes the bubble.
 */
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

void TaskChestBubbleItem::InitDate(ItemConf reward) {
  const ItemType type = TypeOfItem(reward.id);
  icon->sprite = ItemArt::GetItemSprite(reward.id);
  // The scale is set in both cases, so a cell that showed a building before would get its usual
  // size back.
  icon->object->SetLocalScale(type == ItemType::Build ? 1.5f : 1);
  // For a treasure chest num isn't shown: the count is 1 whatever it holds.
  countText->Set(std::to_string(type == ItemType::TreasureChest ? 1 : reward.num));
}

void TaskChestBubble::SetBubbleData(const std::vector<ItemConf>& rewards) {
  itemParent.Show(rewards, &TaskChestBubbleItem::InitDate);
}

void TaskChestBubbleLeague::SetBubbleData(const std::vector<ItemConf>& rewards, LeagueMatchType type) {
  // JumpToLeague reads this at the tap, so it must match the rewards shown.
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
