/*
 * Runs the shop's window with its four pages and three running money counters. ShowDialog opens it
 * or turns the open one, and TurnTo records the page before it sets the tab and calls Refresh,
 * which fills the current page alone. A change in the shop module comes back through the same
 * Refresh, so the pages hold no stock of their own. The counters go their own way: Update moves
 * them a step towards the player's balances.
 */
#include "game/shop/RechargeStoreDialog.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/events/GoldenPassModule.h"
#include "game/items/CommonItemBubble.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/ShopRules.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/currency/CurrencyOffer.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(RechargeStoreDialog, UI::Dialog)

namespace {

constexpr int kPassLevel = 4;
// Indexed by ShopPage, so the order has to follow the enum, as do the tabs.
constexpr std::string_view kPageNames[] = {"礼包页", "商店抽卡页", "宝石商店页", "商店资源页"};  // in the log

// The daily gift brings the first ones. Before that nobody has to wonder what they are for.
bool KnowsCrystals() {
  return GameManager::PlayerData().Crystal() > 0 || IsOpen(UnlockModuleType::DragonGift);
}

// The pass, the newcomers' pack, and the others.
std::vector<ws::GiftPackageInfo> ShownPacks() {
  // The pass is offered while it is listed, unsold and not yet owned, and once the player has both
  // the level and the unlocked module.
  const RechargeStoreModule& shop = GameManager::RechargeStoreModule();
  std::vector<ws::GiftPackageInfo> packs;
  const ws::GiftPackageInfo* pass = shop.GetGiftPackageInfoByKey(kPassPack);
  if (pass && !IsSoldOut(*pass) && !GameManager::GoldenPassModule().isBuy &&
      GameManager::PlayerData().Level() >= kPassLevel && IsOpen(UnlockModuleType::GoldenPassModule))
    packs.push_back(*pass);
  if (shop.IfShowNewPackage()) packs.push_back(*shop.GetGiftPackageInfoByKey(kNewcomerPack));
  // The two special packs are skipped by key: they would otherwise show twice, or show here after
  // their own conditions had ruled them out. Packs of another type than 0 and packs without items
  // are left out too.
  for (const ws::GiftPackageInfo& pack : shop.GiftPackageInfos)
    if (pack.giftpackagetype() == 0 && !pack.itemlist().empty() && pack.key() != kNewcomerPack &&
        pack.key() != kPassPack)
      packs.push_back(pack);
  return packs;
}

}  // namespace

void RechargeStoreDialog::ShowDialog(bool entryShop, ShopItemType clickType, bool fromNpc, bool gift,
                                     bool fromMiniGame) {
  using enum ShopPage;
  const ShopPage first = entryShop ? GiftPack : fromNpc ? Expert : gift ? Store : Resource;
  // An open shop takes over the page and the currency, but keeps the isFromGamePlay it was opened
  // with.
  if (RechargeStoreDialog* open = Get()) return open->TurnTo(first, clickType);
  UI::Show<RechargeStoreDialog>({first, clickType, fromMiniGame});
}

RechargeStoreDialog* RechargeStoreDialog::Get() {
  return GameManager::UIModule().FindDialog<RechargeStoreDialog>();
}

void RechargeStoreDialog::ShowStart() {
  if (dialogContext.isFromGamePlay) subscriptions_ += Run::Get<TheUI>().AdvertisingMode();
  auto& gains = Run::Get<ResourceAnimController>();
  subscriptions_ += gains.behindDialogs.Take();
  subscriptions_ += Run::Get<ScreenRoom>().Take(PlayerUIState::Nothing);
  // Update asks YetToLand about these same text objects, so a counter that is swapped here has to
  // be swapped there.
  gains.LandAt(kCoinKey, *goldText->object);
  gains.LandAt(kDiamondKey, *gemText->object);
  gains.LandAt(kCrystalKey, *crystalText->object);
  subscriptions_ += GameManager::RechargeStoreModule().onChange.Subscribe([this] { Refresh(); });
  for (size_t i = 0; i < tab.size(); ++i) {
    tab[i]->onChanged.Add([this, to = ShopPage(i)](bool isOn) {
      // TurnTo stores the page before it sets the toggle, so a change raised by that finds the
      // page already current and stops here instead of turning again.
      if (isOn && to != dialogContext.page) TurnTo(to);
    });
  }
  goldBtn->onClick.Add([this] { TurnTo(ShopPage::Resource, ShopItemType::Gold); });
  gemBtn->onClick.Add([this] { TurnTo(ShopPage::Resource, ShopItemType::Gem); });
  crystalBtn->onClick.Add([this] {
    TurnTo(ShopPage::Resource, ShopItemType::Crystal);
    // Without a store that takes money, none are for sale.
    CommonBaseBubble::Open<CommonItemBubble>(*crystalBtn->object, kCrystalKey, CommonBaseBubble::Side::Down);
  });
  TurnTo(dialogContext.page, dialogContext.clickType);
  const NewPlayerData& player = GameManager::PlayerData();
  // Starting from the balances keeps the numbers from running up from 0 on opening, and the Update
  // below writes them at once.
  shownMoney_ = {float(player.Coin()), float(player.Diamond()), float(player.Crystal())};
  Update();
}

void RechargeStoreDialog::Update() {
  constexpr float kSeconds = 0.12f;  // in which a number covers two thirds of its way
  const NewPlayerData& player = GameManager::PlayerData();
  std::array money = {player.Coin(), player.Diamond(), player.Crystal()};
  const std::array texts = {goldText.Get(), gemText.Get(), crystalText.Get()};
  const auto& gains = Run::Get<ResourceAnimController>();
  // The share grows with the frame's time, so the speed is the same at any frame rate. A frame of
  // 0.02 s covers about 15% of the way that is left, and 0.12 s about 63%.
  const float share = 1 - std::exp(-Run::Get<Clock>().FrameTime() / kSeconds);
  for (size_t i = 0; i < money.size(); ++i) {
    // Gains still on their way are held back: a balance of 500 with 50 yet to land counts as 450.
    money[i] -= gains.YetToLand(*texts[i]->object);
    const float way = float(money[i]) - shownMoney_[i];
    // Less than 1 away it jumps to the goal, which a share of the rest would never quite reach.
    shownMoney_[i] = std::abs(way) < 1 ? float(money[i]) : shownMoney_[i] + way * share;
    // Once there, the whole number itself is printed, since a float holds whole numbers exactly
    // only up to 16777216.
    texts[i]->Set(std::to_string(shownMoney_[i] == float(money[i]) ? money[i] : int(shownMoney_[i])));
  }
}

void RechargeStoreDialog::TurnTo(ShopPage to, ShopItemType currency) {
  LogInfo("{}", kPageNames[size_t(to)]);
  dialogContext.page = to;
  tab[size_t(to)]->Set(true);
  page->SetCurrentState(to);
  Refresh();
  // Scrolling comes after Refresh has filled the list.
  if (to == ShopPage::Resource) ScrollTo(currency);
}

void RechargeStoreDialog::Refresh() {
  chestBadge->SetActive(GameManager::RechargeStoreModule().GetShopRedPointCount() > 0);
  if (!KnowsCrystals()) crystalBtn->object->SetActive(false);
  switch (dialogContext.page) {
    case ShopPage::GiftPack:
      return ShowGiftPack();
    case ShopPage::Expert:
      return ShowExpert();
    case ShopPage::Store:
      return ShowStore();
    case ShopPage::Resource:
      return ShowResource();
  }
}

void RechargeStoreDialog::ShowGiftPack() {
  packs.Show(ShownPacks(), &ws::GiftPackageInfo::key,
             [](CommonPackSlot& slot, const ws::GiftPackageInfo& pack) { slot.SetInfo(pack); });
}

void RechargeStoreDialog::ShowExpert() {
  freeChest->SetChestInfo(ChestOffer::Of(ChestId::FreeChest));
  paidChest->SetChestInfo(ChestOffer::Of(ChestId::PaidChest));
  pool.Show(WorkerCard::All(), &WorkerCard::npcId,
            [](CardItemAnimSlot& slot, const WorkerCard& card) { slot.SetSlotInfo(card); });
}

void RechargeStoreDialog::ShowStore() {
  const RechargeStoreModule& shop = GameManager::RechargeStoreModule();
  gemShopTime->Until(shop.RefreshTime);
  goods.Show(shop.GemShopItems, &ws::GemShopItem::slotid,
             [](GemStoreSlot& slot, const ws::GemShopItem& item) { slot.SetSlotInfo(item); });
}

void RechargeStoreDialog::ShowResource() {
  std::vector<CurrencyOffer> offers = CurrencyOffer::All();
  std::erase_if(offers, [](const auto& offer) { return offer.cost.id == kCrystalKey && !KnowsCrystals(); });
  // The rank is part of the key, so two offers of the same goods stay apart.
  currencies.Show(
      offers, [](const CurrencyOffer& offer) { return Topic(offer.goods.id, offer.rank); },
      [](CurrencySlot& slot, const CurrencyOffer& offer) { slot.SetItemShowInfo(offer); });
}

void RechargeStoreDialog::ScrollTo(ShopItemType currency) {
  const std::vector<CurrencyOffer> offers = CurrencyOffer::All();
  const auto first = std::ranges::find(
      offers, currency, [](const CurrencyOffer& offer) { return ShopItemTypeOf(offer.goods.id); });
  // A currency without an offer leaves the list where it is.
  if (first == offers.end()) return;
  // The offer at index 2, with cells 200 wide and a spacing of 10, gives an offset of 420.
  currencies->SetOffset({float(first - offers.begin()) * (currencies->cell.x + currencies->spacing.x), 0});
}

}  // namespace game
