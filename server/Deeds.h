// What players do. A feature tells it here, and tasks, events and the like listen (Hooks::Deeds); neither
// knows the other.
//
//   Did(player, {Verb::Delivered, bread, 3, kFreightStation});
//   task.progress += CountDeeds(deeds, task.goal);     // in a sheet: harvested*wheat*20
#pragma once
#include <array>
#include <span>
#include <string_view>

#include "engine/core/Fields.h"

namespace server {

class Player;

// Beside each: what the deed's `what` is, and its `where`. Stored by number, so new ones go to the end.
enum class Verb {
  None,
  Sowed,          // crop; the farmland
  Harvested,      // crop; the farmland
  Made,           // product that was begun, also by feeding animals; building
  Collected,      // product; building
  Placed,         // building that has come to stand on the island: bought, from the store, or in an area
  Built,          // building that is finished, also a decoration that takes no time
  Expanded,       // plot or region of new land
  Enlarged,       // warehouse, by the item of its level
  SpedUp,         // TimePurchaseType
  Earned,         // item that was added to the counts, for any reason; also levels
  Spent,          // item that was taken from them
  Sold,           // item; 0 from a warehouse, else the stall's building
  Offered,        // item; the stall's building
  Advertised,     // item
  Bought,         // item of another player
  Delivered,      // item; building of the order, 0 for a visitor
  FilledCrate,    // item
  FinishedOrder,  // building of the order, 0 for a visitor; a ship that sails is one
  FinishedTask,   // task
  AskedForHelp,   // item; building of the order, 0 in a clan
  Helped,         // player; the same
  Visited,        // player
  Liked,          // player
  Gave,           // player who gets the gift
  Befriended,     // player
  Stole,          // crop
  DroveAway,      // player whose raccoon it was
  Chatted,        // type of the conversation
  JoinedClan,     // clan
  Hired,          // worker
  Trained,        // worker
  Talked,         // worker
  Played,         // mini-game
  Won,            // mini-game: a level of it, or an order
  Merged,         // piece
  Caught,         // fish
  Explored,       // area of the expedition that was opened
  Spun,           // wheel
  Opened,         // chest
  Completed,      // 0; so many pieces of the handbook, whose page is full
  Removed,        // decoration that has left the island: sold, or into the store
};
// As sheets call them.
constexpr auto kVerbNames = std::to_array<std::string_view>(
    {"nothing",        "sowed",         "harvested",      "made",       "collected", "placed",
     "built",          "expanded",      "enlarged",       "sped_up",    "earned",    "spent",
     "sold",           "offered",       "advertised",     "bought",     "delivered", "filled_crate",
     "finished_order", "finished_task", "asked_for_help", "helped",     "visited",   "liked",
     "gave",           "befriended",    "stole",          "drove_away", "chatted",   "joined_clan",
     "hired",          "trained",       "talked",         "played",     "won",       "merged",
     "caught",         "explored",      "spun",           "opened",     "completed", "removed"});
static_assert(kVerbNames.size() == size_t(Verb::Removed) + 1);

struct Deed {
  Verb verb = Verb::None;
  int what = 0;
  int count = 1;  // pieces, or times
  int where = 0;
  friend bool operator==(const Deed&, const Deed&) = default;
  FIELDS(verb, what, count, where)
};
using DeedList = std::span<const Deed>;

// Listeners hear of the deed at the end of the player's action, as a part of it. A refused action tells none.
void Did(Player& player, Deed deed);
// The sum of `count` over the deeds that fit: pieces for goods, times for all else. A goal's 0 fits anything.
int CountDeeds(DeedList deeds, const Deed& goal);

}  // namespace server
