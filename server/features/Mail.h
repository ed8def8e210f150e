// Letters from the game itself, which may carry rewards. They are withdrawn after game::kMailLifetime.
#pragma once
#include "game/protocol/Game.h"
#include "server/Realm.h"
#include "server/features/Items.h"

namespace server {

// Title and body are the texts KEY_title and KEY_text, in every language. `detail` takes the place of {0} in
// both, and is shown as it stands: it may be something that a player wrote. Rewards come as sheets tell them,
// and are worth what the player's level says when they are claimed.
void SendMail(Player& player, std::string_view key, const ItemCounts& rewards = {},
              std::string_view detail = "");

// What somebody had earned and not claimed yet, when that was over. Nobody gets an empty letter.
inline void SendWhatIsLeft(Player& player, std::string_view key, const ItemCounts& left) {
  if (!left.empty()) SendMail(player, key, left);
}
// For a claim that was made before that, and arrives after it: from a tunnel, or just after midnight. Takes
// the rewards out of the letter, so that they can be given as the player has seen it. Refuses when they
// aren't in there.
void TakeOutOfLetter(Player& player, std::string_view key, const std::vector<game::ItemConf>& rewards);

// The oldest first.
std::vector<ws::MailInfo> MailOf(Player& player);

}  // namespace server
