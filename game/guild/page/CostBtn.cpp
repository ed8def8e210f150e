/*
 * Shows goods as cells and makes a button of a price. CostBtn hands its cost to the panel for
 * display, then weighs it at each tap and either raises OnClickEvent or calls resNoEnough.
 */
#include "game/guild/page/CostBtn.h"

#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(RewardDisplayItem, View)
VIEW(RewardDisplayPanel, View)
VIEW(CostBtn, View)

void RewardDisplayItem::Setup(const ItemConf& item) {
  icon->sprite = ItemArt::GetItemSprite(item.id);
  countText->Set(std::to_string(item.num));
}

void RewardDisplayPanel::Setup(const std::vector<ItemConf>& items) {
  UIUtil::WidenFor(*this, *costContent, int(items.size()));
  costContent.Show(items, [this](RewardDisplayItem& cell, const ItemConf& item) {
    cell.Setup(item);
    // Set replaces the handler, so filling a cell again doesn't stack taps.
    cell.frame->onClick.Set([this, item] { OnClickAction.Raise(item); });
  });
}

std::vector<RewardDisplayItem*> RewardDisplayPanel::GetDisplayItems() const {
  std::vector<RewardDisplayItem*> cells;
  // Places without a cell are skipped, so the result can be shorter than Count.
  for (int place = 0; place < costContent->Count(); ++place)
    if (RewardDisplayItem* cell = costContent[place]) cells.push_back(cell);
  return cells;
}

void CostBtn::Setup(std::vector<ItemConf> cost, std::function<void()> resNoEnough) {
  rewardDisplayPanel->Setup(cost);
  freeText->SetActive(cost.empty());
  // The cost is moved last, after the lines above have read it. Holdings are looked up at the tap:
  // for a price of 100, 100 pays and 99 doesn't. An empty cost passes.
  button->onClick.Set([this, cost = std::move(cost), resNoEnough = std::move(resNoEnough)] {
    const bool canPay = std::ranges::all_of(
        cost, [](const ItemConf& item) { return GameManager::PlayerData().GetItemNum(item.id) >= item.num; });
    if (canPay)
      OnClickEvent.Raise();
    else if (resNoEnough)
      resNoEnough();
  });
}

}  // namespace game
