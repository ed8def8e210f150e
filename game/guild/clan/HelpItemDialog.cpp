/*
 * Lets the player pick an item and an amount and sends them to the clan as a request for help.
 * ShowGoods fills the list for one warehouse, SetEditGoodData takes the choice, and
 * RefreshPanelInfo derives the whole panel from the choice and the allowance that GuildModule
 * holds. Whatever changes either of them has to call RefreshPanelInfo afterwards. While the
 * allowance has a reset time ahead, the panel shows a countdown, which gems can cut short.
 */
#include "game/guild/clan/HelpItemDialog.h"

#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConfig.h"
#include "game/guild/GuildModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/SocialViews.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(HelpGoodsCell, View)
VIEW(HelpItemDialog, UI::Dialog)

namespace {

const ws::HelpData& Allowance() { return GameManager::GuildModule().HelpData(); }
// Zero or less means that the wait is over.
int SecondsToWait() { return int(Allowance().resethelpts() - DateUtil::NewDate()); }

}  // namespace

// Starts from what the level has unlocked and strikes out the rest. Crops are all allowed but
// kRotItemKey; from the other warehouse only products of animals, factories and fisheries stay, so
// other kinds of item stored there are dropped.
std::vector<int> HelpItemDialog::Candidates(int level, StashType stash) {
  using enum ItemUseingType;
  std::vector<int> items = LevelModule::GetCurLevelUnlockItemList(level);
  std::erase_if(items, [stash](int id) {
    const ItemUseingType use = ItemInfo::GetItemTypeById(id);
    if (GetItemStashType(id) != stash) return true;
    return stash == StashType::Crop ? id == kRotItemKey
                                    : use != AnimalPdt && use != FactoryPdt && use != FisheryPdt;
  });
  return items;
}

void HelpItemDialog::ShowStart() {
  // One handler serves both tabs: crop being switched off means that products are wanted.
  cropTab->onChanged.Add([this](bool isOn) { ShowGoods(isOn ? StashType::Crop : StashType::Product); });
  // The steps don't check any bounds themselves. RefreshPanelInfo keeps the count in range by
  // switching the buttons off at 1 and at the maximum.
  addCountButton->onClick.Add([this] { ++curGoodCount_, RefreshPanelInfo(); });
  subCountButton->onClick.Add([this] { --curGoodCount_, RefreshPanelInfo(); });
  requestBtn->onClick.Add([this] { SendItemHelp(); });
  speedBtn->onClick.Add([this] { SpeedAd(); });
  costButton->buys = "open_crate";
  // Besides giving the text, the formatter sets the price, so that the cost falls along with the
  // seconds left.
  waitText->format = [this](int seconds) {
    costButton->SetCostOf(seconds);
    return Phrase(DateUtil::Duration(seconds));
  };
  // A sync can change both the limits per item and the wait, so the cells and the panel are
  // redrawn. A change in the player's data below touches only the stock numbers in the cells.
  subscriptions_ += GameManager::GuildModule().HelpInfoSyncAction.Subscribe([this] {
    goods->Refresh();
    RefreshPanelInfo();
  });
  Listen<PlayerDataChangeEvent>([this] { goods->Refresh(); });
  ShowGoods(StashType::Crop);
}

void HelpItemDialog::ShowGoods(StashType stash) {
  // The choice belongs to the list it was made in, so changing the tab drops it.
  curItemId_ = curGoodCount_ = 0;
  goods.Show(Candidates(GameManager::PlayerData().Level(), stash), [this](HelpGoodsCell& cell, int id) {
    cell.icon->sprite = ItemArt::GetItemSprite(id);
    cell.label->Set(std::to_string(GameManager::PlayerData().GetItemNum(id)));
    // An item without an entry in the limits can't be asked for now; SetEditGoodData turns it down
    // with a toast.
    cell.cell->grey = cell.icon->grey = !Allowance().reqitemlimit().contains(id);
    cell.Offer(id == curItemId_, [this, id] { SetEditGoodData(id); });
  });
  RefreshPanelInfo();
}

void HelpItemDialog::SetEditGoodData(int itemId) {
  // The wait comes before the item's own limit, since during it no item can be chosen at all.
  if (!GameManager::GuildModule().MayAskForHelp())
    return EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("ac_reset_count", DateUtil::Duration(SecondsToWait())));
  if (!Allowance().reqitemlimit().contains(itemId)) return Toast("clan_help_given_today");
  curItemId_ = itemId;
  // The count starts at the most allowed: with a limit of 5 it shows x5, and only the minus button
  // works at first.
  curGoodCount_ = GetItemMaxCount();
  goodIcon->sprite = ItemArt::GetItemSprite(itemId);
  goods->Refresh();
  RefreshPanelInfo();
}

int HelpItemDialog::GetItemMaxCount() const {
  const auto& limits = Allowance().reqitemlimit();
  return limits.contains(curItemId_) ? limits.at(curItemId_) : 0;
}

void HelpItemDialog::RefreshPanelInfo() {
  const bool mustWait = SecondsToWait() > 0;
  // Waiting outranks a choice already made.
  phase->SetCurrentState(mustWait ? "Waiting" : curItemId_ ? "Chosen" : "Empty");
  // When the countdown ends it calls this method again, which is what leads out of "Waiting".
  if (mustWait) waitText->Until(Allowance().resethelpts(), [this] { RefreshPanelInfo(); });
  requestBtn->object->SetActive(!mustWait);
  // Shows what is left, not what is used: 1 request made out of 3 reads (2/3).
  requestBtn->text =
      LanguageHelper::Text("Request") +
      fmt::format(" ({}/{})", Allowance().maxreqcnt() - Allowance().reqhelpcnt(), Allowance().maxreqcnt());
  goodNumText->Set(fmt::format("x{}", curGoodCount_));
  addCountButton->SetInteractable(curGoodCount_ < GetItemMaxCount(),
                                  LanguageHelper::Format("count_most", GetItemMaxCount()));
  subCountButton->SetInteractable(curGoodCount_ > 1, LanguageHelper::Text("count_least"));
}

void HelpItemDialog::SendItemHelp() {
  // With nothing chosen the count is 0, so this test covers a missing choice too.
  if (curGoodCount_ == 0) return Toast("selectItemHelpTip");
  GameManager::GuildModule().SenHelpReq(curItemId_, curGoodCount_);
  Close();
}

void HelpItemDialog::SpeedAd() {
  // If the gems aren't spent, the wait stays as it is; only after payment is the allowance sped
  // up.
  if (!Run::Get<BuildTimeManager>().ConsumeGemForTime(TimePurchaseType::HelpItem, 0, float(SecondsToWait()),
                                                      0, 0))
    return;
  GameManager::GuildModule().SpeedHelpData();
  RefreshPanelInfo();
}

}  // namespace game
