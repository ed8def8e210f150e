/*
 * Stores each progress track under a text key and works out its states, goal and bar length on
 * request. A message from the server is turned into tracks, the dragon track is completed from the
 * configuration, and only then are the signal and the events sent, so listeners read finished
 * data. Claims change the same stored tracks ahead of the server, and the next message that names
 * a track replaces it whole, along with any such change.
 */
#include "game/events/ProgDataModule.h"

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Known.h"
#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ActivityConfig.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {
namespace {

ProgDataItem Read(const ws::ProgDataItem& message) {
  ProgDataItem track{
      .sid = message.sid(), .prog = message.prog(), .endTime = message.endtime(), .id = message.id()};
  for (const auto& [threshold, state] : message.status())
    track.status[threshold] = Known(state, ProgState::UnClaimable);
  for (const ws::StageInfo& stage : message.stageinfo())
    track.stageInfo.push_back({stage.prog(), ToItemConfs(stage.rewards())});
  return track;
}

}  // namespace

// --- A track ---

int ProgDataItem::Lowest(ProgState state) const {
  // The map is ordered by threshold, so the first match is the lowest one.
  for (const auto& [threshold, own] : status)
    if (own == state) return threshold;
  return 0;
}

int ProgDataItem::Goal() const {
  return stageInfo.empty() ? 0 : std::ranges::max(stageInfo, {}, &Stage::prog).prog;
}

// Adds up full stages and the started part of the current one, then divides by their number. With
// stages at 10, 30 and 70 and a progress of 20 that is 1 + 10/20 + 0 = 1.5, and 1.5 / 3 = 0.5. The
// stages must come in ascending order, since each starts where the one before it ends.
float ProgDataItem::Fill() const {
  float stages = 0, from = 0;
  for (const Stage& stage : stageInfo) {
    const auto to = float(stage.prog), at = float(prog);
    if (at >= to)
      stages += 1;
    else if (at > from)
      stages += (at - from) / (to - from);
    from = to;
  }
  return stageInfo.empty() ? 0 : stages / float(stageInfo.size());
}

// --- All of them ---

ProgDataModule::Key::Key(ProgKey kind) : std::string(EnumName(kind)) {}

ProgDataModule::Key ProgDataModule::KeyOf(int season) {
  return fmt::format("{}_{}", EnumName(ProgKey::themeCard), season);
}

void ProgDataModule::GetGameUserProg(const ws::GameUserProg& message) {
  for (const auto& [key, track] : message.progs()) progDataItems_[key] = Read(track);
  InitProgDataItems(ProgKey::dragon);
  GameManager::RechargeStoreModule().OpenDragonGiftCountdown();
  OnProgChange.Raise();
  Publish(GameUserProgChange());
  Publish(PushUpdateTask{{TaskType::ForTrainReward}});
}

// Needs the track to be read already, because its id selects the configuration row. Thresholds
// that the server has sent keep their state, as try_emplace leaves existing entries alone.
void ProgDataModule::InitProgDataItems(ProgKey kind) {
  const auto track = progDataItems_.find(Key(kind));
  const DragonGiftDetail* detail = track == progDataItems_.end() ? nullptr : GetDragonGiftDetail(kind);
  if (!detail) return;
  for (const DragonGiftRewardConfig& step : detail->rewardConfig)
    track->second.status.try_emplace(step.prog, ProgState::UnClaimable);
}

// A missing key yields one shared empty track and adds nothing to the map.
const ProgDataItem& ProgDataModule::GetProgDataItem(const Key& key) const {
  static const ProgDataItem none;
  const auto track = progDataItems_.find(key);
  return track == progDataItems_.end() ? none : track->second;
}

const DragonGiftDetail* ProgDataModule::GetDragonGiftDetail(ProgKey kind) const {
  const ActivityConfig& config = *GameManager::ConfigModule().newConfigTable.activityConfigData;
  const auto& rows = kind == ProgKey::planeTask    ? config.planeProgTask.detailList
                     : kind == ProgKey::islandtask ? config.landConfig.progDetail
                                                   : config.dragonGift.detailList;
  return FindRow(rows, &DragonGiftDetail::id, GetProgDataItem(kind).id);
}

void ProgDataModule::AddProg(ProgKey kind, int amount) {
  if (auto* track = FindValue(progDataItems_, Key(kind))) track->prog += amount;
}

// --- Claims ---

int ProgDataModule::CanGetIndex(ProgKey kind) const {
  // With 10 claimed, 20 claimable and 30 unclaimable this gives 20, and once 20 is claimed it
  // gives 30. When all are claimed it gives 0.
  const int waiting = GetCanRewardIndex(kind);
  return waiting != 0 ? waiting : GetProgDataItem(kind).Lowest(ProgState::UnClaimable);
}

void ProgDataModule::SendProgClaimReq(int threshold, int sid, const Key& key) {
  WebsocketClient::SendEvent("activity.prog.claim",
                             ws::ProgClaimReq({.claimpg = threshold, .sid = sid, .progkey = key.c_str()}));
}

// Listeners are told even if the period differs and no state was changed.
void ProgDataModule::SetProgClaim(int threshold, int sid, const Key& key) {
  if (const auto track = progDataItems_.find(key); track != progDataItems_.end() && track->second.sid == sid)
    track->second.status[threshold] = ProgState::Claimed;
  OnProgChange.Raise();
  Publish(PushUpdateTask{{TaskType::ForTrainReward}});
}

void ProgDataModule::SendIslandProgClaimReq(int season, int threshold) {
  // Read once, so that the mark and the request speak of the same period.
  const int sid = GetProgDataItemBySeasonId(season).sid;
  SetProgClaim(threshold, sid, KeyOf(season));
  SendProgClaimReq(threshold, sid, KeyOf(season));
}

}  // namespace game
