#include "game/shop/packs/ShopGoldenPassDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/events/GoldenPassModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/packs/ConfirmBuyDialog.h"
#include "game/shop/packs/NewpieSlot.h"

// Pending: the tutorial's flash; the rewards make way for more than four buffs.
namespace game {

VIEW(ShopBpPanelBenefitItem, View, "Shop/ShopBpPanelBenefitItem")
VIEW(ShopGoldenPassDialog, UI::Dialog, "RechargeStore/ShopGoldenPassDialog")

namespace {

constexpr size_t kGoldenRewardCount = 6, kDecorationCount = 2;

// Each once, with the largest count that a level gives, by their ids.
std::map<int, int> GoldenRewards() {
  std::map<int, int> most;
  for (const GoldenPassRewardLevel& level : GameManager::GoldenPassModule().GetConfigDataList())
    for (const ItemConf& reward : level.paidRewardList)
      most[reward.id] = std::max(most[reward.id], reward.num);
  return most;
}

const ws::GiftPackageInfo* Pass() {
  return GameManager::RechargeStoreModule().GetGiftPackageInfoByKey(kPassPack);
}

}  // namespace

void ShopBpPanelBenefitItem::ShowBenefitItem(int buffId, bool isPointedAt) {
  look->SetCurrentState(isPointedAt ? "PointedAt" : "Plain");
  buffIcon->sprite = ItemArt::GetItemSprite(buffId);
  buffText->Set(LanguageHelper::Format(ItemInfo::GetBuffConfById(buffId).unlockKey, GoldenRewards()[buffId]));
}

void ShopGoldenPassDialog::ShowDialog(bool openShop, int buffId) {
  ShopGoldenPassDialogContext context{buffId};
  if (openShop) context.onCloseAction = [] { UI::Show<RechargeStoreDialog>({}); };
  UI::Show<ShopGoldenPassDialog>(context);
}

void ShopGoldenPassDialog::ShowStart() {
  ShowBenefits();
  ShowRewards();
  ShowPrice();
  subscriptions_ += GameManager::RechargeStoreModule().onChange.Subscribe([this] { ShowPrice(); });
  costButton->button->onClick.Add([this] { Buy(); });
}

void ShopGoldenPassDialog::ShowBenefits() {
  std::vector<int> buffs;
  for (const auto& [id, most] : GoldenRewards())
    if (ItemInfo::IsBuffUnitId(id)) buffs.push_back(id);
  std::ranges::stable_sort(buffs, {},
                           [](int id) { return GameManager::GoldenPassModule().GetBuffUnLockLevel(id); });
  benefitContent.Show(buffs, [pointedAt = dialogContext.buffId](ShopBpPanelBenefitItem& item, int id) {
    item.ShowBenefitItem(id, id == pointedAt);
  });
}

void ShopGoldenPassDialog::ShowRewards() {
  std::vector<ItemConf> goods, buildings;
  for (const auto& [id, most] : GoldenRewards()) {
    if (TypeOfItem(id) == ItemType::Build) {
      if (buildings.size() < kDecorationCount) buildings.push_back({id, 0});
    } else if (!ItemInfo::IsBuffUnitId(id) && goods.size() < kGoldenRewardCount) {
      goods.push_back({id, 0});
    }
  }
  NewpieSlot::Fill(*rewardContent, goods);
  NewpieSlot::Fill(*decorationContent, buildings);
  rewardBar->SetActive(!goods.empty());
  decorationTab->SetActive(!buildings.empty());
}

void ShopGoldenPassDialog::ShowPrice() {
  costButton->object->SetActive(Pass() != nullptr);
  if (Pass()) costButton->SetPack(*Pass());
}

void ShopGoldenPassDialog::Buy() {
  if (!Pass() || !CheckCanBuy(*Pass())) return;
  ConfirmBuyDialog::ShowDialog(
      [goodsId = Pass()->goodsid()] { GameManager::RechargeStoreModule().SendBuyGiftBagReq(goodsId); },
      *Pass());
}

}  // namespace game
