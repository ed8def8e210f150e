/*
 * Makes a new Pace on each call, from the content's items and buildings and what the boosters add
 * for the player.
 */
#include "server/features/Pace.h"

#include "server/Hooks.h"
#include "server/content/Content.h"

namespace server {

game::Pace PaceOf(Player& player) {
  const Content& content = Data();
  game::Boosts boosts;
  for (auto* add : player.realm.Shared<Hooks>().boosters) add(player, boosts);
  return game::Pace(content.items, content.buildings, std::move(boosts));
}

}  // namespace server
