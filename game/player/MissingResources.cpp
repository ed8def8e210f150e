/*
 * Works out what the player lacks and leads to a way of getting it: a shop, the window that sells
 * missing goods for gems, or a tip. Of does the arithmetic for the button, the offer and the
 * purchase. Pay takes the costs from NewPlayerData once IsResourceEnough has agreed, while Obtain
 * and CommonVerifyResources hold back a callback until the goods are there or bought.
 */
#include "game/player/MissingResources.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/daily/DragonGiftDialog.h"
#include "game/tasks/TaskJumps.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// Obtain goes through these in this order, so a lack of people is dealt with before one of coins,
// and coins before gems.
constexpr int kUnsold[] = {kPopulationKey, kCoinKey, kDiamondKey};

}  // namespace

std::vector<ItemConf> MissingResources::Of(std::span<const ItemConf> needs) {
  // Merged first, because each entry is then compared with the whole stock. Two entries of 3
  // become one of 6, and with 4 in store 2 are missing; taken singly, neither would seem short.
  std::vector<ItemConf> missing = MergeItem({needs.begin(), needs.end()});
  for (ItemConf& item : missing) item.num = GameManager::PlayerData().DifferNumByIdAndNum(item.id, item.num);
  // What the player has enough of gives 0 or less, and isn't missing.
  std::erase_if(missing, [](const ItemConf& item) { return item.num <= 0; });
  return missing;
}

void MissingResources::ShowOn(Button& button, std::span<const ItemConf> needs) {
  button.costs = Of(needs).empty();
  button.grey = !button.costs;
}

bool MissingResources::IsResourceEnough(const std::vector<ItemConf>& costs) {
  const NewPlayerData& player = GameManager::PlayerData();
  const auto missing = std::ranges::find_if(
      costs, [&](const ItemConf& cost) { return player.GetItemNum(cost.id) < cost.num; });
  if (missing == costs.end()) return true;
  // Hands on the full need, not the shortage, since MissingResourcesJump subtracts the stock
  // itself. With 30 of 100 coins there, the shop opens for 70.
  MissingResourcesJump(missing->id, missing->num);
  return false;
}

bool MissingResources::Pay(const std::vector<ItemConf>& costs) {
  // SubItems adds up entries of the same item and takes all or nothing, so a false answer from
  // here means that nothing was spent.
  if (!IsResourceEnough(costs) || !GameManager::PlayerData().SubItems(costs)) return false;
  // SubItems tells nobody, so the news of the lower counts has to go out from here.
  Publish(PlayerDataChangeEvent());
  return true;
}

void MissingResources::PayWhatIsThere(const std::vector<ItemConf>& costs) {
  NewPlayerData& player = GameManager::PlayerData();
  // The stock is read anew for each entry. Two entries of 5 with 7 in store take 5 and then 2, so
  // no entry asks for more than there is.
  for (const ItemConf& cost : costs) player.SubItem(cost.id, std::min(cost.num, player.GetItemNum(cost.id)));
}

void MissingResources::AskForOffer(const std::vector<ItemConf>& costs, int purpose) {
  const std::vector<ItemConf> missing = Of(costs);
  // When nothing is short, no request is sent.
  if (!missing.empty()) GameManager::RechargeStoreModule().IsSendAndSendGiftBag(missing, purpose);
}

void MissingResources::MissingResourcesJump(int id, int num) {
  const int missing = GameManager::PlayerData().DifferNumByIdAndNum(id, num);
  switch (id) {
    case kCoinKey:
      return JumpStoreDialog::ShowDialog(ShopItemType::Gold, missing);
    case kDiamondKey:
      return JumpStoreDialog::ShowDialog(ShopItemType::Gem, missing);
    case kCrystalKey:
      return JumpStoreDialog::ShowDialog(ShopItemType::Crystal, missing);
    case kMaterialCoinKey:
      // ToBuy also subtracts the stock, so it gets `num` and not `missing`; otherwise the stock
      // would count twice.
      return OrderMaterialPopup::ShowDialog(ToBuy({{id, num}}));
  }
  if (TypeOfItem(id) == ItemType::Product) return LogError("建造产品不足");
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("is_insufficient", LanguageHelper::Text(ItemInfo::GetItemNameById(id))));
}

void MissingResources::GoToSource(int id) {
  // Comes first, as it would also close the window that is opened below.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  if (id == kNpcCardKey) return RechargeStoreDialog::ShowDialog(false, ShopItemType::Default, true);
  // Crystals lead here only while the event runs; at other times they go to the turntable like the
  // remaining items.
  if (id == kCrystalKey && DragonGiftDialog::IsRunning()) return DragonGiftDialog::ShowDialog();
  TaskJumps::JumpTurntable();
}

bool MissingResources::JumpToUnsold(ItemConf needed) {
  if (std::ranges::count(kUnsold, needed.id) == 0) return false;
  // For people a jump to a building is tried first, and only if that fails does the general way
  // follow. The answer is true in both cases, because it tells that the item was one of kUnsold.
  if (needed.id != kPopulationKey || !BuildDataManager::JumpPopulationBuild())
    MissingResourcesJump(needed.id, needed.num);
  return true;
}

void MissingResources::Obtain(const std::vector<ItemConf>& costs, std::function<void()> onHad) {
  const NewPlayerData& player = GameManager::PlayerData();
  // onHad runs before this method returns, and nothing has been taken from the player: paying is
  // left to the caller.
  if (player.CheckItemsIsEnough(costs)) return onHad();
  for (const int unsold : kUnsold) {
    const auto cost = std::ranges::find(costs, unsold, &ItemConf::id);
    if (cost == costs.end() || player.GetItemNum(unsold) >= cost->num) continue;
    // onHad is dropped here, so the player has to start the action again after getting the people,
    // coins or gems.
    JumpToUnsold(*cost);
    return;
  }
  OrderMaterialPopupContext missing = ToBuy(costs);
  missing.onSure = [onHad = std::move(onHad)](bool bought) {
    // Closing the window without buying leaves onHad uncalled.
    if (bought) onHad();
  };
  OrderMaterialPopup::ShowDialog(std::move(missing));
}

OrderMaterialPopupContext MissingResources::ToBuy(const std::vector<ItemConf>& costs) {
  OrderMaterialPopupContext request{.exchangeType = ExchangeType::NoAnim, .multiMaterial = true};
  for (const ItemConf& missing : Of(costs)) {
    request.itemList.push_back({missing.id, missing.num});
    // Each missing item is priced alone and added up. When nothing is missing, the list is empty
    // and nothing is added to the cost.
    request.cost += Prices::GetItemDiamondCost({missing}).num;
  }
  return request;
}

void MissingResources::CommonVerifyResources(const std::vector<OrderMaterialItemData>& missing,
                                             std::function<void()> onSure) {
  // Gems are looked for before coins. The first one found opens its shop and ends the method, so
  // onSure isn't called for what is bought there.
  for (const auto& [id, type] : {std::pair(kDiamondKey, ShopItemType::Gem), {kCoinKey, ShopItemType::Gold}}) {
    const auto found = std::ranges::find(missing, id, &OrderMaterialItemData::itemID);
    if (found != missing.end()) return JumpStoreDialog::ShowDialog(type, found->ToBuy().num);
  }
  const auto onBought = [onSure = std::move(onSure)](bool paid) {
    if (!paid) return;
    GameManager::UIModule().CloseDialog("OrderMaterialPopup");
    // The callback may be empty. It runs after the window is told to close, so that it can open
    // one of its own.
    if (onSure) onSure();
  };
  OrderMaterialPopup::ShowDialog(
      {.itemList = missing, .onSure = onBought, .exchangeType = ExchangeType::NoAnim});
}

}  // namespace game
