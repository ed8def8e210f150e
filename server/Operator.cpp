#include "server/Operator.h"

#include <sstream>

#include "server/social/WorldChat.h"

namespace server {

std::string Obey(Realm& realm, std::string_view order) {
  constexpr int kMostMinutes = 365 * 24 * 60;
  std::istringstream words{std::string(order)};
  std::string verb;
  int player = 0, minutes = -1;
  words >> verb >> player >> minutes;
  if (verb != "ban" || minutes < 0 || minutes > kMostMinutes) return "I know only: ban PLAYER MINUTES";
  if (!realm.HasPlayer(player)) return "There is no such player.";
  realm.Do([&] { BanFromWorldChat(realm.GetPlayer(player), Now() + 60 * minutes); });
  return minutes == 0 ? "They may write to the world again."
                      : "They may not write to the world for that long.";
}

}  // namespace server
