/*
 * Keeps the server's latest message about the wheels and answers every question about a wheel by
 * searching it for the type. Local changes to the spin counts are written into that same message,
 * so a new one overrides them. A draw empties RewardItems, sends the request and fills them from
 * the answer. The prizes are then shown by whoever plays the draw, or else by a task that waits
 * one frame and either opens the dialog or queues it.
 */
#include "game/events/ResourceWheelModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Scheduler.h"
#include "engine/scene/World.h"
#include "game/config/records/BuildingConfig.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Payload.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleStateEvent.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"

namespace game {

namespace {

// Flattens the spins into one list in their order. An item won in two spins stays as two entries.
void ShowPrizes(const std::vector<ws::CommonItemInfoWithRewardLevel>& spins) {
  std::vector<ItemConf> rewards;
  for (const ws::CommonItemInfoWithRewardLevel& spin : spins)
    for (const ws::CommonItemInfo& item : spin.iteminfo()) rewards.push_back({item.itemid(), item.itemcnt()});
  CloverChestAnimDialog::ShowDialog({.rewardList = std::move(rewards), .isBoxEnabled = false});
}

}  // namespace

void ResourceWheelModule::Init() {
  // The sign needs both the unlocked module and a spin that is free right now. The second function
  // draws it with the coupon's picture.
  GameManager::BubbleModule().AddSign(
      {int(SpecialBuildingUnitId::Turntable),
       [this] { return IsOpen(UnlockModuleType::ResourceWheel) && HasFreeSpin(); },
       [](Object& wheel, bool isFree) {
         GameManager::BubbleModule().ShowReady(wheel, isFree, ItemArt::GetItemSprite(kLuckyDrawCouponKey));
       }});
}

void ResourceWheelModule::PushTurntableInfo(const ws::PushTurntableInfos& message) {
  // Stored before the events go out, so that their listeners read the new wheels. Pointers from
  // the getters lead into this message and must not be kept across the assignment.
  TurntableInfos = message;
  Publish(PushUpdateResourceWheelUI());
  Publish(BubbleStateEvent());
}

// --- The wheels ---

const ws::PushTurntableInfo* ResourceWheelModule::GetPushTurntableInfosById(int turnType) const {
  // The first wheel of that type wins. The result points into TurntableInfos and is no copy.
  for (const ws::PushTurntableInfo& info : TurntableInfos.turnlist())
    if (info.turnconfig().turntype() == turnType) return &info;
  return nullptr;
}
ws::PushTurntableInfo* ResourceWheelModule::Edit(int turnType) {
  // The cast is sound because TurntableInfos is a plain member and this method isn't const. It
  // lets reading and writing share one search.
  return const_cast<ws::PushTurntableInfo*>(GetPushTurntableInfosById(turnType));
}

const ws::TurnConfig* ResourceWheelModule::GetTurnTableInfoConfData(int turnType) const {
  const ws::PushTurntableInfo* info = GetPushTurntableInfosById(turnType);
  return info ? &info->turnconfig() : nullptr;
}
std::vector<ws::TurnRwd> ResourceWheelModule::GetTurnTableReward(int turnType) const {
  const ws::TurnConfig* wheel = GetTurnTableInfoConfData(turnType);
  if (!wheel) return {};
  // A copy, which the caller may keep after the next message from the server.
  return {wheel->turnreward().rewardconfig().begin(), wheel->turnreward().rewardconfig().end()};
}
std::vector<ws::TurnProgressRwd> ResourceWheelModule::GetProgressBarReward(int turnType) const {
  const ws::TurnConfig* wheel = GetTurnTableInfoConfData(turnType);
  if (!wheel) return {};
  return {wheel->progressreward().rewardconfig().begin(), wheel->progressreward().rewardconfig().end()};
}
int ResourceWheelModule::GetMultipleStrokes(int turnType) const {
  const ws::TurnConfig* wheel = GetTurnTableInfoConfData(turnType);
  return wheel ? wheel->multiplestrokes() : 0;
}

// --- The player's spins ---

int ResourceWheelModule::GetFreeCount(int turnType) const {
  const ws::PushTurntableInfo* info = GetPushTurntableInfosById(turnType);
  return info ? info->freecount() : 0;
}
// All three conditions must hold on the same wheel. Two free spins with a remaining count of 0
// don't count, nor does a wheel at the very moment of its end time.
bool ResourceWheelModule::HasFreeSpin() const {
  return std::ranges::any_of(TurntableInfos.turnlist(), [](const ws::PushTurntableInfo& wheel) {
    return wheel.freecount() > 0 && wheel.remaincount() > 0 &&
           DateUtil::NewDate() < wheel.turnconfig().endtime();
  });
}
void ResourceWheelModule::ReduceFreeCount(int turnType, int count) {
  // The difference is stored without a lower limit: 1 less 2 gives -1, which HasFreeSpin treats as
  // none. No event is published here, so views have to be refreshed separately.
  if (ws::PushTurntableInfo* info = Edit(turnType)) info->set_freecount(info->freecount() - count);
}
int ResourceWheelModule::GetRemainCount(int turnType) const {
  const ws::PushTurntableInfo* info = GetPushTurntableInfosById(turnType);
  return info ? info->remaincount() : 0;
}
void ResourceWheelModule::ReduceRemainCount(int turnType, int count) {
  if (ws::PushTurntableInfo* info = Edit(turnType)) info->set_remaincount(info->remaincount() - count);
}
int ResourceWheelModule::GetTotalCount(int turnType) const {
  const ws::PushTurntableInfo* info = GetPushTurntableInfosById(turnType);
  return info ? info->totalcount() : 0;
}
void ResourceWheelModule::AddTotalCountCount(int turnType, int count) {
  if (ws::PushTurntableInfo* info = Edit(turnType)) info->set_totalcount(info->totalcount() + count);
}
int ResourceWheelModule::GetRewardLevel(int turnType) const {
  const ws::PushTurntableInfo* info = GetPushTurntableInfosById(turnType);
  return info ? info->rewardlevel() : 0;
}
void ResourceWheelModule::AddRewardLevel(int turnType) {
  if (ws::PushTurntableInfo* info = Edit(turnType)) info->set_rewardlevel(info->rewardlevel() + 1);
}

// --- A draw ---

void ResourceWheelModule::SendTurnDrawReq(int turnType, int count) {
  // Emptied before the request, so the prizes of the former draw can't pass for those of this one
  // while the answer is on its way.
  RewardItems.clear();
  WebsocketClient::SendEvent("activity.turn.draw",
                             ws::TurnDrawReq({.spincount = count, .turntype = turnType}));
}

void ResourceWheelModule::PushTurnDrawResp(const ws::Resp& resp) {
  // A refused draw leaves RewardItems empty, and ShowPrizesWhenIdle then shows nothing.
  if (resp.pushdata().errcode() != 0) return;
  const auto reply = ReadPayload<ws::TurnDrawResp>(resp);
  RewardItems.assign(reply.rewards().begin(), reply.rewards().end());
  // Whether somebody plays the draw is asked when the answer arrives, not when the request is
  // sent. If so, they call ShowPrizeDrawRewardDialog when they are done.
  if (!isPlayed) ShowPrizesWhenIdle();
}

// The task gets its own copy of the spins, since SendTurnDrawReq empties the member. It is static
// and takes its stop token from life_, so it doesn't touch this module after the wait.
void ResourceWheelModule::ShowPrizesWhenIdle() {
  // The next draw may have begun by then.
  if (!RewardItems.empty()) Forget(ShowLatePrizes(RewardItems, life_.Token()));
}

// Who is still at the wheel waits for them, and gets them before another tap. Everybody else finishes first
// what they do.
Task<> ResourceWheelModule::ShowLatePrizes(Spins spins, std::stop_token stop) {
  co_await NextFrame(stop);  // a wheel that is closing has gone by then
  UIModule& ui = GameManager::UIModule();
  // The direct way needs both an open wheel and no other dialog. Otherwise the action is handed
  // over for later, and it holds the spins by value because this task may have ended by then.
  if (Run::Get<World>().FindByType<ResourceWheelUI>() && !ui.HasDialogOpen())
    ShowPrizes(spins);
  else
    ui.ShowModuleDialogOrCache({.ShowAction = [spins] { ShowPrizes(spins); }});
}

// Leaves RewardItems filled; only the next draw empties them.
void ResourceWheelModule::ShowPrizeDrawRewardDialog() const { ShowPrizes(RewardItems); }

void ResourceWheelModule::SendGetTurnBoxProgressReq(int turnType, int rewardLevel,
                                                    const std::vector<int>& boxRewardIndexs) {
  // The level tells which chest is meant, and the indexes tell which of its rewards were chosen.
  ws::GetTurnBoxProgressReq request({.boxprogress = rewardLevel, .turntype = turnType});
  request.mutable_boxrewardindex()->Add(boxRewardIndexs.begin(), boxRewardIndexs.end());
  WebsocketClient::SendEvent("activity.turn.box", request);
  // Published without waiting for an answer. The reward level isn't raised here; that is the work
  // of AddRewardLevel.
  Publish(PushUpdateResourceWheelUI());
}

// --- Pictures ---

std::string ResourceWheelModule::GetTurntableIconById(int itemId) {
  return TypeOfItem(itemId) == ItemType::Npc ? "cards" : ItemArt::GetItemSprite(itemId);
}
float ResourceWheelModule::GetSizeById(int itemId, float size) {
  constexpr float kOfDecorations = 1.5517242f;
  // Only buildings are looked up. Any other item, or a building without a configuration, keeps its
  // size, while a decoration of size 100 becomes about 155.
  const BuildingConfData* unit =
      TypeOfItem(itemId) == ItemType::Build ? BuildingInfo::GetBuildConfById(itemId) : nullptr;
  return unit && unit->buildingType == BuildingType::Garnish ? size * kOfDecorations : size;
}

}  // namespace game
