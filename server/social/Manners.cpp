#include "server/social/Manners.h"

#include "engine/core/Lookup.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Allowance.h"
#include "server/Calendar.h"
#include "server/features/Gates.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"
#include "server/social/Users.h"

namespace server {
namespace {

constexpr Allowance kBeingHeard{.atOnce = 30, .seconds = 2}, kApproaching{.atOnce = 10, .seconds = 600};

// Bytes on disk. Whoever makes accounts by the hundred has none that have come far.
constexpr int64_t kKeptForALevel = 1 << 20;

struct Manners {
  using Kind = std::pair<int, std::string>;  // a player, and an event
  Meter<Kind> heard;
  std::optional<Kind> asking;  // until it has reached somebody
  Meter<std::pair<int, int>> approached;
};

// By the neighbour's id. A day later they have been there again by the clock.
struct NeighboursNoted {
  std::map<int, Moment> times;
  FIELDS(times)
};

void RequirePatience(bool holds) {
  if (!holds) throw Refusal{game::NetWorkErrorCode::StateError, "that was too often"};
}

void OnTold(Realm& realm, int id) {
  Manners& manners = realm.Shared<Manners>();
  if (!manners.asking || manners.asking->first == id || FindNeighbour(id)) return;
  RequirePatience(manners.heard.Take(*std::exchange(manners.asking, {}), kBeingHeard));
}

}  // namespace

Asking::Asking(Player& player, const std::string& event) : realm_(player.realm) {
  if (FindNeighbour(player.id)) return;
  RequireOpen(player, event);
  realm_.ChargeTo(player.id, CountItem(player, game::kLevelKey) * kKeptForALevel);
  realm_.onTold = OnTold;
  realm_.Shared<Manners>().asking.emplace(player.id, event);
}

Asking::~Asking() { realm_.Shared<Manners>().asking.reset(); }

void Approach(Realm& realm, int from, int to) {
  if (from == to || FindNeighbour(to)) return;  // neighbours have all the patience in the world
  if (FindNeighbour(from)) return NotePresence(realm, from, to, Now());
  RequirePassed(realm.GetPlayer(from), Gate::FriendAndChat);
  RequirePatience(realm.Shared<Manners>().approached.Take({from, to}, kApproaching));
}

void NotePresence(Realm& realm, int from, int to, Moment time) {
  if (!FindNeighbour(from) || FindNeighbour(to) || time <= LastNotedPresence(realm, from)) return;
  auto& times = realm.World().Edit<NeighboursNoted>().times;
  std::erase_if(times, [](const auto& noted) { return noted.second < Now() - kDay; });
  times[from] = std::min(time, Now());
  if (HasFriend(realm, to, from)) Introduce(realm, to, from);
}

Moment LastNotedPresence(Realm& realm, int neighbour) {
  return engine::ValueOr(realm.World().Get<NeighboursNoted>().times, neighbour);
}

}  // namespace server
