/*
 * Turns the buffs granted by the server, the season pass and the workers' boosts into a Pace,
 * which answers how long growing, making and building take. A push replaces the stored buffs, and
 * GetPace combines them with the configuration. Item times go through a Pace cached for the
 * current frame, so a change within a frame must call GatherAgain to be seen.
 */
#include "game/events/BuffModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/art/Catalogue.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/BuildingConfig.h"
#include "game/config/records/ItemConfig.h"
#include "game/events/GoldenPassModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ProductRecords.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

const NewConfigTable& Config() { return GameManager::ConfigModule().newConfigTable; }
const std::vector<BuffList>& Rows() { return Config().itemConfigData->buffConfig.buffList; }

}  // namespace

void BuffModule::GetPushBuffInfoAll(const ws::PushBuffInfoAll& message) {
  buffs_.clear();
  // The cached pace was built from the old buffs, so it has to go with them.
  GatherAgain();
  for (const ws::Buff& buff : message.buffall()) {
    constexpr int kMost = 100;  // percent
    // Limits each buff by itself: 250 becomes 100, and -250 becomes -100.
    Boosts::Blessing blessing{std::clamp(buff.val(), -kMost, kMost)};
    for (const int64_t target : buff.bufftargets()) blessing.items.push_back(Low32(target));
    buffs_.emplace(BuffType(buff.bufftype()), std::move(blessing));
  }
}

int BuffModule::GetProductDecreaseFixedTime(int itemId, BuffType type) const {
  int sum = 0;
  // The sum isn't limited again, so buffs of 60 and 70 for one item give 130.
  for (const auto& [own, buff] : buffs_) sum += own == type && buff.IsFor(itemId) ? buff.percent : 0;
  return sum;
}

const BuffList* BuffModule::GetBuffList(int buffId) { return FindRow(Rows(), &BuffList::buffId, buffId); }

std::vector<const BuffList*> BuffModule::GetPropItemBuffList() {
  std::vector<const BuffList*> props;
  for (const BuffList& row : Rows())
    if (HasModel(row.PropItemPath())) props.push_back(&row);
  return props;
}

Pace BuffModule::GetPace() const {
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  const auto valueOf = [&](BuffType type) { return pass.GetBuffValue(int(type)); };
  Boosts boosts{.crops = valueOf(BuffType::CropSpeedUp), .room = valueOf(BuffType::StashCapacityUp)};
  for (const int unitId : pass.GetBuffProductBuildIds())
    boosts.slots[unitId] = valueOf(BuffType::ProductSlotCount);
  // Only crop buffs enter the pace; other types are read through GetProductDecreaseFixedTime.
  for (const auto& [type, buff] : buffs_)
    if (type == BuffType::CropSpeedUp) boosts.blessings.push_back(buff);
  // Must come before the boosts are moved into the Pace.
  GameManager::NpcDevelopmentModule().AddBoosts(boosts);
  return Pace(*Config().itemConfigData, *Config().buildingConfigData, std::move(boosts));
}

const Pace& BuffModule::PaceOfFrame() const {
  const uint64_t now = Run::Get<Clock>().Frame();
  // Stores the present frame and compares it with the previous one, so the first question in a new
  // frame discards the old pace.
  if (std::exchange(frame_, now) != now) paceOfFrame_.reset();
  // A separate test, because GatherAgain can empty the cache in the middle of a frame.
  if (!paceOfFrame_) paceOfFrame_.emplace(GetPace());
  return *paceOfFrame_;
}

int BuffModule::GetItemProductTime(int itemId, int buildId) const {
  return PaceOfFrame().ProductTime(itemId, buildId);
}

Boosts::Worker BuffModule::HelperOf(int itemId) const {
  const Boosts::Worker worker = WorkerFor(itemId);
  const NpcStaminaData* stamina = GameManager::NpcStaminaModule().GetNpcStaminaData(worker.npcId);
  // A worker without stamina data counts as unable to work, and the default Worker stands for
  // nobody.
  return stamina && stamina->CanWork() ? worker : Boosts::Worker();
}

int64_t BuffModule::FinishOf(const ProductSlot& slot) const {
  return PaceOfFrame().Finish({slot.itemId, GetItemProductTime(slot.itemId), slot.finishTime, slot.buffTime});
}

int BuffModule::GetBuffBuildTime(int buildId) const {
  // Gathers the boosts afresh instead of using the frame's cached pace.
  return GetPace().ConstructionTime(buildId, BuildingInfo::GetBuildTimeById(buildId));
}

}  // namespace game
