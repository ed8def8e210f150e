/*
 * Runs the lobby that Match and HuaRongDao share, with the level button and the season's three
 * chests. ShowStart asks the server for fresh values but draws at once from what the hub already
 * knows; later messages call RefreshUI again. Stars won just before are held back in freshStars_
 * until the flying star lands, and only then do the bars fill and the chests open. The level
 * button leads into the game's scene behind closed clouds.
 */
#include "game/minigames/hub/HuaRongDaoDialog.h"

#include "engine/animation/Tween.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/events/LeagueMatchModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/WonLevel.h"
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"
#include "game/net/Underway.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskChestBubble.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/bubbles/CommonDownDescBubble.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GamePlayChest, View)
VIEW(HuaRongDaoDialog, UI::Dialog)

namespace {

constexpr float kClouds = 0.6f;  // seconds until they have parted

// The game's scene closes the lobby.
Task<> DelayEnter(GameModuleId game) {
  Run::Get<TheUI>().GetCloudUI().CloudIn(true);
  // The scene may change only once the clouds cover the screen. The wait holds a copy of the
  // game's id and nothing of the dialog.
  co_await Run::Get<TheUI>().GetCloudUI().Settled({});
  if (game == GameModuleId::Match)
    GameHub().EnterMatchGame();
  else
    GameHub().StartHuaRongDao();
}

}  // namespace

void HuaRongDaoDialog::ShowStart() {
  const GameModuleId game = dialogContext.game;
  // Leaves before the fresh stars are taken below, so they stay in FreshStars when the season is
  // over.
  if (!GameHub().IsInSeason(game)) {
    Toast("match_tip_Unopen");
    return Close();
  }
  const bool isMatch = game == GameModuleId::Match;
  isMatch ? CollectModule::SendGetMatchData() : CollectModule::SendGetHuaRongDaoData();
  look->SetCurrentState(isMatch ? "Match" : "HuaRongDao");
  titleText->Set(CollectModule::GetGamePlayTitleString(game));
  CollectModule::SendGetAllData(game);

  for (size_t i = 0; i < chests.size(); ++i) {
    chests[i]->button->onClick.Add([this, i] { ClickChest(i); });
    // One request makes all three buttons busy, so no second chest can be asked for until it is
    // done.
    chests[i]->button->busyWhile = [] { return Underway::Has("gameplay.chest.get"); };
  }
  btn_level->onClick.Add([this] { OnBtnLevelClick(); });
  btn_star->onClick.Add([this] {
    CommonBaseBubble::Open<CommonDownDescBubble>(*btn_star->object,
                                                 {LanguageHelper::Text("match_ui_starDesc")});
  });
  leagueBtn->object->SetActive(IsOpen(UnlockModuleType::LeagueMatchModule));
  leagueBtn->onClick.Add([this] { OnClickLeagueBtn(); });
  Listen<RefreshActivityMatchDialog>([this] { RefreshUI(); });
  Listen<MatchUI::RefreshActivityMatchDialog>([this] { RefreshUI(); });
  gamePlayRefreshText->Until(GameHub().GetGamePlayEndTime(game));
  // A point in time, not a duration: RefreshUI works out from it how long the bars still have to
  // wait, which is nothing on later refreshes.
  cloudsPart_ = Run::Get<Clock>().Time() + kClouds;
  // Taking them sets the store to 0, so the star flies once and not at the next opening. It must
  // happen before RefreshUI, or the bars would count these stars at once.
  freshStars_ = std::exchange(Run::Get<FreshStars>().won[game], 0);
  RefreshUI();
  wonStar->SetActive(freshStars_ > 0);
  if (freshStars_ > 0) LandStar();

  FirebaseAnalyticsUtil::LogGamePlayOpenUIEvent(game);
  Run::Get<GamePlayScenes>().LiftClouds();
}

// What was won just now fills the bars when it arrives.
void HuaRongDaoDialog::LandStar() {
  ClearWay::Land(*wonStar, *btn_star->object, [this] {
    // The order matters: only with the held-back stars at 0 does RefreshUI count them, and the
    // bars are set going before the chests open.
    freshStars_ = 0;
    RefreshUI();
    WonLevel::OpenChests(dialogContext.game, [] {});
  });
}

void HuaRongDaoDialog::RefreshUI() {
  const GameModuleId game = dialogContext.game;
  txt_level->Set(LanguageHelper::Format("match_level", GameHub().GetGamePlayLevel(game)));
  const bool isKnown = game == GameModuleId::HuaRongDao && GameHub().puzzleTables;  // from the first visit on
  // The current level is still to be played, so at level 12 the news is that after level 11.
  news->Set(isKnown ? PuzzleNews::After(*GameHub().puzzleTables, GameHub().GetGamePlayLevel(game) - 1)
                    : Phrase());
  chestList_ = GameHub().GetSortedChestList(game);
  // With fewer entries than chests on the screen, the loop below would read past the list. Hiding
  // the chests also keeps ClickChest from being called with a number that chestList_ doesn't have.
  const bool hasChests = chestList_.size() >= chests.size();
  for (const auto& chest : chests) chest->object->SetActive(hasChests);
  if (!hasChests) return;

  // With 12 stars known and 3 still in flight the bars stand at 9. The hub may know of fewer than
  // are in flight, hence the lower limit of 0.
  const int stars = std::max(0, GameHub().GetStarNum(game) - freshStars_);
  // Each bar that moves puts off the next by kFill: if the clouds need another 0.4 seconds and two
  // bars change, they start at 0.4 and 0.9. Bars that stay as they are cost no time.
  auto wait = float(std::max(0., cloudsPart_ - Run::Get<Clock>().Time()));  // one after the other
  for (size_t i = 0; i < chests.size(); ++i) {
    const int from = chestList_[i].from, need = chestList_[i].PointsNeeded();
    chests[i]->chestImage->sprite = chestList_[i].icon;
    chests[i]->pointsText->Set(std::to_string(need));
    constexpr float kFill = 0.5f;
    // Each bar covers only the stretch from the chest before: with from 10, need 30 and 15 stars
    // it is 5/20, or 0.25. Below 10 it is empty, above 30 full, and the max avoids a division by
    // zero when both numbers are equal.
    const float share = std::clamp(float(stars - from) / float(std::max(1, need - from)), 0.f, 1.f);
    Slider* bar = chests[i]->slider;
    // A fill from an earlier refresh may still run or wait, and would pull the bar towards its old
    // share.
    Tween::KillAll(bar);
    if (bar->value != share) {
      Tween::To<&Slider::value>(bar, share, kFill, {.delay = wait});
      wait += kFill;
    }
    // Claimed is tested first, since the stars are usually enough for a claimed chest as well.
    chests[i]->look->SetCurrentState(chestList_[i].chestStatus == ChestInfo::kClaimed ? "Claimed"
                                     : stars >= need                                  ? "Ready"
                                                                                      : "Closed");
  }
  gamePlayPointsText->Set(fmt::format("{}/{}", GameHub().GetStarNum(game), chestList_.back().PointsNeeded()));
}

void HuaRongDaoDialog::ClickChest(size_t number) {
  const ChestInfo& chest = chestList_[number];
  // A chest that can't be opened, whether for lack of stars or because it is claimed, shows its
  // rewards instead.
  if (!chest.IsReady(GameHub().GetStarNum(dialogContext.game))) {
    CommonBaseBubble::Open<TaskChestBubbleUp>(*chests[number]->button->object, chest.rewards);
    return;
  }
  // The chest counts as claimed before the server has answered, so the refresh right after it can
  // already show that.
  GameHub().OpenChest(dialogContext.game, number);
  RefreshUI();
}

void HuaRongDaoDialog::OnBtnLevelClick() {
  Forget(DelayEnter(dialogContext.game));
  FirebaseAnalyticsUtil::LogGamePlayEnterEvent(dialogContext.game);
}

void HuaRongDaoDialog::OnClickLeagueBtn() {
  // Whatever isn't Match is taken for HuaRongDao, here as in ShowStart and DelayEnter; a third
  // game in this lobby would need a case in each.
  const auto league =
      dialogContext.game == GameModuleId::Match ? LeagueMatchType::Match : LeagueMatchType::HuaRongDao;
  GameManager::LeagueMatchModule().ShowLeagueMatchDialog(league);
}

}  // namespace game
