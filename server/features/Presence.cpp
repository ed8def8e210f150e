// Where each player's game runs. One that has lost its connection may go on, unless the player has signed in
// somewhere else meanwhile.
#include "server/features/Presence.h"

#include "engine/core/Hash.h"
#include "engine/core/JsonValue.h"
#include "game/rules/ItemIds.h"
#include "server/Hooks.h"
#include "server/features/Features.h"
#include "server/features/Items.h"

namespace server {

namespace {

struct Presence {
  std::string device;
  Moment seen = 0;  // noted once a minute
  FIELDS(device, seen)
};
// The world's, the latest first. The store knows them by this name, and a player's Visitors are others.
namespace world {
struct Visitors {
  static constexpr size_t kMost = 200;
  std::vector<int> ids;
  FIELDS(ids)
};
}  // namespace world
constexpr int kNoteEvery = 60;  // seconds

std::string DeviceOf(const Request& request) {
  engine::JsonValue header;
  const std::string json = engine::FromBase64(request.Query("basicHeader")).value_or("");
  return engine::FromJson(json, header).empty() ? header["uid"].Text() : "";
}

bool MayGoOn(Player& player, const Request& request) {
  return player.Get<Presence>().device == DeviceOf(request);
}

void NoteDevice(Player& player) { player.Edit<Presence>() = {DeviceOf(player.signIn), Now()}; }

// Remembers the latest players. Those of level 1 don't count, or the many who only look in would push out
// those who play.
void NoteVisit(Player& player) {
  if (CountItem(player, game::kLevelKey) < 2) return;
  std::vector<int>& ids = player.realm.World().Edit<world::Visitors>().ids;
  std::erase(ids, player.id);
  ids.insert(ids.begin(), player.id);
  if (ids.size() > world::Visitors::kMost) ids.pop_back();
}

void Stay(Player& player) {
  if (Now() - player.Get<Presence>().seen >= kNoteEvery) player.Edit<Presence>().seen = Now();
}

// Who came as a newcomer can be found as soon as they play.
void NoteNewcomer(Player& player, DeedList deeds) {
  if (player.IsOnline() && CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) > 0) NoteVisit(player);
}

}  // namespace

const std::vector<int>& LatestVisitors(Realm& realm) { return realm.World().Get<world::Visitors>().ids; }

int64_t WhenLastSeen(Player& player) { return player.IsOnline() ? Now() : player.Get<Presence>().seen; }

void AddPresence(Service& on) {
  on.OnReturn(MayGoOn);
  on.OnEnter(NoteDevice);
  on.OnEnter(NoteVisit);
  on.EverySecond(Stay);
  on.realm.Shared<Hooks>().Deeds(NoteNewcomer);
}

}  // namespace server
