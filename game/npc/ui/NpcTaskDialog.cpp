/*
 * Shows one visitor's order, with what is wanted, held and given in return, and makes the trade
 * when the player agrees. Refresh() copies the task into wanted_ and reward_, on which the later
 * steps work, and ShowHeld() redraws just what depends on the player's stock. Agreeing only sets
 * isAgreed_ and closes; CloseStart() then trades. Closing without that flag trades nothing.
 */
#include "game/npc/ui/NpcTaskDialog.h"

#include <array>

#include "game/art/Catalogue.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/npc/NpcModule.h"
#include "game/orders/OrderBoard.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(NpcTaskDialog, UI::Dialog)

namespace {

void ShowItem(UGMButton& cell, Text& count, ItemConf item) {
  cell.object->GetInChildren<Image>()->sprite = ItemArt::GetItemSprite(item.id);
  count.Set(std::to_string(item.num));
  cell.onClick.Set([&cell, item] { CommonBaseBubble::Open<CommonItemBubble>(*cell.object, item.id); });
  CommonItemBubble::TellWhoHolds(cell, item.id);
}

}  // namespace

// The number in npcId picks the face by remainder, so an id keeps its face: 17 with 5 variants
// gives NormalTask#2. An id that doesn't begin with a number counts as 0.
void NpcTaskDialog::ShowStart() {
  // The face of the figure that stands outside.
  faceIcon->sprite =
      fmt::format("NormalTask#{}", std::atoi(dialogContext.npcId.c_str()) % VariantCount("NormalTask"));
  sureBtn->onClick.Add([this] { SureBtn(); });
  refreshBtn->onClick.Add([this] {
    GameManager::NPCModule().RefreshNpcTask(dialogContext.npcId);
    Close();
  });
  Listen<PlayerDataChangeEvent>([this] { ShowHeld(); });
  Refresh();
}

void NpcTaskDialog::Refresh() {
  const NpcModule& people = GameManager::NPCModule();
  const ws::TaskCommonInfo* task = people.GetTaskForNpcTask(dialogContext.npcId);
  if (!task) return Close();
  // Only the first condition and the first reward are read, so a task needs at least one of each.
  wanted_ = {task->taskcondinfo(0).condneedid(), task->taskcondinfo(0).condneednum()};
  reward_ = {task->taskrewardlist(0).itemid(), task->taskrewardlist(0).itemnum()};
  titleText->Set(LanguageHelper::Format(people.GetNpcDialogTitle(task->taskid()),
                                        ItemInfo::GetNameByUnitId(wanted_.id)));
  ShowItem(*needIcon, *needNumText, wanted_);
  ShowItem(*rewardIcon, *rewardText, reward_);
  curIcon->sprite = ItemArt::GetItemSprite(wanted_.id);
  ShowHeld();
}

void NpcTaskDialog::ShowHeld() {
  const int held = GameManager::PlayerData().GetItemNum(wanted_.id);
  curNumText->Set(LanguageHelper::Format(
      "owned", Phrase::Colored(held < wanted_.num ? "red" : "#6C2115", std::to_string(held))));
  // Holding exactly what is wanted is enough: 3 of 5 is red without the mark, 5 of 5 has it.
  enoughMark->SetActive(held >= wanted_.num);
  const Phrase merit =
      reward_.id == kCoinKey
          ? OrderBoard::MeritOf(wanted_, reward_.num)
          : LanguageHelper::Format("owned", GameManager::PlayerData().GetItemNum(reward_.id));
  meritText->object->SetActive(!merit.empty());
  meritText->Set(merit);
  MissingResources::ShowOn(*sureBtn, std::array{wanted_});
  claim->Show({wanted_});
}

void NpcTaskDialog::SureBtn() {
  const int missing = GameManager::PlayerData().DifferNumByIdAndNum(wanted_.id, wanted_.num);
  if (missing <= 0) return SendNpcOrder();
  // Only the shortfall is asked for, 2 when 3 of 5 are held. The window may be gone when the
  // answer comes, so `self` is tested.
  const auto send = [self = Ref(this)](bool isPaid) {
    if (isPaid && self) self->SendNpcOrder();
  };
  OrderMaterialPopup::ShowDialog(
      {.itemList = {{wanted_.id, missing}}, .onSure = send, .exchangeType = ExchangeType::NoAnim});
}

void NpcTaskDialog::SendNpcOrder() {
  isAgreed_ = true;
  Close();
}

// The window is seen to leave as it was before the goods are gone.
void NpcTaskDialog::CloseStart() {
  NpcModule& people = GameManager::NPCModule();
  NewPlayerData& player = GameManager::PlayerData();
  // SubItem() comes last because it takes the goods: without consent, or once the task has gone,
  // it isn't reached. If it fails, there is no reward and the order isn't completed.
  if (!isAgreed_ || !people.GetTaskForNpcTask(dialogContext.npcId) ||
      !player.SubItem(wanted_.id, wanted_.num))
    return;
  player.AddPlayerResources({.itemList = {reward_}, .startObject = rewardIcon->object});
  people.CompleteNpcTask(dialogContext.npcId);
}

}  // namespace game
