/*
 * Shows the mini-games as a list of rows and opens the one that is tapped. ShowStart makes the
 * rows from kGames, and RefreshData fills each from what CollectModule knows at that moment. The
 * rows keep no values of their own, so it is enough that the messages ShowStart listens for
 * refresh the whole list. The scroll position is kept in ListPlace, outside the dialog, and so
 * outlasts it.
 */
#include "game/minigames/hub/GameplayMainDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/shell/GameManager.h"
#include "game/shell/PerSignIn.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GameListItem, View)
VIEW(GameplayMainDialog, UI::Dialog)

namespace {

// Chests counts over this array too, so a game left out of it has neither a row nor a part in that
// count.
constexpr GameModuleId kGames[] = {GameModuleId::Match, GameModuleId::HuaRongDao, GameModuleId::Merge,
                                   GameModuleId::FishingGameId, GameModuleId::Mushroom};

// How far the player has scrolled: whoever comes back from a game finds it where it was.
struct ListPlace : PerSignIn {
  Vec2 offset{0};
};

// It has a place of its own on the island, and no season.
bool IsOutside(GameModuleId game) {
  return game == GameModuleId::FishingGameId || game == GameModuleId::Mushroom;
}

// What there is to do today, and what to beat or to find.
Phrase NewsOf(GameModuleId game) {
  const CollectModule& hub = GameManager::CollectModule();
  if (game == GameModuleId::FishingGameId)
    return LanguageHelper::Format("fish_news", hub.GetBaitAtHand(), hub.allBaitValue, hub.longestFish.size(),
                                  CollectModule::KindsOfFish());
  const auto& rules = Run::Get<GameLogicController>();
  return rules.HasBed() ? LanguageHelper::Format("mushroom_news", rules.GetPicksLeft(),
                                                 MushroomValues::CoinsOf(hub.marks.bestDay))
                        : LanguageHelper::Text("mushroom_hint");
}

void Open(GameModuleId game) {
  CollectModule& hub = GameManager::CollectModule();
  // The two games without a season are dealt with first, so the season test below never turns them
  // away. Of the others, Merge goes straight to its scene, while Match and HuaRongDao open their
  // lobby.
  if (game == GameModuleId::FishingGameId)
    GoFishPanel::ShowGoFishedButton();
  else if (game == GameModuleId::Mushroom)
    MushRoomMainGameDialog::ShowDialog();
  else if (!hub.IsInSeason(game))
    Toast("match_tip_Unopen");
  else if (game == GameModuleId::Merge)
    hub.EnterMergeGame();
  else
    HuaRongDaoDialog::ShowDialog(game);
}

}  // namespace

void GameListItem::RefreshData(GameModuleId game) {
  const CollectModule& hub = GameManager::CollectModule();
  bgImage->sprite = CollectModule::GetGamePlayListSprite(game);
  titleText->Set(CollectModule::GetGamePlayTitleString(game));
  // DefaultGame stands for a row without a game: it gets a picture and a title but can't be
  // tapped, and the return below skips all the values.
  const bool isThere = game != GameModuleId::DefaultGame;
  button->interactable = isThere;
  // Captures only the id and asks the hub anew each time, so the mark can change without a refresh
  // of the row.
  redPoint->Follow([game] {
    return Waiting{.toCollect = GameManager::CollectModule().HasChestReady(game), .isDot = true};
  });
  look->SetCurrentState(!isThere                      ? "Coming"
                        : IsOutside(game)             ? "Outside"
                        : game == GameModuleId::Merge ? "Endless"
                                                      : "Levels");
  // Set, not Add: this runs on each refresh, and added handlers would pile up and open the game
  // several times for one tap.
  button->onClick.Set([game] { Open(game); });
  if (!isThere) return;
  // These rows have no level, stars, chest or season to show, so the news takes the place of the
  // level and the rest is left alone.
  if (IsOutside(game)) return levelText->Set(NewsOf(game));
  levelText->Set(LanguageHelper::Format("match_level", hub.GetGamePlayLevel(game)));
  starCountText->Set(std::to_string(hub.GetStarNum(game)));
  chestNews->Set(hub.ChestNews(game));
  chestImage->sprite = hub.ChestIcon(game);
  countDownText->format = [](int left) {
    return LanguageHelper::Text("match_ui_seasonEnd") + DateUtil::Duration(left);
  };
  if (hub.IsInSeason(game)) {
    countDownText->Until(hub.GetGamePlayEndTime(game));
  } else {
    // The countdown may still run from a refresh during the season; unless stopped, it would write
    // over the text set next.
    countDownText->Stop();
    countDownText->Set(LanguageHelper::Text("match_tip_Unopen"));
  }
}

void GameplayMainDialog::ShowStart() {
  games.Show(std::vector(std::begin(kGames), std::end(kGames)),
             [](GameListItem& row, GameModuleId game) { row.RefreshData(game); });
  // Comes after Show, so that there are rows to scroll, and before the handler is added, so that
  // building the list can't overwrite the remembered place.
  games->SetOffset(Run::Get<ListPlace>().offset);
  games->onScrolled.Add([this] { Run::Get<ListPlace>().offset = games->Offset(); });
  const auto refresh = [this] { games->Refresh(); };
  Listen<RefreshGamePlayData>(refresh);
  Listen<RefreshActivityMatchDialog>(refresh);
  Listen<MatchUI::RefreshActivityMatchDialog>(refresh);
  Listen<MushroomGoldChange>(refresh);
}

Waiting GameplayMainDialog::Chests() {
  // Counts games, not chests: if Match has two chests ready and Merge has one, the result is 2.
  const auto hasChest = [](GameModuleId game) { return GameManager::CollectModule().HasChestReady(game); };
  return {.toCollect = int(std::ranges::count_if(kGames, hasChest)), .isDot = true};
}

}  // namespace game
