/*
 * Keeps one stamina record per worker, as the server last told it. UpdateNpcStaminaData makes and
 * changes the records, both for pushes and for the answer to an exchange; ModuleUpdate then lets
 * them tick between messages. A request only sends, so nothing here changes until the answer
 * comes.
 */
#include "game/npc/NpcStaminaModule.h"

#include "engine/core/Lookup.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Payload.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

void NpcStaminaModule::ModuleUpdate() {
  // Frames that see the same time tick nothing. A jump over several seconds still gives one Tick
  // per record.
  if (const int now = DateUtil::NewDate(); std::exchange(tickedAt_, now) != now)
    for (auto& [npcId, record] : records_) record.Tick();
}

// The map doesn't move its entries, so a pointer stays good while records of others are added.
NpcStaminaData* NpcStaminaModule::GetNpcStaminaData(int npcId) { return FindValue(records_, npcId); }

std::vector<int> NpcStaminaModule::GetNpcStaminaList() const {
  std::vector<int> ids;
  for (const auto& [npcId, record] : records_) ids.push_back(npcId);
  return ids;
}

int64_t NpcStaminaModule::GetNpcStaminaStartTime(int targetId) {
  const NpcStaminaData* record =
      GetNpcStaminaData(GameManager::NpcDevelopmentModule().UnitIdToNpcId(targetId));
  return record && record->IsWork() ? record->StartTime() : 0;
}

void NpcStaminaModule::SendNpcStaminaExchangeReq(int npcId, int num) {
  WebsocketClient::SendEvent("npc.energy.exchange",
                             ws::ChangeNpcEnergyReq({.npcid = npcId, .costitemnum = num}));
}

void NpcStaminaModule::UpdateNpcStaminaData(const ws::NpcInfo& info) {
  using enum NpcStaminaDateState;
  // Without energy info the old record stays, and none is made.
  if (!info.has_energyinfo()) return;
  const ws::NpcEnergyInfo& energy = info.energyinfo();
  NpcStaminaData& record = records_.try_emplace(info.id(), info.id()).first->second;
  // A start of rest wins; else a start of work means Consumed, and with both 0 the bar is Full.
  if (energy.starttime() != 0) {
    // The worker rests from now on, and has helped until now: this clock may be a second behind, so
    // production is brought up to that moment first.
    if (record.IsWork()) GameManager::BuildTimeManager().AdvanceTo(energy.starttime());
    record.UpdateStaminaDataState(Resumed, energy.energy(), energy.starttime());
  } else
    record.UpdateStaminaDataState(energy.coststarttime() != 0 ? Consumed : Full, energy.energy(),
                                  energy.coststarttime());
}

void NpcStaminaModule::AcceptNpcStaminaExchangeResp(const ws::Resp& resp) {
  UpdateNpcStaminaData(ReadPayload<ws::NpcInfo>(resp));
}

}  // namespace game
