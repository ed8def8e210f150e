#include "server/features/Features.h"

namespace server {

void AddPresence(Service& on);
void AddSession(Service& on);
void AddLevelNews(Hooks& on);

namespace {

// Filled before main() and only read from then on.
auto& Registered() {
  static std::multimap<std::string_view, void (*)(Service&, Service&, Hooks&)> features;
  return features;
}

}  // namespace

bool RegisterFeature(std::string_view name, void (*add)(Service&, Service&, Hooks&)) {
  Registered().emplace(name, add);
  return true;
}

void AddFeatures(Service& game, Service& social) {
  AddPresence(game);
  AddSession(game);
  Hooks& hooks = game.realm.Shared<Hooks>();
  for (const auto& [name, add] : Registered()) add(game, social, hooks);
  AddLevelNews(hooks);  // after what the features do at a new level
}

}  // namespace server
