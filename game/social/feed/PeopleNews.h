// What other people do for the player, or ask of them, is told at once: a banner with their face slides in,
// and a tap on it leads to where that goes on. It waits while the player has anything open, and stays away if
// they have found it by then. The kinds are the lines of one table.
#pragma once
#include <span>
#include <string_view>

#include "game/config/records/ItemConf.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"

namespace game {

// Published on the event bus.
struct PeopleNews {
  struct Kind {
    std::string_view text, icon;  // the key of its words, and what is shown without goods
    void (*open)(const ws::UserInfo& who);
    bool (*waits)(const ws::UserInfo& who) = nullptr;  // null: it is worth telling however late it comes
  };
  static std::span<const Kind> Kinds();
  // Whether that happened only just now, in Unix seconds. What did while the player was away is no news: red
  // dots count it.
  static bool IsNew(int64_t time);
  // `text` says which kind.
  static void Tell(std::string_view text, const ws::UserInfo& who, ItemConf goods = {});

  const Kind* kind;
  ws::UserInfo who;
  ItemConf goods;

  bool IsWaiting() const { return !kind->waits || kind->waits(who); }
};

}  // namespace game
