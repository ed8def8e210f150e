// Where a feature takes part in what all features share; see features/Features.h. Every function runs inside
// an action (Realm::Do), so it may edit, push and refuse.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/config/records/ConfigEnums.h"
#include "game/config/records/ItemConf.h"
#include "server/Calendar.h"
#include "server/Deeds.h"

namespace game {
struct Boosts;
}

namespace server {

struct Hooks {
  // Adds the feature's part to the player's whole state, "user.asset.get".
  using Adder = void (*)(Player&, ws::GetUserAssetResp&);
  void Snapshot(Adder add) { snapshot.push_back(add); }

  // Pushes all that the game must know and the snapshot has no place for: on entering, and whenever the game
  // asks for the whole state, as it does after a refusal. Changes nothing: other news may reach nobody then.
  using Teller = void (*)(Player&);
  void State(Teller tell) { states.push_back(tell); }
  // Pushes a part of the snapshot. Only called when the game asks for that message: it got one which was
  // older than what the player had done since.
  void PartOfState(Teller tell) { parts.push_back(tell); }

  // Gets all that a player has done in one request at once, equal deeds summed up, so that it pushes once.
  // What listeners cause by giving items comes in a further call.
  using Listener = void (*)(Player&, DeedList);
  void Deeds(Listener listen) { listeners.push_back(listen); }

  // Called when a new period begins: at once for players online, for others when they next enter (nothing is
  // pushed then; State follows). Missed periods bring one call together. `last` is the period of the call
  // before, and 0 the first time. The name is a key in the database: don't change it.
  struct Renewal {
    std::string name;
    Cycle cycle;
    std::function<void(Player&, int last)> renew;
  };
  void NewPeriod(std::string name, Cycle cycle, std::function<void(Player&, int last)> renew) {
    renewals.push_back({std::move(name), cycle, std::move(renew)});
  }
  // What such a period changes is told anew then, to players online.
  void TellAnew(std::string name, Cycle cycle, std::function<void(Player&)> tell) {
    NewPeriod(std::move(name), cycle, [tell = std::move(tell)](Player& player, int) {
      if (player.IsOnline()) tell(player);
    });
  }
  // The same for a part of the state, as a daily limit is.
  void StateOf(std::string name, Cycle cycle, Teller tell) {
    State(tell);
    TellAnew(std::move(name), cycle, tell);
  }

  // See SetDeadline. The kind is a key in the database: don't change it.
  using Alarm = void (*)(Player&, int64_t id);
  void Deadline(std::string kind, Alarm pass) { Claim(deadlines, std::move(kind), pass); }

  // Lets a reward take effect, and returns what is stored for it: itself, what was in it, or nothing. One for
  // the item goes before one for its type. See GiveRewards.
  using Giver = std::vector<game::ItemConf> (*)(Player&, game::ItemConf reward);
  void Reward(int item, Giver give) { Claim(itemGivers, item, give); }
  void Reward(game::ItemType type, Giver give) { Claim(typeGivers, type, give); }

  // Lists the workshops that the player has elsewhere than on their island: their ids, and what they are.
  using Sites = std::map<int64_t, int> (*)(Player&);
  void Workshops(Sites list) { workshops.push_back(list); }

  // Adds what the feature does for the player's times, room and slots. See features/Pace.h.
  using Booster = void (*)(Player&, game::Boosts&);
  void Pace(Booster add) { boosters.push_back(add); }

  // Answers "resource.time.exchange" for one more TimePurchaseType. See PayForTime.
  using Hurry = void (*)(Player&, const ws::ExchangeTimeReq&);
  void SpeedUp(int type, Hurry hurry) { Claim(speedUps, type, hurry); }

  // Removes what the feature keeps outside of a player's own records, when their account is deleted: from the
  // world, and from the others with whom they have left something. See social/Traces.h.
  using Leaving = void (*)(Player& gone, const std::vector<Player*>& others);
  void AccountDeletion(Leaving forget) { accountDeletions.push_back(forget); }

  // A page of the web server, by its path as in Routes. Anybody may ask for it.
  using Writer = Reply (*)(Realm&, const Request&);
  void Page(std::string path, Writer write) { Claim(pages, std::move(path), write); }

  // All that features have added, for the shared code that calls it.
  std::vector<Adder> snapshot;
  std::vector<Teller> states, parts;
  std::vector<Listener> listeners;
  std::vector<Renewal> renewals;
  std::map<std::string, Alarm> deadlines;
  std::map<int, Giver> itemGivers;
  std::map<game::ItemType, Giver> typeGivers;
  std::vector<Sites> workshops;
  std::vector<Booster> boosters;
  std::map<int, Hurry> speedUps;
  std::vector<Leaving> accountDeletions;
  std::map<std::string, Writer> pages;

 private:
  template <class Key, class Function>
  static void Claim(std::map<Key, Function>& all, Key key, Function function) {
    if (!all.try_emplace(std::move(key), function).second)
      throw std::logic_error("two features claim one hook");
  }
};

}  // namespace server
