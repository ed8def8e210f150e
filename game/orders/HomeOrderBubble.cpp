/*
 * Lists an order's goods with what the player holds of each, shows the reward, and leads to
 * whatever is missing. SetBubbleData makes one row per slot; both a row's button and the big one
 * close the bubble before they jump.
 */
#include "game/orders/HomeOrderBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/orders/HomeOrderPanel.h"
#include "game/orders/OrderManager.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {

VIEW(HomeOrderBubbleSlot, View)
VIEW(HomeOrderBubble, View)

void HomeOrderBubbleSlot::SetData(ItemConf needed, std::function<void()> closeAction) {
  const int held = GameManager::PlayerData().GetItemNum(needed.id);
  icon->sprite = ItemArt::GetItemSprite(needed.id);
  slider->text = fmt::format("{}/{}", held, needed.num);
  // Kept between 0 and 1: 3 of 4 gives 0.75, and 6 of 4 gives 1. The max avoids dividing by zero.
  slider->value = std::min(1.f, float(held) / float(std::max(1, needed.num)));
  about->onClick.Set([this, needed] { CommonBaseBubble::Open<CommonItemBubble>(*icon->object, needed.id); });
  CommonItemBubble::TellWhoHolds(*about, needed.id);
  // The action is copied into the handler, which outlives this call.
  getBtn->onClick.Set([lacking = ItemConf{needed.id, needed.num - held}, closeAction] {
    closeAction();
    ItemJumps::GetItemJump({lacking});
  });
}

void HomeOrderBubble::SetBubbleData(const ws::UserOrderInfo& order) {
  clickMode = false;
  // The button keeps its own copy, as the order may be replaced while the bubble is open.
  const std::vector<ItemConf> needs = ToItemConfs(order.slots());
  orderSlotInfoParent.Show(needs, [this](HomeOrderBubbleSlot& row, ItemConf need) {
    row.SetData(need, [this] { CloseBubble(); });
  });
  rewardParent.Show(ToItemConfs(order.orderreward()), &CommonRewardItem::SetRewardItemInfo);
  goBtn->text = LanguageHelper::Text(OrderManager::IsMeetCondition(order) ? "tradingpost_button2" : "go");
  goBtn->onClick.Set([this, needs] { SendOrder(needs); });
  if (GameManager::GuideModule().IsGuideUnDo(GuideTypeGetTrading)) HomeOrderItem::AddArrow(*goBtn->object);
}

// Delivering is the card's part: this only leads to what is missing.
void HomeOrderBubble::SendOrder(const std::vector<ItemConf>& needs) {
  CloseBubble();
  // Worked out at the tap, so goods that came in since the bubble opened are no longer looked for.
  ItemJumps::GetItemJump(MissingResources::Of(needs));
}

}  // namespace game
