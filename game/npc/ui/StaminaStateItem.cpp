/*
 * Shows how a worker's stamina stands: as a row with a bar, and as a bubble with the time, the
 * speed and a refill for gems. SetData looks the worker up, draws once and draws again at each
 * timeCountdownEvent; the bubble does the same through UpdateCountDown. Both read the same
 * NpcStaminaData, so row and bubble agree. UpdateCountDown also works out costNum_, and a tap on
 * the refill offers that amount.
 */
#include "game/npc/ui/StaminaStateItem.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/GemQuestion.h"
#include "game/net/Underway.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/Const.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(StaminaStateItem, View)
VIEW(NpcStaminaStateBubble, CommonBaseBubble)

namespace {

using enum NpcStaminaDateState;

// The order of the tests matters. A worker at 0 stamina gets the red text even if IsWork still
// holds, and only then do work, standby (Full) and recovery follow.
Phrase Doing(const NpcStaminaData& stamina, const NpcInfoAllData& npc) {
  if (stamina.CurrentStamina() == 0)
    return Phrase::Colored(Const::TextRedColor, LanguageHelper::Text("npc_stamina_lacking_des"));
  if (stamina.IsWork())
    return LanguageHelper::Format(
        "npc_stamina_work_des",
        Phrase::Colored(Const::TextBrownColor, NpcDevelopmentInfo::GetTargetName(npc.targetId)));
  return LanguageHelper::Text(stamina.CurrentState() == Full ? "npc_stamina_standby_des"
                                                             : "npc_stamina_recovery_des");
}

}  // namespace

void StaminaStateItem::SetData(int npcId) {
  NpcStaminaData* stamina = GameManager::NpcStaminaModule().GetNpcStaminaData(npcId);
  if (!stamina) return;
  // SetData may run again for another worker. Without this the former worker's countdown would go
  // on drawing into this row.
  subscriptions_.End();
  subscriptions_ += stamina->timeCountdownEvent.Subscribe([=, this] { ShowStaminaProgress(*stamina); });
  ShowStaminaProgress(*stamina);
  avatarBtn->onClick.Set([] { NpcDevelopmentDialog::ShowDialog(NpcDevelopmentType::Power, 0); });
  moreBtn->onClick.Set([=, this] {
    auto* bubble = CommonBaseBubble::CreateBubble<NpcStaminaStateBubble>(*moreBtn->object);
    bubble->SetBubbleData(*stamina);
    // Kept so that IsBubbleTouched can tell a tap on the bubble from one elsewhere.
    bubble_ = bubble->object;
  });
}

bool StaminaStateItem::IsBubbleTouched() const { return bubble_ && UIUtil::IsUnderPointer(bubble_); }

void StaminaStateItem::ShowStaminaProgress(const NpcStaminaData& stamina) {
  const NpcInfoAllData* npc = GameManager::NpcDevelopmentModule().GetNpcInfoData(stamina.npcId);
  if (!npc) return;
  look->SetCurrentState(stamina.CurrentStamina() == 0 ? "Empty" : stamina.IsWork() ? "Working" : "Resting");
  avatarIcon->sprite = NpcDevelopmentInfo::GetNpcIcon(npc->iconPath);
  currentSkillIcon->sprite = NpcDevelopmentInfo::GetTargetIdSprite(NpcDevelopmentInfo::GetTargetId(*npc));
  npcName->Set(NpcDevelopmentInfo::GetNpcName(npc->id));
  npcLevel->Set(LanguageHelper::Format("level_lv", npc->currentLevel));
  currentSkillDescription->Set(Doing(stamina, *npc));
  currentStaminaSlider->max = float(stamina.MaxStamina());
  currentStaminaSlider->Set(float(stamina.CurrentStamina()));
  currentStaminaSlider->text = fmt::format("{}/{}", stamina.CurrentStamina(), stamina.MaxStamina());
}

void NpcStaminaStateBubble::SetBubbleData(NpcStaminaData& stamina) {
  clickMode = false;
  // The handler holds a reference, not a copy, so the stamina data has to outlive this
  // subscription.
  subscriptions_ += stamina.timeCountdownEvent.Subscribe([this, &stamina] { UpdateCountDown(stamina); });
  refill->onClick.Set([this, npcId = stamina.npcId] { OnClickCostBtn(npcId); });
  refill->busyWhile = [] { return Underway::Has("npc.energy.exchange"); };
  UpdateCountDown(stamina);
}

void NpcStaminaStateBubble::UpdateCountDown(const NpcStaminaData& stamina) {
  look->SetCurrentState(stamina.CurrentState());
  const LevelStage stage = stamina.LevelConf();
  const int total = stamina.SecondsToFull();
  countDownText->Set(
      stamina.CurrentState() == Resumed
          ? LanguageHelper::Format("npc_stamina_recovery_tip",
                                   Phrase::Colored(Const::TextRedColor2, DateUtil::Duration(total)))
          : LanguageHelper::Text(stamina.IsWork() ? "npc_stamina_work_tip" : "npc_stamina_full_tip"));
  speedDesText->Set(
      LanguageHelper::Text(stamina.IsWork() ? "npc_stamina_consume_speed" : "npc_stamina_recovery_speed"));
  // Whole minutes, rounded down: a duration of 300 shows 5, and 350 shows 5 as well.
  speedText->Set(std::to_string((stamina.IsWork() ? stage.useDuration : stage.recoverTime) / 60) +
                 LanguageHelper::Text("npc_stamina_speed_unit"));
  // Below the maximum the price follows the seconds that are left, so it changes as the countdown
  // runs. At 100 of 100 it is 0, which hides the refill below.
  costNum_ = stamina.CurrentStamina() < stamina.MaxStamina() ? Prices::GetTimeDiamondCost(total) : 0;
  costBtn->Tell({kDiamondKey, costNum_});
  refill->object->SetActive(costNum_ != 0);
}

void NpcStaminaStateBubble::OnClickCostBtn(int npcId) {
  // The price is fixed at the tap. The handler below holds copies of it and of npcId and doesn't
  // need the bubble, which closes while the question is still open.
  const ItemConf price{kDiamondKey, costNum_};
  GemQuestion::Ask(price, "energy", [=] {
    // The request carries the gems that were agreed to, and goes out only if the payment succeeds.
    if (MissingResources::Pay({price})) NpcStaminaModule::SendNpcStaminaExchangeReq(npcId, price.num);
  });
  CloseBubble();
}

}  // namespace game
