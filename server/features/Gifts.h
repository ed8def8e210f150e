// Gift boxes, which friends and members of a clan send each other once a day at no cost, and thank-you
// letters, each worth a clover.
#pragma once
#include "game/config/records/ItemConf.h"
#include "server/Calendar.h"

namespace server {

struct Present {
  int from = 0;
  std::vector<game::ItemConf> items;  // of a box
  std::string words;                  // of a letter: the key of its text
  FIELDS(from, items, words)
};

// What waits for a player, by id.
struct Presents {
  std::map<int64_t, Present> boxes, letters;
  int64_t lastId = 0;
  DailyCount boxesToday, fromNewFriendsToday;
  FIELDS(boxes, letters, lastId, boxesToday, fromNewFriendsToday)
};

// Neither of these counts against the sender's day. Where too many wait or have come today, nothing more
// arrives.
void DeliverGift(Player& to, int from, Moment time = Now());
void SendThanks(Player& to, int from);

bool HasGivenToday(Player& player, int friendId);
int GiftsLeft(Player& player);

}  // namespace server
