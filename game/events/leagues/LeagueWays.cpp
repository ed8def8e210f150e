/*
 * Opens a league's window, and takes the player to the place where its points are won. kPlaces
 * pairs leagues with plain functions; GoActionOf wraps the one it finds so that the open windows
 * close first, and OnClickGoBtnEvent runs the result at once. A league without a row gives an
 * empty function, which has to be tested before it is called.
 */
#include "game/events/leagues/LeagueWays.h"

#include "game/events/GuildLeagueModule.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/guild/GuildModule.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

void GoToOrders() {
  GameManager::TaskModule().JumpToUnit(kFreightStation, false,
                                       [] { PlaneDialog::ShowDialog(OrderPanelType::Self); });
}

// Ships count as well: the line says so.
void GoToClanWork() {
  // Without a clan the player gets the clan window instead, and neither the jump nor the toast
  // follows.
  if (!GuildModule::IsInClan()) return CommunityHomeDialog::ShowDialog();
  GoToOrders();
  if (GuildLeagueModule::IsScoring()) Toast("LaborUnion_bubble_go");
}

// The game is a template argument so that each instance is a function without parameters, as the
// pointers in kPlaces need. The inner lambda can also name it without a capture.
template <GameModuleId game>
void GoToGame() {
  GameManager::TaskModule().JumpToUnit(int(SpecialBuildingUnitId::GameRoom), false, [] {
    GameplayMainDialog::ShowDialog();
    HuaRongDaoDialog::ShowDialog(game);
  });
}

void GoToExpedition() {
  constexpr int kExpeditionEvent = 6;
  GameManager::TaskModule().LeadTo(kExpeditionEvent);
  UI::Show<ActivityDialog>();
}

void GoToShips() { GameManager::TaskModule().JumpToHarborBuild(); }

// Called once all windows are closed.
constexpr std::pair<LeagueMatchType, void (*)()> kPlaces[] = {
    {LeagueMatchType::Order, GoToOrders},
    {LeagueMatchType::LaborUnion, GoToClanWork},
    {LeagueMatchType::Match, GoToGame<GameModuleId::Match>},
    {LeagueMatchType::HuaRongDao, GoToGame<GameModuleId::HuaRongDao>},
    {LeagueMatchType::IsLand, GoToExpedition},
    {LeagueMatchType::Harbor, GoToShips}};

}  // namespace

void LeagueWays::ShowLeagueMatchDialog(LeagueMatchType type) {
  if (type == LeagueMatchType::None) return Toast("leagueMatch_unknown_league");
  LeagueEntranceDialog::ShowDialog(type);
}

std::function<void()> LeagueWays::GoActionOf(LeagueMatchType type) {
  for (const auto& [league, go] : kPlaces)
    if (league == type)
      return [go = go] {
        // Closing comes first, or it would also take away the windows that go() opens.
        GameManager::UIModule().CloseAllUIDialogAndFrame();
        go();
      };
  return nullptr;
}

void LeagueWays::OnClickGoBtnEvent(LeagueMatchType type) {
  // Asked before the league is looked up, so outside the main gameplay the toast comes even for a
  // league that has no place.
  if (!Run::Get<GamePlayScenes>().GetIsMainGamePlay()) return Toast("CurrentlyParticipating");
  if (const std::function<void()> go = GoActionOf(type)) go();
}

}  // namespace game
