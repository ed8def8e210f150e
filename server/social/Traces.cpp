/*
 * Remembers with whom a player has left something, so that deleting the account reaches just those
 * people.
 */
#include "server/social/Traces.h"

#include "server/Hooks.h"
#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

struct Trace {
  Moment since = 0;
  FIELDS(since)
};

// By the id of who has something of theirs.
Table<Trace> TracesOf(Realm& realm, int who) { return realm.World().RowsOf<Trace>(std::to_string(who)); }

}  // namespace

void LeaveTrace(Realm& realm, int who, int where) {
  if (who != where && !FindNeighbour(who) && !TracesOf(realm, who).Has(where))
    TracesOf(realm, who).Put(where, {Now()});
}

void ForgetPlayer(Player& player) {
  Realm& realm = player.realm;
  std::vector<Player*> others;
  for (const auto& [id, trace] : TracesOf(realm, player.id).Read())
    if (realm.HasPlayer(int(id))) others.push_back(&realm.GetPlayer(int(id)));
  // The hooks need the player and the others intact, so they run first. The rows are found by the
  // player's id, so the player goes last.
  for (const Hooks::Leaving forget : realm.Shared<Hooks>().accountDeletions) forget(player, others);
  TracesOf(realm, player.id).Clear();
  realm.RemovePlayer(player);
}

}  // namespace server
