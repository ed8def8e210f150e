/*
 * Turns item ids and amounts into the words and pictures of small cells, with two functions that
 * build phrases for other windows too. The cells read the player's stock and buildings only when
 * they are set and listen to nothing, so whoever shows them sets them again after a change.
 */
#include "game/items/ItemCells.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(CommonRewardItem, View)
VIEW(NpcUpButItem, View)
VIEW(CommonItem, View)

Phrase HeldOfNeeded(int held, int needed, std::string_view colorOfLack) {
  const Phrase count = std::to_string(held);
  // Having just enough is no lack: 3 of 3 stays plain. Only the held number is coloured.
  return (held < needed ? Phrase::Colored(colorOfLack, count) : count) + fmt::format("/{}", needed);
}

Phrase ListOf(const std::vector<ItemConf>& items) {
  Phrase list;
  for (const ItemConf& item : items) {
    Phrase name = ItemInfo::GetNameByUnitId(item.id);
    if (name.empty()) name = LanguageHelper::Text(ItemInfo::GetItemNameById(item.id));  // people
    // The separator goes before every entry but the first, so no items give an empty phrase.
    list += (list.empty() ? "" : ", ") + LanguageHelper::Format("item_in_list", item.num, name);
  }
  return list;
}

void CommonRewardItem::SetRewardItemInfo(ItemConf reward) {
  itemIcon->sprite = ItemArt::GetItemSprite(reward.id);
  itemAmount->Set(std::to_string(reward.num));
}

void CommonRewardItem::ShowFirst(const std::vector<ItemConf>& rewards) {
  if (rewards.empty()) return;
  // Box and picture take the same reward, so what is told of the cell fits what it shows.
  Box::Of(object)->about = TopicOf(rewards.front());
  SetRewardItemInfo(rewards.front());
}

void NpcUpButItem::SetRewardItemInfo(ItemConf cost) {
  itemIcon->sprite = ItemArt::GetItemSprite(cost.id);
  const bool isShort = GameManager::PlayerData().GetItemNum(cost.id) < cost.num;
  const Phrase amount = std::to_string(cost.num);
  itemAmount->Set(isShort ? Phrase::Colored("#FB5151", amount) : amount);
}

void CommonItem::SetItemData(int itemId) {
  const bool isBuilding = TypeOfItem(itemId) == ItemType::Build;
  icon->sprite = ItemArt::GetItemSprite(itemId);
  nameText->Set(LanguageHelper::Text(isBuilding ? BuildingInfo::GetBuildNameById(itemId)
                                                : ItemInfo::GetItemNameById(itemId)));
  // Switched both ways, so a cell that showed a building before loses its number when it gets
  // another item.
  countText->object->SetActive(isBuilding);
  if (!isBuilding) return;
  const UserResourceManager& island = GameManager::UserResourceManager();
  // What GetUnlockAreaBuildNum counts is taken off: 7 buildings with 2 of those show 5.
  countText->Set(std::to_string(island.GetBuildNum(itemId) - island.GetUnlockAreaBuildNum(itemId)));
}

}  // namespace game
