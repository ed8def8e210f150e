/*
 * Fills a fixed row of icon and number pairs from a list of costs, and hides the pairs without a
 * cost. The line for stored copies goes through the same method first and then overwrites the
 * first pair. The list of costs at completion is built apart from the row, as plain text.
 */
#include "game/map/store/BuildCosts.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {

WIDGET(BuildCosts)

void BuildCosts::Show(const std::vector<ItemConf>& costs, bool toPay) {
  for (size_t i = 0; i < costIcon.size(); ++i) {
    const bool isShown = i == 0 || i < costs.size();
    costIcon[i]->object->SetActive(isShown);
    costNumber[i]->object->SetActive(isShown);
    if (!isShown) continue;
    // The first pair is shown even for an empty list, which has no element to read. A coin cost of
    // 0 stands in and reads as free.
    const ItemConf cost = costs.empty() ? ItemConf{kCoinKey, 0} : costs[i];
    const Phrase number =
        cost.num == 0 ? LanguageHelper::Text("free") : Phrase(ItemInfo::GetItemCount(cost.num));
    costIcon[i]->sprite = ItemArt::GetItemSprite(cost.id);
    costNumber[i]->Set(toPay && GameManager::PlayerData().GetItemNum(cost.id) < cost.num ? Short(number)
                                                                                         : number);
  }
}

void BuildCosts::ShowStored(int count) {
  // Hides the second pair, which may still show the price of an earlier unit.
  Show({});
  costIcon[0]->sprite = "Icon_Recycle";
  costNumber[0]->Set(std::to_string(count));
}

Phrase BuildCosts::ToFinish(int unitId) {
  Phrase list;
  for (const ItemConf& item : BuildingInfo::GetBuildCostAfterById(unitId, 1))
    list = list + (list.Str().empty() ? "" : ", ") + ItemInfo::GetNameByUnitId(item.id) +
           fmt::format(" {}/{}", GameManager::PlayerData().GetItemNum(item.id), item.num);
  return list;
}

}  // namespace game
