// The closed areas of an island: paid for, waited for, and taken over with all that stands in them.
#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/BuildRules.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kAreaTime = 5;  // TimePurchaseType

const game::LayoutConfigConfig::DetailList& LayoutOf(int id) {
  const auto* layout = Data().layout.GetAreaConfig(id);
  if (!layout) throw Refusal{NetWorkErrorCode::ParamError, fmt::format("there is no area {}", id)};
  return *layout;
}

// An area has three states: no entry while it's closed, an entry without isLand while it's being
// opened, and isLand once it's taken over. Only the middle one gets through, so an area can't be
// confirmed twice or sped up afterwards.
Plot& Begun(Player& player, int id) {
  std::map<int, Plot>& areas = player.Edit<Island>().areas;
  const auto area = areas.find(id);
  if (area == areas.end() || area->second.isLand)
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("area {} isn't being opened", id)};
  return area->second;
}

void BeginAreas(Player& player, const ws::UnlockRegionReq& request, ws::UnlockRegionResp& reply) {
  ws::UnlockRegionResp begun;
  for (const int id : request.regionidlist()) {
    const auto& layout = LayoutOf(id);
    // An entry exists from the payment on, so this also refuses an area that the same request
    // names twice.
    if (player.Get<Island>().areas.contains(id))
      throw Refusal{NetWorkErrorCode::StateError, fmt::format("area {} is paid for", id)};
    for (const ItemConf& condition : layout.conditions) {
      // Conditions are only looked at, and nothing is taken for them; the costs are what the
      // player pays.
      if (CountItem(player, condition.id) < condition.num)
        throw Refusal{NetWorkErrorCode::ErrUnlock,
                      fmt::format("{} of {} first", condition.num, condition.id)};
    }
    PayItems(player, Sum(layout.costs));
    const int64_t finish =
        Now() + game::BuildRules::AreaTime(layout.costTime, PaceOf(player).CommonPercent(0));
    player.Edit<Island>().areas[id].finish = finish;

    *begun.add_regionlist() = ws::LockRegion({.regionid = id, .finishtime = finish, .state = 1});
  }
  reply = begun;  // a refusal names none
}

// As if the player had built it.
int64_t HandOverBuilding(Player& player, const game::LayoutConfigConfig::UnitData& unit) {
  Island& island = player.Edit<Island>();
  const int64_t id = ++island.lastId;
  island.buildings[id] = {.unit = unit.unitId, .cell = unit.Pos(), .dir = unit.dir};
  Did(player, {Verb::Placed, unit.unitId});
  const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit.unitId);
  // Decorations, and units without a row in the buildings, end here: they count as placed, but
  // bring no reward, no Built deed and no production.
  if (!kind || kind->buildingType == game::BuildingType::Garnish) return id;
  // The new building is on the island already and is counted too: if two stood there before, this
  // asks for the third copy and its rewards.
  if (const game::BuildConfig* copy = kind->Copy(CountUnits(island, unit.unitId)))
    GiveRewards(player, copy->rewardList);
  Did(player, {Verb::Built, unit.unitId});
  BeginProduction(player, id);
  return id;
}

void Confirm(Player& player, const ws::UnlockRegionReq& request, ws::MultiOperateUnitResp& reply) {
  std::vector<int64_t> buildings;
  for (const int id : request.regionidlist()) {
    Plot& area = Begun(player, id);
    if (!IsOver(area.finish))
      throw Refusal{NetWorkErrorCode::StateError, fmt::format("area {} isn't ready", id)};
    // The area is marked before its buildings are handed over, and from here on Begun refuses it.
    area.isLand = true;
    for (const auto& unit : LayoutOf(id).detail.unitList) buildings.push_back(HandOverBuilding(player, unit));
    Did(player, {Verb::Expanded, id});
  }
  // Described only after the last area is done, so the messages show the buildings with their
  // production begun.
  for (const int64_t id : buildings) ToMessage(player, id, GetBuilding(player, id), *reply.add_unitlist());
}

void SpeedUp(Player& player, const ws::ExchangeTimeReq& request) {
  Plot& area = Begun(player, request.slotid());
  // Paid while finish still holds the old time, because that is what the payment goes by. The area
  // isn't opened by this: the player still has to confirm it.
  PayForTime(player, area.finish, request);
  area.finish = Now();
}

}  // namespace

FEATURE(Areas) {
  game.Answer("building.start.unlock.region", BeginAreas);
  game.Answer("building.confirm.unlock.region", Confirm);
  // Requests to shorten a wait arrive by type; for this one, the slot id is the number of the
  // area.
  on.SpeedUp(kAreaTime, SpeedUp);
}

}  // namespace server
