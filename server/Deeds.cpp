#include "server/Deeds.h"

#include "server/Hooks.h"

namespace server {
namespace {

using DeedsByPlayer = std::map<int, std::vector<Deed>>;

// The deeds that listeners have yet to hear of. The action at hand owns them, so they end with it however it
// ends.
struct Untold {
  std::weak_ptr<DeedsByPlayer> deeds;
};

int Add(int a, int b) { return static_cast<int>(std::min<int64_t>(int64_t{a} + b, INT32_MAX)); }

void Tell(Realm& realm, const DeedsByPlayer& all) {
  realm.Shared<Untold>().deeds.reset();  // what the listeners cause is a batch of its own
  for (const auto& [id, deeds] : all) {
    Player& player = realm.GetPlayer(id);
    // Else the deed would count for the day on which the player left.
    if (!player.IsOnline()) CatchUp(player);
    for (auto* listen : realm.Shared<Hooks>().listeners) listen(player, deeds);
  }
}

}  // namespace

void Did(Player& player, Deed deed) {
  if (deed.count < 1) return;
  Realm& realm = player.realm;
  std::shared_ptr<DeedsByPlayer> all = realm.Shared<Untold>().deeds.lock();
  if (!all) {
    realm.Shared<Untold>().deeds = all = std::make_shared<DeedsByPlayer>();
    realm.Afterwards([&realm, all] { Tell(realm, *all); });
  }
  std::vector<Deed>& deeds = (*all)[player.id];
  const auto same = std::ranges::find_if(deeds, [&](const Deed& other) {
    return other.verb == deed.verb && other.what == deed.what && other.where == deed.where;
  });
  if (same == deeds.end())
    deeds.push_back(deed);
  else
    same->count = Add(same->count, deed.count);
}

int CountDeeds(DeedList deeds, const Deed& goal) {
  int count = 0;
  for (const Deed& deed : deeds) {
    if (deed.verb == goal.verb && (!goal.what || deed.what == goal.what) &&
        (!goal.where || deed.where == goal.where))
      count = Add(count, deed.count);
  }
  return count;
}

}  // namespace server
