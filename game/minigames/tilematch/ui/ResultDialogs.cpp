/*
 * Ends a match of animal tiles, or keeps it going for a price. Each window reads the match through
 * GameLauncher and copes without one, so it also opens outside a game. PurchaseLifeDialog comes
 * before a defeat: a bought place or a used prop continues the match, while Quit() leads on to
 * DefeatDialog. From the victory and defeat windows the player goes on to another match or back to
 * the island.
 */
#include "game/minigames/tilematch/ui/ResultDialogs.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/app/SoundManager.h"
#include "game/minigames/tilematch/board/AnimalModelView.h"
#include "game/minigames/tilematch/board/ResultAnimals.h"
#include "game/minigames/tilematch/rules/MatchSolver.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/minigames/tilematch/ui/MainDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/rules/ItemIds.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"

namespace game::AnimalMatch {

VIEW(VictoryDialog, Dialogs::Dialog)
VIEW(DefeatDialog, Dialogs::Dialog)
VIEW(PurchaseLifeDialog, Dialogs::Dialog)

namespace {

constexpr int kLastLevel = 999;

// What there is to look forward to.
struct News {
  int level;
  std::string_view key;
};
// Has to stay sorted by level, because NewsFrom() searches it by halves.
constexpr News kNews[] = {
    {3, "match_news_stars"},     {4, "match_news_stacks"},    {5, "match_news_hard"},
    {6, "match_news_hourglass"}, {7, "match_news_friends"},   {8, "match_news_boxes"},
    {10, "match_news_balloon"},  {11, "match_news_gaps"},     {14, "match_news_hideout"},
    {15, "match_news_speaker"},  {20, "match_news_arm"},      {24, "match_news_walls"},
    {40, "match_news_doors"},    {60, "match_news_carousel"}, {80, "match_news_fences"}};

// Finds the first news at this level or a later one: 12 gives the entry of level 14, and 81 gives
// an empty phrase, since the list ends at 80.
Phrase NewsFrom(int level) {
  const auto* next = std::ranges::lower_bound(kNews, level, {}, &News::level);
  if (next == std::end(kNews)) return {};
  return LanguageHelper::Format("match_news", next->level, LanguageHelper::Text(next->key));
}

// They take no tap that was meant for another animal as the window came. Nobody has to wait until they shine.
void FadeIn(Group& buttons, float shinesAfter) {
  // Touch and light run apart: with shinesAfter at 1.7 the buttons take taps from 0.4 on, stay at
  // 0.8 alpha until 1.7 and are fully bright at 2.0.
  constexpr float kHandRests = 0.4f;
  buttons.alpha = 0.8f;
  buttons.takesTouches = false;
  buttons.Invoke(kHandRests, [&buttons] { buttons.takesTouches = true; });
  Tween::To<&Group::alpha>(&buttons, 1, 0.3f, {.delay = shinesAfter});
}

// Of the level that has just ended.
std::vector<std::string> Animals() {
  const GameLauncher* game = GameLauncher::Get();
  if (!game) return {"chick"};  // a developers' door opens the window without a match
  const auto& kinds = game->Battle().Match().kinds;
  std::vector<std::string> models;
  // Fewer kinds than places repeat in turn: three kinds fill the row as 0, 1, 2, 0 and so on.
  // There has to be at least one kind, as the remainder by zero is undefined.
  for (size_t i = 0; i < ResultAnimals::kRow; ++i)
    models.push_back(AnimalModelView::ModelOf(kinds[i % kinds.size()]));
  return models;
}

void Restart() {
  if (GameLauncher* game = GameLauncher::Get()) game->ReStartMatchGame();
}

// Without a match the answer is yes, so that PurchaseLifeDialog then shows its offer.
bool HelpsAPlace() {
  const GameLauncher* game = GameLauncher::Get();
  return !game || MatchSolver::HelpsOneMorePlace(game->Battle().Match());
}

// Those that take somebody out of the row.
bool IsAtHand(Prop prop) {
  // The main screen decides this; while it isn't open, no prop counts as at hand.
  const MainDialog* screen = CurrentStatus().GetUI<MainDialog>();
  return screen && screen->IsAtHand(prop);
}
bool IsAnyPropAtHand() { return IsAtHand(Prop::HourGlass) || IsAtHand(Prop::Balloon); }

}  // namespace

void VictoryDialog::Show() {
  const GameLauncher* game = GameLauncher::Get();
  // Without a game an empty match stands in, so the lines below need no check of their own.
  const BattleManager match = game ? game->Battle().Match() : BattleManager();
  won->Show(GameModuleId::Match, match.starNum, match.starsAtFirst, Animals(), match.starNum);
  // Starts after the level just won: winning level 5 announces the news of level 6, not that of 5
  // again.
  news->Set(NewsFrom(match.level + 1));
  FadeIn(*buttonCanvas, 1.7f);
  SoundManager::PlayBackGroundSound(Sounds::pvp_bgm_1);
  homeBtn->onClick.Add([] {
    WonLevel::OpenChests(GameModuleId::Match, [] {
      // Asked only once the chests are open. A current level of 999 is still played; from 1000 on
      // there is nothing left, and the way leads to the island.
      if (Run::Get<SaveSystem>().Instance().currentlevel > kLastLevel)
        GameLauncher::BackToIsland();
      else
        Restart();
    });
  });
  closeBtn->onClick.Add([] { GameLauncher::BackToIsland(); });
}

void DefeatDialog::Show() {
  FadeIn(*buttonCanvas, 0.8f);
  ResultAnimals::Show(*animals, false, Animals());
  if (const GameLauncher* game = GameLauncher::Get())
    reason->Set(LanguageHelper::Format("match_defeat_reason",
                                       game->Battle().Match().boardController.GetAnimalCount()));
  SoundManager::PlaySoundOnce(Sounds::defeat_bgm);
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::Match, true);
  btn_replay->onClick.Add([] { Restart(); });
  homeBtn->onClick.Add([] { GameLauncher::BackToIsland(); });
}

// Uses the same two tests by which Show() picks its offers, so a window opened after a yes has
// something to show.
bool PurchaseLifeDialog::CanHelp() { return HelpsAPlace() || IsAnyPropAtHand(); }

void PurchaseLifeDialog::Show() {
  const bool isForSale = HelpsAPlace();
  // Three cases: only props help, both a prop and a place help, or only the place does.
  question->Set(LanguageHelper::Text(!isForSale          ? "match_use_props"
                                     : IsAnyPropAtHand() ? "match_make_room"
                                                         : "match_one_more_place"));
  for (const auto& [prop, shown] :
       {std::pair(Prop::HourGlass, hourGlassProp.Get()), std::pair(Prop::Balloon, balloonProp.Get())}) {
    shown->object->SetActive(IsAtHand(prop));
    shown->num->Set(std::to_string(PropStock::CountOf(prop)));
    // Using a prop doesn't close the window here. That is left to the GameIsContinue event below,
    // so the window stays for as long as the match doesn't go on.
    shown->button->onClick.Add([prop] {
      if (GameLauncher* game = GameLauncher::Get()) game->Battle().Use(prop);
    });
  }
  for (Object* part : {buyBtn->object, playerCoinText->object}) part->SetActive(isForSale);
  costCoinNumText->Set(std::to_string(kCost));
  const auto showBalance = [this] {
    playerCoinText->Set(LanguageHelper::Format("you_have", GameManager::PlayerData().GetItemNum(kCoinKey)));
  };
  showBalance();
  Listen<PlayerDataChangeEvent>(showBalance);
  buyBtn->onClick.Add([this] { Buy(); });
  quitBtn->onClick.Add([this] { Quit(); });
  Listen<EventForUI>([this](const EventForUI& event) {
    if (event.type == EventUIType::GameIsContinue) Close();
  });
}

void PurchaseLifeDialog::Buy() {
  NewPlayerData& player = GameManager::PlayerData();
  // Payment comes first: with too few coins the shop opens for the missing number, this window
  // stays, and the match isn't revived.
  if (!player.SubItem(kCoinKey, kCost))
    return JumpStoreDialog::ShowDialog(ShopItemType::Gold, player.DifferNumByIdAndNum(kCoinKey, kCost), true);
  Close();
  CollectModule::SentGameplayDataExchangeReq(GameModuleId::Match, 1);
  if (GameLauncher* game = GameLauncher::Get()) game->Battle().Revive();
}

// Dismiss() ends here as well, so leaving the window in that way also counts as giving up the
// level.
void PurchaseLifeDialog::Quit() {
  Close();
  CurrentStatus().OpenUI<DefeatDialog>(DialogShowOption::kToast);
}

}  // namespace game::AnimalMatch
