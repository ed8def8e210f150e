/*
 * Decides from which level a feature is open to a particular player, and turns away requests that
 * come too early. The level is the lower one of the sheet's and the one the player was last told,
 * which TellUnlockLevels stores. RequireOpen looks up the feature behind a request and leaves the
 * decision to RequirePassed, which uses the same level, so what is told and what is enforced
 * agree.
 */
#include "server/features/Gates.h"

#include "game/protocol/game/session.pb.h"
#include "game/rules/Friendship.h"

namespace server {
namespace {

using enum game::SocialNotifyType;

constexpr auto For = game::FeatureFor;

// Questions are open to everybody, and so is what only brings something that the level has made possible,
// such as an order. What has rules of its own asks RequirePassed.
constexpr std::pair<std::string_view, Gate> kRequests[] = {
    {"achv.medal.get", Gate::CityHall},          {"achv.medal.task", Gate::CityHall},
    {"activity.daily.sign", Gate::SignInModule}, {"activity.get.reward", Gate::Activity},
    {"activity.island.collect", Gate::IsLand},   {"activity.turn.box", Gate::ResourceWheel},
    {"activity.turn.draw", Gate::ResourceWheel}, {"bp.chest.open", Gate::GoldenPassModule},
    {"bp.reward.get", Gate::GoldenPassModule},   {"bp.score.get", Gate::GoldenPassModule},
    {"friend.gift.send", For(SendGift)},         {"friend.help.launch", Gate::OrderHelp},
    {"friend.help.submit", For(HelpOrder)},      {"friend.like", For(LikeFarm)},
    {"gameplay.chest.get", Gate::GameRoom},      {"help.click", Gate::LaborUnion},
    {"help.request.initiate", Gate::LaborUnion}, {"npc.level.up.v2", Gate::NpcCultivate},
    {"npc.skill.level.up", Gate::NpcCultivate},  {"npc.skin.buy", Gate::NpcCultivate},
    {"task.island.reward", Gate::IsLand},        {"trade.buy", Gate::BobTradingPost},
    {"trade.shelve", Gate::GlobalTradingPost},   {"trade.slot.unlock", Gate::GlobalTradingPost},
    {"trade.world", Gate::GlobalTradingPost},
};

// The level last sent for each feature, by module number. It is empty until TellUnlockLevels has
// run for the player.
struct ToldUnlockLevels {
  std::map<int, int> byFeature;
  FIELDS(byFeature)
};

}  // namespace

int UnlockLevel(Player& player, Gate gate) {
  const int level = UnlockLevel(gate);
  const auto& told = player.Get<ToldUnlockLevels>().byFeature;
  const auto known = told.find(int(gate));
  // Told 8, a player keeps 8 when the sheet says 12, and gets 5 when it says 5. A feature whose
  // row is gone stays closed whatever was told.
  return known == told.end() || level == INT32_MAX ? level : std::min(level, known->second);
}

void TellUnlockLevels(Player& player, ws::GetGameConfigResp& config) {
  std::map<int, int> levels;
  for (const Feature& feature : Data().features) {
    // Takes the player's own level, not the sheet's, or a later sheet would overwrite the earlier
    // promise in the map below.
    const int level = levels[feature.module] = UnlockLevel(player, Gate(feature.module));
    *config.add_moduleconfig() = ws::ModuleConfig({.module = feature.module, .unlocklevel = level});
  }
  // The whole map is replaced, so a feature that has left the sheet is forgotten here as well.
  if (levels != player.Get<ToldUnlockLevels>().byFeature)
    player.Edit<ToldUnlockLevels>().byFeature = std::move(levels);
}

// A request that isn't in the table passes without a check.
void RequireOpen(Player& player, std::string_view event) {
  for (const auto& [request, gate] : kRequests)
    if (request == event) RequirePassed(player, gate);
}

}  // namespace server
