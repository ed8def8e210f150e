#include "game/minigames/hub/GameplayMainDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/scene/hud/HomeButton.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GameListItem, View)
VIEW(GameplayMainDialog, UI::Dialog)

namespace {

constexpr GameModuleId kGames[] = {GameModuleId::Match, GameModuleId::HuaRongDao, GameModuleId::Merge};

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
  chestNews->Set(hub.ChestNews(game));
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

void GameplayMainDialog::ShowStart() {
  games.Show(std::vector(std::begin(kGames), std::end(kGames)),
             [](GameListItem& row, GameModuleId game) { row.RefreshData(game); });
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
