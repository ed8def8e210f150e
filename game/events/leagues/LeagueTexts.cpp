/*
 * Turns a league type or a room level into the words and sprite names shown for it. Most keys are
 * built from the enumerator's own name, so renaming a value of LeagueMatchType also changes which
 * texts and icons are looked up. LaborUnion has keys of its own and gets its room names from
 * GuildLeagueModule.
 */
#include "game/events/leagues/LeagueTexts.h"

#include "engine/core/EnumNames.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"

namespace game {
namespace {

using enum LeagueMatchType;

constexpr const char* kNoName = "----";

}  // namespace

Phrase LeagueTexts::GetLeagueMatchNameByMatchType(LeagueMatchType type) {
  if (type == None) return Phrase(kNoName);
  if (type == LaborUnion) return LanguageHelper::Text("labor_league");
  return LanguageHelper::Text(fmt::format("leagueMatch_{}_name", EnumName(type)));
}

Phrase LeagueTexts::GetLeagueMatchDesByMatchType(LeagueMatchType type) {
  if (type == None) return Phrase(kNoName);
  if (type == LaborUnion) return LanguageHelper::Text("guild_league_desc");
  return LanguageHelper::Text(fmt::format("leagueMatch_{}_ui_challenge_desc", EnumName(type)));
}

Phrase LeagueTexts::GetLeagueMatchRoomNameByMatchTypeAndRoomLevel(LeagueMatchType type, int roomLevel) {
  // Room levels count from 1, so 0 means that there is no room to name.
  if (type == None || roomLevel <= 0) return Phrase(kNoName);
  if (type == LaborUnion) return GuildLeagueModule::GetGuildLeagueRoomName(roomLevel);
  // With rooms, Order at level 3 asks for leagueMatch_Order_room_level3; without them the level is
  // dropped and the key is leagueMatch_Order.
  return LanguageHelper::Text(LeagueTables::HasRooms(type)
                                  ? fmt::format("leagueMatch_{}_room_level{}", EnumName(type), roomLevel)
                                  : fmt::format("leagueMatch_{}", EnumName(type)));
}

Phrase LeagueTexts::GetRoomNameByRoomLevel(int level) {
  return LanguageHelper::Text(fmt::format("leagueMatch_room_level{}", level));
}

std::string LeagueTexts::GetRoomIconByRoomLevel(int level) {
  constexpr int kMedals = 5;
  // Level 5 gives LeagueMedalLevel5, but 0 and 6 both give LeagueMedalLevel1: a level out of range
  // isn't moved to the nearest medal.
  return fmt::format("LeagueMedalLevel{}", level >= 1 && level <= kMedals ? level : 1);
}

std::string LeagueTexts::GetLeagueMatchPath(LeagueMatchType type) {
  return fmt::format("{}_Icon", EnumName(type));
}

Phrase LeagueTexts::GetContinueTip(const std::vector<ItemConf>& rewards, int rank) {
  return rewards.empty() ? LanguageHelper::Text("end_check_ranking")
                         : LanguageHelper::Format("end_check_reward_ranking", rank);
}

}  // namespace game
