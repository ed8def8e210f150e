#include "game/minigames/hub/GameplayMainDialog.h"

#include <variant>

#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/minigames/merge/mushroom/MushRoomMainGameDialog.h"
#include "game/scene/hud/HomeButton.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskJumps.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GameListItem, View)
VIEW(GameplayMainDialog, UI::Dialog)

namespace {

constexpr GameModuleId kGames[] = {GameModuleId::Match, GameModuleId::HuaRongDao, GameModuleId::Merge};

const ActivityConf* Expedition() {
  return GameManager::ActivityModule().GetActivityListConfigConfDataByType(ActivityType::IsLand);
}
void GoFishing() {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  TaskJumps::JumpFish();
}
void GoOnExpedition() {
  if (const ActivityConf* event = Expedition()) GameManager::ActivityModule().JumpActivity(event->id(), 0);
}

constexpr GamePlace kPlaces[] = {
    {"fishing_rod", "game_fishing", "game_fishing_desc", [] { return true; }, GoFishing},
    {"shroom_5", "mushroom", "game_mushrooms_desc",
     [] { return GameManager::CollectModule().isMushroomLoaded; }, MushRoomMainGameDialog::ShowDialog},
    {"palm", "event_expedition", "event_expedition_desc", [] { return Expedition() != nullptr; },
     GoOnExpedition},
};

void Open(GameModuleId game) {
  CollectModule& hub = GameManager::CollectModule();
  if (!hub.IsInSeason(game))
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
  const bool isThere = game != GameModuleId::DefaultGame;
  button->interactable = isThere;
  redPoint->SetRedPointVisible(hub.HasChestReady(game));
  look->SetCurrentState(!isThere ? "Coming" : game == GameModuleId::Merge ? "Endless" : "Levels");
  if (!isThere) return button->onClick.Set(nullptr);
  levelText->Set(LanguageHelper::Format("match_level", hub.GetGamePlayLevel(game)));
  starCountText->Set(std::to_string(hub.GetStarNum(game)));
  countDownText->format = [](int left) {
    return LanguageHelper::Text("match_ui_seasonEnd") + DateUtil::Duration(left);
  };
  if (hub.IsInSeason(game)) {
    countDownText->Until(hub.GetGamePlayEndTime(game));
  } else {
    countDownText->Stop();
    countDownText->Set(LanguageHelper::Text("match_tip_Unopen"));
  }
  button->onClick.Set([game] { Open(game); });
}

void GameListItem::ShowPlace(const GamePlace& place) {
  bgImage->sprite = place.icon;
  titleText->Set(LanguageHelper::Text(place.title));
  placeText->Set(LanguageHelper::Text(place.description));
  look->SetCurrentState("Place");
  button->interactable = true;
  redPoint->SetRedPointVisible(false);
  button->onClick.Set(place.open);
}

void GameplayMainDialog::ShowStart() {
  std::vector<std::variant<GameModuleId, const GamePlace*>> all(std::begin(kGames), std::end(kGames));
  for (const GamePlace& place : kPlaces)
    if (place.isOpen()) all.emplace_back(&place);
  games.Show(all, [](GameListItem& row, const auto& game) {
    if (const auto* place = std::get_if<const GamePlace*>(&game))
      row.ShowPlace(**place);
    else
      row.RefreshData(std::get<GameModuleId>(game));
  });
  const auto refresh = [this] { games->Refresh(); };
  Listen<RefreshGamePlayData>(refresh);
  Listen<RefreshActivityMatchDialog>(refresh);
  Listen<MatchUI::RefreshActivityMatchDialog>(refresh);
}

void GamesHomeBtn::Update() {
  const int now = DateUtil::NewDate();
  if (std::exchange(shownAt_, now) == now) return;
  const auto hasChest = [](GameModuleId game) { return GameManager::CollectModule().HasChestReady(game); };
  object->Get<HomeButton>()->redPoint->SetRedPointVisible(std::ranges::any_of(kGames, hasChest));
}

}  // namespace game
