/*
 * Offers the season's golden pass: its buffs, some of its rewards, the price and the level
 * reached. Buy leads through ConfirmBuyDialog and only sends a request; the pass counts as bought
 * when the season module reports a change with isBuy set. Celebrate then points onCloseAction at
 * the reward page, shows the ticket and closes this page afterwards. The price follows the
 * recharge store's changes, while level and purchase follow the season's.
 */
#include "game/shop/packs/ShopGoldenPassDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/pass/GoldenPassDialog.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/packs/ConfirmBuyDialog.h"
#include "game/tasks/tutorial/GuideHighlights.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(ShopBpPanelBenefitItem, View)
VIEW(ShopGoldenPassDialog, UI::Dialog)

namespace {

constexpr size_t kGoldenRewardCount = 6, kDecorationCount = 2;
constexpr size_t kGoldenRewardShowCount = 4;  // with more buffs there is no bar over the rewards

GoldenPassModule& Season() { return GameManager::GoldenPassModule(); }

// What the buff is worth to a player who buys the ticket now, and how far it rises: "5% now, up to 15% at
// stage 23".
Phrase Steps(int buffId) {
  const std::map<int, int> values = Season().GetBuffLevelConfig(buffId);
  // ahead is the first stage above the player's level, so the entry before it is in force. With 5
  // at stage 1, 10 at 12 and 15 at 23, level 14 finds 23 and steps back to 10. Below the first
  // stage there is no entry before it, and that first stage is quoted as still to come. The map
  // must have at least one entry.
  const auto ahead = values.upper_bound(Season().GetCurLevel());
  const bool isReached = ahead != values.begin();
  const auto& [level, value] = isReached ? *std::prev(ahead) : *ahead;
  const std::string amount = GoldenPassModule::BuffAmount(buffId, value);
  const Phrase first = isReached ? LanguageHelper::Format("shop_pass_now", amount)
                                 : LanguageHelper::Format("shop_pass_stage", amount, level);
  // Of equal values the first is found, so lastLevel is the earliest stage with the highest one.
  // In the example, level 14 has 10 now and up to 15 at stage 23; from 23 on, only the first
  // phrase is returned.
  const auto& [lastLevel, most] = *std::ranges::max_element(values, {}, &std::pair<const int, int>::second);
  if (value >= most) return first;
  return LanguageHelper::Format("shop_pass_rises", first, GoldenPassModule::BuffAmount(buffId, most),
                                lastLevel);
}

// Looked up afresh on each call. Null when the store has no such pack, so test it before use.
const ws::GiftPackageInfo* Pass() {
  return GameManager::RechargeStoreModule().GetGiftPackageInfoByKey(GoldenPassModule::BpSku);
}

}  // namespace

void ShopBpPanelBenefitItem::ShowBenefitItem(int buffId, bool isPointedAt) {
  look->SetCurrentState(isPointedAt ? "PointedAt" : "Plain");
  buffIcon->sprite = ItemArt::GetItemSprite(buffId);
  // This line names the greatest value the buff can have; steps below tells what applies now.
  buffText->Set(
      LanguageHelper::Format(ItemInfo::GetBuffConfById(buffId).unlockKey, Season().GetBuffMaxValue(buffId)));
  steps->Set(Steps(buffId));
  if (isPointedAt) GuideHighlights::FocusUIGuideObj(*object);
}

void ShopGoldenPassDialog::ShowDialog(bool openShop, int buffId) {
  ShopGoldenPassDialogContext context{buffId};
  // The action also serves as a flag: Celebrate takes its presence to mean that the player came
  // from the store.
  if (openShop) context.onCloseAction = [] { UI::Show<RechargeStoreDialog>({}); };
  UI::Show<ShopGoldenPassDialog>(context);
}

void ShopGoldenPassDialog::ShowStart() {
  ShowBenefits();
  ShowRewards();
  ShowPrice();
  subscriptions_ += GameManager::RechargeStoreModule().onChange.Subscribe([this] { ShowPrice(); });
  costButton->GetButton().onClick.Add([this] { Buy(); });
  timeLeft->Until(Season().GetPassOverTime());
  ShowReached();
  // Noted at the start, so that only a purchase made while the page is open is celebrated, not a
  // pass already owned. It has to be set before the subscription, whose handler reads it.
  isYetToBuy_ = !Season().isBuy;
  subscriptions_ += Season().onChanged.Subscribe([this] { ShowReached(), Celebrate(); });
}

void ShopGoldenPassDialog::ShowBenefits() {
  const auto show = [pointedAt = dialogContext.buffId](ShopBpPanelBenefitItem& item, int id) {
    item.ShowBenefitItem(id, id == pointedAt);
  };
  benefitContent.Show(Season().GetShownBuffs(), show);
}

void ShopGoldenPassDialog::ShowRewards() {
  // A std::set runs in ascending order, so the lowest ids are the ones shown. Their count of 0
  // keeps NewpieSlot from writing a number.
  const auto first = [](const std::set<int>& ids, size_t most) {
    std::vector<ItemConf> shown;
    for (const int id : ids)
      if (shown.size() < most) shown.push_back({id, 0});
    return shown;
  };
  const GoldenPassModule::ShopRewards rewards = Season().GetShopGoldenPassDialogRewardList();
  const std::vector<ItemConf> goods = first(rewards.goods, kGoldenRewardCount),
                              buildings = first(rewards.buildings, kDecorationCount);
  NewpieSlot::Fill(rewardContent, goods);
  NewpieSlot::Fill(decorationContent, buildings);
  rewardBar->SetActive(!goods.empty() && Season().GetShownBuffs().size() <= kGoldenRewardShowCount);
  decorationTab->SetActive(!buildings.empty());
}

void ShopGoldenPassDialog::ShowReached() {
  reached->Set(LanguageHelper::Format("shop_pass_reached", Season().GetCurLevel()));
}

void ShopGoldenPassDialog::ShowPrice() {
  // Without a pack to sell the button is hidden, and its old price is left alone.
  costButton->object->SetActive(Pass() != nullptr);
  if (Pass()) costButton->SetPack(*Pass());
}

void ShopGoldenPassDialog::Buy() {
  if (!Pass() || !CheckCanBuy(*Pass())) return;
  // The action owns a copy of the pass, because the store's data may have changed by the time the
  // player agrees. Nothing is granted here.
  ConfirmBuyDialog::ShowDialog(
      [pass = *Pass()] { GameManager::RechargeStoreModule().SendBuyGiftBagReq(pass); }, *Pass());
}

void ShopGoldenPassDialog::Celebrate() {
  // isBuy is tested first, so that a change before the purchase doesn't use up the flag. The
  // exchange then lets this run once, however often the season reports changes afterwards.
  if (!Season().isBuy || !std::exchange(isYetToBuy_, false)) return;
  // Nothing is left to buy here: the page makes way for what the ticket has opened.
  dialogContext.onCloseAction = [openShop = bool(dialogContext.onCloseAction)] {
    // A pass page that is already open is switched to its rewards instead of opening a second one.
    if (const auto* pass = GameManager::UIModule().FindDialog<GoldenPassDialog>())
      return pass->rewardTab->Set(true);
    UI::Show<GoldenPassDialog>({.Type = GoldenPassType::Reward, .OpenShop = openShop});
  };
  // onCloseAction is replaced before this, so the way on is settled even if the page is closed
  // while the ticket is being shown.
  CloverChestAnimDialog::ShowDialog({.rewardList = {{kGoldenPassKey, 1}},
                                     .isBoxEnabled = false,
                                     .title = LanguageHelper::Text("shop_pass_bought"),
                                     .onCloseAction = [self = Ref(this)] {
                                       // The page may be gone when the animation ends; the Ref
                                       // then tests false.
                                       if (self) self->Close();
                                     }});
}

}  // namespace game
