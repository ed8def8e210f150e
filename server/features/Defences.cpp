/*
 * Keeps guards on the fields of players and neighbours, each with a number of uses and an end.
 * MountProp takes the prop from the stock and sets the guard, TriggerProp uses it up bit by bit,
 * and the snapshot shows those that are still awake. A chore gives nets to some neighbours by way
 * of the same MountProp. Guards run out without any event: whoever reads them has to ask IsAwake.
 */
#include "server/features/Defences.h"

#include "game/rules/ItemIds.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr int kNet = 116;
constexpr int kMostOfANeighbour = 12;  // a visitor's game takes a frame for each

// A guard needs both uses and time left. One that has run out may stay in the map until the next
// prop is mounted.
struct Guard {
  int prop = 0, left = 0;
  Moment end = 0;
  FIELDS(prop, left, end)

  bool IsAwake() const { return left > 0 && end > Now(); }
};
struct Defences {
  std::map<int64_t, Guard> guards;  // by plots
  FIELDS(guards)
};

void ToMessage(const Guard& guard, ws::UnitMount& mount) {
  *mount.add_propslist() =
      ws::PropsInfo({.propsid = guard.prop, .endtime = guard.end, .leftdefense = guard.left});
}

void AddDefences(Player& player, ws::GetUserAssetResp& state) {
  for (const auto& [plot, guard] : player.Get<Defences>().guards)
    if (guard.IsAwake()) ToMessage(guard, (*state.mutable_unitmount())[plot]);
}

// Some neighbours have had a visit too many.
void SpreadNets(Player& neighbour, engine::Random& dice) {
  // This serves twice: neighbours whose number divides by 3 take part, such as 12 but not 13, and
  // then each of their fields needs a roll of 0.
  constexpr int kOneIn = 3;
  if (neighbour.id % kOneIn != 0) return;
  MountMessages nobodyIsTold;
  int count = 0;
  for (const auto& [id, building] : neighbour.Get<Island>().buildings) {
    if (building.unit != game::kPlowland || dice.Range(0, kOneIn) != 0) continue;
    const auto& guards = neighbour.Get<Defences>().guards;
    // MountProp would refuse a guarded field, and that exception would end the whole round.
    if (guards.contains(id) && guards.at(id).IsAwake()) continue;
    if (++count > kMostOfANeighbour) return;
    // MountProp takes its prop from the stock, so the neighbour needs the net first.
    GiveItems(neighbour, {{kNet, 1}});
    MountProp(neighbour, id, kNet, nobodyIsTold);
  }
}

}  // namespace

void MountProp(Player& player, int64_t plot, int prop, MountMessages& told) {
  const auto& kinds = Data().items.buffConfig.buffList;
  const game::BuffList* kind = game::FindRow(kinds, &game::BuffList::buffId, prop);
  if (!kind || kind->buffType != 0 || kind->duration <= 0)
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} guards nothing", prop)};
  if (GetBuilding(player, plot).unit != game::kPlowland)
    throw Refusal{NetWorkErrorCode::ParamError, "only fields are guarded"};

  std::map<int64_t, Guard>& guards = player.Edit<Defences>().guards;
  // Once all guards that have run out are gone, finding the plot in the map is enough to know that
  // it is guarded.
  std::erase_if(guards, [](const auto& entry) { return !entry.second.IsAwake(); });
  if (guards.contains(plot)) throw Refusal{NetWorkErrorCode::StateError, "this field is guarded already"};
  // Payment comes after the checks, so that a refused prop isn't lost.
  PayItems(player, {{prop, 1}});
  const Guard& guard = guards[plot] = {.prop = prop, .left = kind->value, .end = Now() + kind->duration};
  ToMessage(guard, told[plot]);
}

int TriggerProp(Player& owner, int64_t plot) {
  const auto& guards = owner.Get<Defences>().guards;
  // Nothing is opened for editing unless a guard is awake.
  if (const auto guard = guards.find(plot); guard == guards.end() || !guard->second.IsAwake()) return 0;
  Guard& guard = owner.Edit<Defences>().guards[plot];
  // The last use still counts: left goes from 1 to 0, the prop is returned, and the next call
  // gives 0.
  --guard.left;
  return guard.prop;
}

FEATURE(Defences) {
  on.Snapshot(AddDefences);
  AddChore(game, {"nets", 4 * kHour, SpreadNets});
}

}  // namespace server
