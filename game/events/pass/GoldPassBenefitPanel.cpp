/*
 * Lists the buffs of the pass, each with its state and a button to collect it. The rows keep just
 * a buff id and read the rest from the pass module when they draw. Opening the panel fills the
 * list and subscribes to the module, whose changes then refresh the rows.
 */
#include "game/events/pass/GoldPassBenefitPanel.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/items/CommonItemBubble.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(BenefitItem, View)
VIEW(GoldPassBenefitPanel, View)

void BenefitItem::Awake() {
  button->onClick.Add([this] { CommonBaseBubble::Open<CommonItemBubble>(*buffIcon->object, buffId_); });
  collectBtn->onClick.Add([this] {
    GoldenPassModule& pass = GameManager::GoldenPassModule();
    // The level to claim is looked up at the press, since a row stands for a buff and not for one
    // level.
    pass.Claim(PassTrack::Pay, pass.GetCanDrawBpIndex(buffId_), object);
  });
}

void BenefitItem::SetItemData(int buffId) {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  buffId_ = buffId;
  buffIcon->sprite = ItemArt::GetItemSprite(buffId);
  buffName->Set(ItemInfo::GetBuffTitleInfo(buffId));
  buffTip->Set(pass.isBuy ? ItemInfo::GetBuffItemInfo(buffId)
                          : LanguageHelper::Format("bp_buff_unlock_stage", pass.GetBuffUnLockLevel(buffId)));
  // The first match wins. With an unlock level of 10, a player at 7 sees Ahead. From 10 on, a
  // waiting reward comes before Highest, so the last step can still be collected. INT32_MAX stands
  // for no further value.
  look->SetCurrentState(!pass.isBuy                                            ? "NoPass"
                        : pass.GetCurLevel() < pass.GetBuffUnLockLevel(buffId) ? "Ahead"
                        : pass.GetCanDrawBpIndex(buffId) != 0                  ? "Claimable"
                        : pass.GetNextLevelBuffValue(buffId) == INT32_MAX      ? "Highest"
                                                                               : "Rising");
}

void GoldPassBenefitPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  GoldenPassModule& pass = GameManager::GoldenPassModule();
  benefits.Show(pass.GetShownBuffs(), [](BenefitItem& row, int id) { row.SetItemData(id); });
  // Refreshes the rows there are; the list of buffs itself is asked for at opening.
  subscriptions_ += pass.onChanged.Subscribe([this] { benefits->Refresh(); });
}

}  // namespace game
