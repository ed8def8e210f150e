/*
 * Shows how many points are missing to the next chest and opens the page of the league they count
 * for. Track prefers the clans' league, and both the tap and the refresh ask it anew. A change of
 * progress only marks the bar as outdated; Update redraws it once no resource animation is
 * counting.
 */
#include "game/events/leagues/LeagueChestBar.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/ProgDataModule.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(LeagueChestBar, View)

void LeagueChestBar::Awake() {
  button->onClick.Add([this] {
    if (Track() == ProgKey::guildLeague)
      GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog();
    else
      LeagueMatchModule::ShowLeagueMatchDialog(LeagueMatches().CurResidentType());
  });
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { isOutdated_ = true; });
  Refresh();
}

std::optional<ProgKey> LeagueChestBar::Track() const {
  if (GuildLeagueModule::IsScoring()) return ProgKey::guildLeague;
  if (!isOfClan && LeagueMatches().CheckShowResidentLeagueMatchScore()) return ProgKey::deliverLeague;
  return {};
}

void LeagueChestBar::Update() {
  if (isOutdated_ && !Run::Get<ResourceAnimController>().IsCounting()) Refresh();
}

void LeagueChestBar::Refresh() {
  isOutdated_ = false;
  const std::optional<ProgKey> track = Track();
  // CanGetIndex gives the points at which the next chest opens, not a position. Without a track, 0
  // hides the bar just as when no chest is left.
  const int next = track ? ProgressTracks().CanGetIndex(*track) : 0;
  button->object->SetActive(next > 0);  // none is left when all are open
  if (next == 0) return;
  if (track == ProgKey::deliverLeague)
    Run::Get<ResourceAnimController>().LandAt(kResidentLeagueMatchScoreKey, *chest->object);
  const int points = ProgressTracks().GetProgDataItem(*track).prog;
  slider->max = float(next);
  // With 30 of 50 points the slider stands at 30 and the text names 20; with 60 it stops at 50 and
  // the text says that a chest waits.
  slider->value = float(std::min(points, next));
  slider->text = points >= next ? LanguageHelper::Text("league_chest_waits")
                                : LanguageHelper::Format(
                                      track == ProgKey::guildLeague ? "league_clan_chest" : "league_chest",
                                      next - points);
}

}  // namespace game
