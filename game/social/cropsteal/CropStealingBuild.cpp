/*
 * Keeps two bubbles over one building: the loot of thefts that have succeeded, and a billboard
 * with the time until the next running one ends. The loot bubble is redone on events, while the
 * billboard is polled from Update and redrawn once a second. That poll also brings the loot bubble
 * back when something else has cleared it.
 */
#include "game/social/cropsteal/CropStealingBuild.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/protocol/Game.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/cropsteal/CropStealingBubbles.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {
namespace {

using enum CropStealingState;

// 0 while nobody is at work.
int64_t EndOfNextTheft() {
  // Zero also means that none has been found yet, so the first theft counts whatever its end; ends
  // of 500 and 300 give 300.
  int64_t next = 0;
  for (const ws::NpcStealData* theft : CropThieves().GetAllStateNpcStealDataWithSelf({Stealing}))
    if (next == 0 || theft->endtime() < next) next = theft->endtime();
  return next;
}

void TakeInLoot(Object&) {
  for (const ws::NpcStealData* theft : CropThieves().GetAllStateNpcStealDataWithSelf({Success}))
    CropStealingModule::RequestNpcStealReward(theft->npcid());
}

}  // namespace

void CropStealingBuild::Awake() {
  const auto refresh = [this](int) { RefreshBuildBubbleShow(); };
  subscriptions_ += CropThieves().RefreshBuildBubbleShowEvent.Subscribe(refresh);
  subscriptions_ += CropThieves().RefreshCropStealingCutDownEvent.Subscribe(refresh);
  subscriptions_ +=
      Subscribe<RefreshBuildAcceptNpcDealStealDriveRsp>([this](const auto&) { RefreshBuildBubbleShow(); });
  // Thefts may have succeeded before the subscriptions began, so the first look doesn't wait for
  // an event.
  RefreshBuildBubbleShow();
}

void CropStealingBuild::RefreshBuildBubbleShow() {
  // Limits only what is shown: of five successful thefts three items appear, yet a tap asks for
  // the rewards of all five.
  constexpr size_t kMost = 3;
  std::vector<int> loot;
  for (const ws::NpcStealData* theft : CropThieves().GetAllStateNpcStealDataWithSelf({Success}))
    if (loot.size() < kMost) loot.push_back(theft->itemid());
  if (auto* bubble = GameManager::BubbleModule().Keep<BubbleProductStatePrefab>(*object, !loot.empty())) {
    bubble->InitProductData(std::move(loot), TakeInLoot);
    bubble->onClickBtn->busyWhile = CropStealingModule::IsAsking;
  }
  Publish(PushUpdateTask{{TaskType::RecallNpc}});
}

void CropStealingBuild::RefreshBillboardShow() {
  const int64_t now = DateUtil::NewDate();
  // Lets one call through per second. The initial -1 makes the first frame draw at once.
  if (std::exchange(shownSecond_, now) == now) return;
  BubbleModule& bubbles = GameManager::BubbleModule();
  // What the building has to say of itself, as when the island is built up, clears all else from over it.
  if (CropThieves().GetSuccessNpcStealDataWithSelf() && !bubbles.Get<BubbleProductStatePrefab>(*object))
    RefreshBuildBubbleShow();
  auto* billboard = bubbles.Get<CropStealingBillboard>(*object);
  if (CropThieves().SelfNpcStealDataWithList().empty()) {
    if (billboard) billboard->Close();
    return;
  }
  if (!billboard) billboard = bubbles.Create<CropStealingBillboard>(*object);
  // An end already past gives 0 and not a negative time. With 75 seconds left the text is 01:15;
  // minutes don't roll over into hours, so 3700 seconds read 61:40.
  const int64_t next = EndOfNextTheft(), left = next > now ? next - now : 0;
  billboard->cropStealingBillboard->object->SetActive(left > 0);  // a clock that stands still looks broken
  billboard->atHome->object->SetActive(left == 0);
  const bool hasLoot = CropThieves().GetSuccessNpcStealDataWithSelf();
  billboard->atHome->Set(LanguageHelper::Text(hasLoot ? "steal_loot_waits" : "steal_all_home"));
  billboard->cropStealingBillboard->Set(fmt::format("{:02}:{:02}", left / 60, left % 60));
}

void CropStealingBuild::DealWithCropStealingHaltOnClickEvent() { StealNpcListDialog::ShowDialog(); }

}  // namespace game
