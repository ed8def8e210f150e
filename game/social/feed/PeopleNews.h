// What other people ask of the player, or give them, is told at once: a banner with their face slides in, and
// a tap on it leads to where that goes on. It is told once, for a few seconds, unless it is over by then or
// they have found it by themselves. All else that people do waits in the feed, whose rows lead to the same
// places. All of this is in one table: a line for each kind.
#pragma once
#include <functional>
#include <span>
#include <string_view>

#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/time/DateUtil.h"

namespace game {

// Published on the event bus.
struct PeopleNews {
  using Way = std::function<void()>;
  struct Kind {
    std::string_view text, icon;  // the key of the banner's words, or none; and what is shown without goods
    // To what waits for the player there; empty once nothing does.
    Way (*way)(const ws::UserInfo& who);
    // What it does for a friendship. Of those in the feed the key ends in `entry`, and they are news until
    // the player has seen the feed.
    SocialNotifyType type = {};
    std::string_view entry = {};
    // For what the player may have used up before they see the feed.
    bool (*isThere)(const ws::UserInfo& who) = nullptr;
    bool isCall = false;  // somebody waits for the player
  };
  static std::span<const Kind> Kinds();
  // Null for what this version has no words for.
  static const Kind* InFeed(int type);
  // Whether that happened only just now, in Unix seconds. What did while the player was away is no news: red
  // dots count it.
  static bool IsNew(int64_t time);
  // `text` says which kind, and `closer` how many points it has added to the friendship.
  static void Tell(std::string_view text, const ws::UserInfo& who, ItemConf goods = {}, Phrase said = {},
                   int closer = 0);

  const Kind* kind;
  ws::UserInfo who;
  ItemConf goods;
  Phrase said;                     // by them or of them, in place of the kind's words
  Phrase closer;                   // what it adds to what the two are building; mostly nothing
  std::vector<std::string> names;  // of all who have had a part in it
  int64_t heard = DateUtil::NewDate();

  bool IsWaiting() const;
  // What goes first: calls, and then what closer friends do.
  std::pair<bool, int> Weight() const;
  // Whether one banner stands for both: the player finds them in the same place, or has got more of the same,
  // be it from somebody else.
  bool IsToldWith(const PeopleNews& other) const;
  // The banner tells of that as well: it counts the same goods, and names all who gave some.
  void Add(const PeopleNews& other);
  // What the player has from it. A filled order brings its pay once it is sent.
  ItemConf Gain() const;
  std::string Names() const;
  // To what waits, or else to who it is about; a call that is over leads nowhere. No window stays in front of
  // that.
  void Follow() const;
};

}  // namespace game
