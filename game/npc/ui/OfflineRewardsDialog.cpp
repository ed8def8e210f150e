/*
 * Shows a list of rewards, each opening a bubble about its item, under a title and text that the
 * caller may supply. The same list then goes to Keep(), with the object of the reward list.
 */
#include "game/npc/ui/OfflineRewardsDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/player/ResourcesAddEvent.h"

namespace game {

VIEW(OfflineRewardsItem, View)
VIEW(OfflineRewardsDialog, UI::Dialog)

void OfflineRewardsItem::SetData(ItemConf item) {
  reward->SetRewardItemInfo(item);
  button->onClick.Set([this, item] { CommonBaseBubble::Open<CommonItemBubble>(*object, item.id); });
  CommonItemBubble::TellWhoHolds(*button, item.id);
}

void OfflineRewardsDialog::ShowStart() {
  // Title and description fall back separately, so a caller can replace just one.
  titleText->Set(dialogContext.title.empty() ? LanguageHelper::Text("npc_offline_title")
                                             : dialogContext.title);
  descText->Set(dialogContext.desc.empty() ? LanguageHelper::Text("npc_offline_des") : dialogContext.desc);
  rewardContent.Show(dialogContext.itemInfos, &OfflineRewardsItem::SetData);
  Keep({.itemList = dialogContext.itemInfos, .addData = AddData::Done}, *rewardContent->object);
}

}  // namespace game
