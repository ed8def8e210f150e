/*
 * Splits an order into a verb, a player's id and minutes, and answers wrong ones before anything
 * is touched. A good one is carried out as a single action of the realm.
 */
#include "server/Operator.h"

#include <sstream>

#include "server/social/WorldChat.h"

namespace server {

std::string Obey(Server& server, std::string_view order) {
  constexpr int kMostMinutes = 365 * 24 * 60;
  std::istringstream words{std::string(order)};
  std::string verb;
  // Left at -1 when the order ends before the minutes, so "ban 100002" gets the usage and doesn't
  // lift a ban.
  int id = 0, minutes = -1;
  words >> verb >> id >> minutes;
  const bool isBan = verb == "ban" && minutes >= 0 && minutes <= kMostMinutes;
  if (!isBan && verb != "signout") return "I know only: ban PLAYER MINUTES, signout PLAYER";
  Realm& realm = server.realm;
  if (!realm.HasPlayer(id)) return "There is no such player.";

  std::string answer;
  realm.Do([&] {
    Player& player = realm.GetPlayer(id);
    if (isBan) {
      // 30 minutes end 1800 seconds from now.
      BanFromWorldChat(player, Now() + 60 * minutes);
      answer = minutes == 0 ? "They may write to the world again."
                            : "They may not write to the world for that long.";
    } else {
      answer = server.accounts.SignOutEverywhere(player)
                   ? "They have to sign in again on every device."
                   : "They have linked no address, so they could never come back.";
    }
  });
  return answer;
}

}  // namespace server
