/*
 * Fills a bubble for one crate and passes its buttons on to the crate, the order's helpers or the
 * place where the goods come from. Open stores the data and the crate before ShowBubble reads
 * them. The data is a copy from that moment, so a tap on the send button looks up the order again
 * before anything is loaded. On a visit the ways to get goods and to ask for help are hidden, and
 * the order comes from OrderHelpModule instead of OrderManager.
 */
#include "game/orders/HarborSlotBubble.h"

#include <array>

#include "game/config/language/LanguageHelper.h"
#include "game/events/LeagueMatchModule.h"
#include "game/items/ItemCells.h"
#include "game/net/Underway.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(HarborSlotBubble, View)

HarborSlotBubble* HarborSlotBubble::Open(Object& anchor, TrainSlotBase& slot,
                                         const HarborSlotBubbleData& data) {
  auto* bubble = CreateBubble<HarborSlotBubble>(anchor);
  bubble->data_ = data;
  bubble->slot_ = &slot;
  bubble->ShowBubble();
  return bubble;
}

void HarborSlotBubble::ShowBubble() {
  const auto [itemId, need] = data_.cargo;
  const int have = GameManager::PlayerData().GetItemNum(itemId);
  itemIconImage->sprite = ItemArt::GetItemSprite(itemId);
  itemNumberText->Set(LanguageHelper::Format(
      "named_notice", LanguageHelper::Text(ItemInfo::GetItemNameById(itemId)), HeldOfNeeded(have, need)));
  // An id of 0 means that there is no reward to show, and the icon stays as it is.
  if (const int reward = slot_->RewardId()) rewardIcon->sprite = ItemArt::GetItemSprite(reward);
  itemExeText->Set(std::to_string(slot_->GetExeNumber()));
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  leagueScore->SetActive(leagues.CheckShowResidentLeagueMatchScore());
  leagueIcon->sprite = ItemArt::GetItemSprite(kHarborLeagueMatchScoreKey);
  harborLeagueText->Set(std::to_string(leagues.GetScoreAllCount({data_.cargo})));

  const bool visiting = IsVisiting();
  sourceJumpBtn->object->SetActive(!visiting);
  // The amount is worked out when the bubble opens: with 2 held of 5 needed, the jump is for 3.
  sourceJumpBtn->onClick.Set([this, lacking = ItemConf{itemId, need - have}] {
    // Calls the base class on purpose: the bubble's own CloseBubble does nothing during the
    // tutorial, and these buttons have to close it even then.
    CommonBaseBubble::CloseBubble();
    ItemJumps::JumpToTar(lacking);
  });
  sendBtn->text = LanguageHelper::Text(visiting ? "harbor_slot_button_help" : "harbor_button");
  MissingResources::ShowOn(*sendBtn, std::array{data_.cargo});
  claim->Show({data_.cargo}, {.order = data_.OrderId});
  sendBtn->onClick.Set([this] { OnClickSendBtn(); });
  sendBtn->busyWhile = [] { return Underway::Has("friend.help.submit"); };
  askHelpBtn->object->SetActive(!visiting && OrderHelpModule::IsForHelpers({data_.cargo}));
  ShowAskHelp();

  // Once it has popped up.
  if (GameManager::TaskModule().IsTask(0))
    Invoke(0.3f, [this] { GameManager::TaskModule().AddArrow(*sendBtn->object); });
}

void HarborSlotBubble::ShowAskHelp() {
  const auto [remaining, label] = GameManager::OrderHelpModule().GetHarborHelpNumber();
  const bool mayAsk = GameManager::OrderManager().CheckOrderIsCanAskHelp(data_.OrderId);
  askHelpBtn->text = LanguageHelper::Format("order_request_help_number", label);
  // Picks the reason for a button that can't be used. If the order may still ask but 0 requests
  // remain, it is the limit; otherwise the text says that help was asked for already.
  const bool isOver = remaining <= 0 && mayAsk;
  askHelpBtn->SetInteractable(
      mayAsk && remaining > 0 && data_.SlotState == HarborStowageState::NoRequestStowage,
      LanguageHelper::Text(isOver ? "order_help_harbor_limit_toast" : "order_help_harbor_asked_toast"));
  askHelpBtn->onClick.Set([this] { OnClickAskHelpBtn(); });
}

void HarborSlotBubble::OnClickAskHelpBtn() {
  CommonBaseBubble::CloseBubble();
  GameManager::OrderHelpModule().SendAskFriendHelpOrder(data_.OrderId, data_.IndexSlot, OrderType::Train);
  // The crate may have been destroyed while the bubble was open, so the Ref is tested first.
  if (slot_) slot_->DealWithAskHelpUpdateLocalData();
}

// While the bubble was open, the ship's owner or a friend may have filled the crate.
bool HarborSlotBubble::IsFilledByNow() const {
  const ws::UserOrderInfo* ship = IsVisiting()
                                      ? GameManager::OrderHelpModule().GetHelpOrderById(data_.OrderId)
                                      : GameManager::OrderManager().GetOrderById(data_.OrderId);
  // An order that is gone, or has fewer slots now, counts as filled too. The tests run in this
  // order so that the slot is read only if it exists.
  return !ship || data_.IndexSlot >= ship->slots_size() || IsFilled(StateOf(ship->slots(data_.IndexSlot)));
}

void HarborSlotBubble::OnClickSendBtn() {
  CommonBaseBubble::CloseBubble();
  if (IsFilledByNow()) return Toast("order_help_failures_tip");
  if (slot_) slot_->OnStowageClick();
  GameManager::GuideModule().PlayNextGuide();
}

void HarborSlotBubble::CloseBubble() {
  // Covers touches beside the bubble; the button handlers go round it.
  if (!GameManager::GuideModule().IsInGuide()) CommonBaseBubble::CloseBubble();
}

}  // namespace game
