/*
 * Shows the clover chests with their odds and carries a purchase through. A tap on a slot opens
 * the odds or the question, and agreeing there leads to BuyChest. If the clovers suffice, the
 * request for the chest goes out. Otherwise BuyCloverByGem offers the missing ones for gems and,
 * once they are paid for, calls BuyChest again.
 */
#include "game/social/gifts/CloverChestDialog.h"
#include "engine/ui/View.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/FeatureConfig.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/Prices.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "game/shop/currency/CurrencySlot.h"
#include "game/social/SendGiftModule.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/ui/Dialog.h"

namespace game {

VIEW(ChestSlot, View)
VIEW(CloverChestDialog, UI::Dialog)
VIEW(ChestInfoDialog, UI::Dialog)
VIEW(OnSureCloverChestDialog, UI::Dialog)

namespace {

// By their ids. Who pays more gets a larger one.
float SizeOf(const ws::CloverExchangeBox& chest) {
  switch (chest.chestid()) {
    case 1:
      return 0.66f;
    case 2:
      return 0.75f;
    case 3:
      return 0.82f;
    default:
      return 0.85f;
  }
}

// Declared ahead because the two functions call each other.
void BuyChest(int chestId, int price);

// Nothing is spent until the player has agreed.
void BuyCloverByGem(int missing, int chestId, int chestPrice) {
  const ItemConf goods{kCloverKey, missing};
  const ItemConf price{kDiamondKey, Prices::GetCommonPrice(kCloverKey, missing).num};
  // Without enough gems the question isn't even asked.
  if (!MissingResources::IsResourceEnough({price})) return;
  OnSureBuyAssetDialog::ShowDialog({.goods = goods, .cost = price}, [=] {
    // Pay can still fail, as the gems may have been spent while the question was open. Then
    // neither clovers nor chest are requested.
    if (!MissingResources::Pay({price})) return;
    // The exchange has to come before BuyChest, which tries to take the full chest price in
    // clovers once more.
    OrderMaterialPopup::SendExchange({goods}, ExchangeType::NoAnim, nullptr);
    BuyChest(chestId, chestPrice);
  });
}

void BuyChest(int chestId, int price) {
  NewPlayerData& player = GameManager::PlayerData();
  // With a price of 50 and 30 clovers in hand, SubItem fails and 20 are offered for gems.
  if (player.SubItem(kCloverKey, price))
    GameManager::SendGiftModule().SendCloverBoxReqToSever(chestId);
  else
    BuyCloverByGem(price - player.Clover(), chestId, price);
}

}  // namespace

void ChestSlot::SetChestInfo(const ws::CloverExchangeBox& chest) {
  const int64_t nextTurn = GameManager::SendGiftModule().CloverBoxRefreshTime;
  const bool isNormal = chest.chesttype() == int(CloverChestType::NormalChest);
  // A normal chest never looks opened. Another one does only if its limit flag is set and a
  // refresh time is known.
  const bool isOpened = !isNormal && chest.limit() && nextTurn != 0;
  look->SetCurrentState(isNormal ? "Normal" : isOpened ? "Opened" : "Mysterious");
  nameText->Set(LanguageHelper::Text(chest.chestkey()));
  // One key serves as both the language key of the name and the sprite.
  chestIcon->sprite = chest.chestkey();
  chestIcon->object->SetLocalScale(SizeOf(chest));
  cloverCount->Set(std::to_string(chest.cost().itemcnt()));
  timeOutText->Until(nextTurn);
  // Handlers are replaced with Set because Refresh fills the slots again and again.
  goToInfo->onClick.Set([id = chest.chestid()] { UI::Show<ChestInfoDialog>({id}); });
  chestSlot->onClick.Set([chest] {
    UI::Show<OnSureCloverChestDialog>({chest.cost().itemcnt(), chest.chestid(), chest.chestkey()});
  });
}

void CloverChestDialog::ShowStart() {
  // New chest data redraws the slots, while a change in the player's data touches only the clover
  // amount.
  Listen<CloverRefreshDataEvent>([this] { Refresh(); });
  Listen<PlayerDataChangeEvent>([this] { cloverAmount->Set(CloversOfMax()); });
  Run::Get<ResourceAnimController>().LandAt(kCloverKey, *cloverAmount->object);
  Refresh();
}

void CloverChestDialog::Refresh() {
  cloverAmount->Set(CloversOfMax());
  chestSlots.Show(GameManager::SendGiftModule().CloverBoxInfos, &ws::CloverExchangeBox::chestid,
                  [](ChestSlot& slot, const ws::CloverExchangeBox& chest) { slot.SetChestInfo(chest); });
}

void ChestInfoDialog::ShowStart() {
  std::vector<ItemRateConf> odds;
  // Several rows may carry the same chest id, and their rewards are joined into one list.
  for (const ProbilityRewardConfData& row :
       GameManager::ConfigModule().newConfigTable.featureConfig->cloverChestList)
    if (row.rewardId == dialogContext.ChestId)
      odds.insert(odds.end(), row.rewards.begin(), row.rewards.end());
  rewardContent.Show(std::move(odds), [](ItemInfoSlot& slot, const ItemRateConf& chance) {
    // Rewards are shown at their worth for the player's present level. The rate is divided as a
    // floating-point number, so 125 becomes 12.5 and not 12.
    slot.SetItemInfo(WorthAt(GameManager::PlayerData().Level(), ItemConf{chance.id, chance.num}),
                     chance.rate / 10.0);
  });
}

void OnSureCloverChestDialog::ShowStart() {
  chestIcon->sprite = dialogContext.ChestIconPath;
  costNum->Set(std::to_string(dialogContext.Number));
  exchangeTxt->Set(LanguageHelper::Format("friend_exchange_chest", dialogContext.Number));
  // The context is copied because the dialog closes before it is used. Closing comes first, as
  // BuyChest may open the question about gems.
  confirmBtn->onClick.Add([this, chest = dialogContext] {
    Close();
    BuyChest(chest.ChestId, chest.Number);
  });
}

}  // namespace game
