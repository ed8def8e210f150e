// Letters from the game itself. They are withdrawn after game::kMailLifetime, unless a reward still waits in
// them.
#pragma once
#include "game/protocol/Game.h"
#include "server/Realm.h"
#include "server/features/Items.h"

namespace server {

// Title and body are the texts KEY_title and KEY_text, in every language. `detail` takes the place of {0} in
// both, and is shown as it stands: it may be something that a player wrote. Rewards come as sheets tell them,
// and are worth what the player's level says when they are claimed. Returns the letter's number.
int SendMail(Player& player, std::string_view key, const ItemCounts& rewards = {},
             std::string_view detail = "");

// What somebody had earned and not claimed yet, when that was over.
struct LeftReward {
  std::string claim;  // that would have brought it, by a name of the feature's choice. Stored.
  ItemCounts items;
  int level = 0;  // that it was shown for: see WorthFor
  FIELDS(claim, items, level)
};
// Nobody gets an empty letter.
void SendWhatIsLeft(Player& player, std::string_view key, std::vector<LeftReward> left);
// For a claim that was made before that, and arrives after it: from a tunnel, or just after midnight. Takes
// its reward out of the letter, and returns what the player has been shown. Refuses when it isn't in there.
std::vector<game::ItemConf> TakeOutOfLetter(Player& player, std::string_view claim);

// The oldest first.
std::vector<ws::MailInfo> MailOf(Player& player);

}  // namespace server
