/*
 * Keeps the last status the server pushed for each league and tells from it which badges to show.
 * A push replaces the whole map, and UpdateRedDot changes single entries until the next push.
 * Which season has been told of is kept apart from that, in the device's settings under the
 * league's enum name.
 */
#include "game/events/leagues/LeagueBadges.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Lookup.h"
#include "engine/core/SettingsStore.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Payload.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

enum RewardStatus { kCanDraw = 1, kClaimed };

}  // namespace

void LeagueBadges::PushPushLeagueStatusInfo(const ws::Resp& resp) {
  const auto message = ReadPayload<ws::PushLeagueStatusInfo>(resp);
  // A league that the new message leaves out loses its entry, and its badge with it.
  status_.clear();
  for (const ws::LeagueStatusInfo& info : message.leaguestatusinfo())
    status_[info.leaguetype()] = info.status();
}

int LeagueBadges::GetAllLeagueReaCount() const {
  return int(std::ranges::count_if(status_, [](const auto& league) {
    return league.second == kCanDraw && GameManager::UnlockControlModule().IsCanShow(league.first);
  }));
}

bool LeagueBadges::GetLeagueReaCountByMatchType(LeagueMatchType type) const {
  if (!GameManager::UnlockControlModule().IsCanShow(int(type))) return false;
  return std::ranges::any_of(status_, [&](const auto& league) {
    const LeagueMatchType other = LeagueTables::GetLeagueMatchType(league.first);
    // Among leagues that take turns, a reward in one lights the badge of whichever is asked for,
    // though only the asked league must be unlocked.
    return league.second == kCanDraw &&
           (LeagueTables::TakesTurns(type) ? LeagueTables::TakesTurns(other) : other == type);
  });
}

void LeagueBadges::UpdateRedDot(LeagueMatchType type) {
  if (int* status = FindValue(status_, int(type))) *status = kClaimed;
}

bool LeagueBadges::GetIsNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd) {
  // The setting holds just the low 32 bits of the end time, so seasons are compared for equality,
  // not for order.
  return seasonEnd > DateUtil::NewDate() &&
         Run::Get<SettingsStore>().GetInt(EnumName(type)) != Low32(seasonEnd);
}

void LeagueBadges::SetNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd) {
  if (seasonEnd > DateUtil::NewDate()) Run::Get<SettingsStore>().SetInt(EnumName(type), Low32(seasonEnd));
}

}  // namespace game
