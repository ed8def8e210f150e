/*
 * Lets the player enlarge a warehouse for materials. ShowStart fills in the title and the next
 * level's capacity, and ShowMaterials lists the costs again whenever the player's data changes.
 * Upgrade enlarges at once if all materials are there; otherwise it offers to buy what is missing
 * through OrderMaterialPopup and enlarges only after payment. A single missing material can also
 * be ordered from its own row.
 */
#include "game/player/StashUpgradeDialog.h"

#include "engine/core/EventBus.h"
#include "game/config/LanguageHelper.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/Prices.h"
#include "game/player/StashModule.h"
#include "game/player/StashUpTipDialog.h"
#include "game/player/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/trade/OrderMaterialPopup.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashUpgradeItem, View, "Stash/StashUpgradeItem")
VIEW(StashUpgradeDialog, UI::Dialog, "Stash/UpgradeCapacity")

namespace {

std::string TitleOf(StashType type, bool goodsWait) {
  // Opened because goods found no room, the dialog says so in its title; warehouses without such a
  // text keep their name.
  if (!goodsWait) return LanguageHelper::Text(GetStashLanguageKeyByStashType(type));
  return LanguageHelper::Text(type == StashType::Crop      ? "barn_bf_title"
                              : type == StashType::Product ? "insufficient_warehouse"
                              : type == StashType::Fish    ? "fish_warehouse"
                                                           : GetStashLanguageKeyByStashType(type));
}

// With the price of all of them.
OrderMaterialPopupContext Missing(const std::vector<ItemConf>& costs) {
  OrderMaterialPopupContext missing{.exchangeType = ExchangeType::NoAnim, .multiMaterial = true};
  std::vector<ItemConf> items;
  for (const ItemConf& cost : costs) {
    const int num = GameManager::PlayerData().DifferNumByIdAndNum(cost.id, cost.num);
    // Less than 1 missing means that there is enough, so the material is neither listed nor paid
    // for. If 3 of one and none of another are missing, only the first goes in, with 3.
    if (num < 1) continue;
    items.push_back({cost.id, num});
    missing.itemList.push_back({.itemID = cost.id, .needNumber = num});
  }
  // Priced in one call over the missing amounts, not the full costs, so the player pays only for
  // the gap.
  missing.cost = Prices::GetItemDiamondCost(items).num;
  return missing;
}

}  // namespace

// --- A material ---

void StashUpgradeItem::Awake() {
  get->onClick
      .Subscribe([this] {
        // Worked out at the tap and not kept from SetData, so it fits what the player holds by
        // then.
        const int missing = GameManager::PlayerData().DifferNumByIdAndNum(needed_.id, needed_.num);
        OrderMaterialPopup::ShowDialog({.itemList = {{.itemID = needed_.id, .currentNumber = missing}}});
      })
      .Keep();
}

void StashUpgradeItem::SetData(ItemConf needed) {
  needed_ = needed;
  const int held = GameManager::PlayerData().GetItemNum(needed.id);
  // Exactly the needed number is enough: 5/5 is green with a tick, 4/5 is red with the button to
  // get more.
  const bool enough = held >= needed.num;
  icon->sprite = ItemArt::GetItemSprite(needed.id);
  count->Set(fmt::format("<color={}>{}</color>/{}", enough ? "#2F9300" : "red", held, needed.num));
  tick->object->SetActive(enough);
  get->object->SetActive(!enough);
}

// --- The dialog ---

void StashUpgradeDialog::ShowDialog(StashType type) {
  GameManager::UIModule().ShowDialog<StashUpgradeDialog>(StashUpgradeDialogContext{type});
}
void StashUpgradeDialog::ShowForGoods(StashType type) {
  // The dialog opens for waiting goods only if the upgrade can be paid for with materials right
  // away; otherwise the player gets just the tip.
  if (!GameManager::PlayerData().CheckItemsIsEnough(GameManager::StashModule().GetUpgradeCost(type)))
    return StashUpTipDialog::ShowDialog(type);
  GameManager::UIModule().ShowDialog<StashUpgradeDialog>(StashUpgradeDialogContext{type, true});
}

void StashUpgradeDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
  upgrade->onClick.Subscribe([this] { Upgrade(); }).Keep();
}

void StashUpgradeDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const auto* context = Context<StashUpgradeDialogContext>();
  stashType_ = context ? context->stashType : StashType::Crop;
  const StashModule& stash = GameManager::StashModule();
  // The capacity shown is the one after the upgrade: a warehouse at level 3 shows that of level 4.
  const int next = GameManager::PlayerData().GetStashLevelByStashType(stashType_) + 1;
  title->Set(TitleOf(stashType_, context && context->goodsWait));
  capacity->Set(LanguageHelper::Format("barn_button", stash.GetCapacityByLevel(next, stashType_)));
  passTip->SetActive(
      GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::GoldenPassModule));
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this](const auto&) { ShowMaterials(); });
  ShowMaterials();
}

void StashUpgradeDialog::ShowMaterials() {
  materials.Show(GameManager::StashModule().GetUpgradeCost(stashType_),
                 [](StashUpgradeItem& row, const ItemConf& cost) { row.SetData(cost); });
}

void StashUpgradeDialog::Upgrade() {
  // Holds a copy of the type and not `this`, because the popup keeps it and may call it after this
  // dialog has gone. For the same reason it closes the dialog by name.
  const auto enlarge = [type = stashType_] {
    GameManager::StashModule().UpgradeStore(type);
    GameManager::UIModule().CloseDialog("StashUpgradeDialog");
  };
  const std::vector<ItemConf>& costs = GameManager::StashModule().GetUpgradeCost(stashType_);
  if (GameManager::PlayerData().CheckItemsIsEnough(costs)) return enlarge();
  OrderMaterialPopupContext missing = Missing(costs);
  missing.onSure = [enlarge](bool paid) {
    // Declining leaves the warehouse and this dialog as they are.
    if (paid) enlarge();
  };
  OrderMaterialPopup::ShowDialog(std::move(missing));
}

}  // namespace game
