/*
 * Shows the board that the scene is playing, and the panels that lie over it. Show wires the
 * buttons, ShowBoard sets everything up for a new board, Update keeps moves and time fresh, and
 * ShowVictoryPanel or ShowFailurePanel ends it. The yard and the level are read from PuzzleScene
 * and the kept stars from GameHub, so the scene must have a yard before the screen is shown.
 * Panels opened during play hold the scene's pause until ClosePanels.
 */
#include "game/minigames/merge/puzzle/ui/HuaRongDaoStartUI.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/framework/DialogExtention.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/merge/puzzle/ui/HuaRongDaoGuide.h"
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"
#include "game/minigames/tilematch/board/ResultAnimals.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

VIEW(SelectLevelSlot, View)
VIEW(HuaRongDaoStartUI, Dialogs::Dialog)

namespace {

void PlaySound(std::string_view name) {
  GameManager::SoundModule().PlaySound(fmt::format("Assets/halcyraartresource/Sound/{}", name));
}

// What would have helped.
Phrase AdviceFor(DefeatType reason, const PuzzleBoard& board) {
  // Asked before the reason: whoever needs help hears of the first move, however the board was
  // lost. A loss by steps falls through to the idea of the board.
  if (PuzzleScene::Get()->NeedsHelp()) return LanguageHelper::Text("puzzle_first_move");
  if (reason == DefeatType::Npc) return LanguageHelper::Text("puzzle_idea_walker");
  if (reason == DefeatType::Time) return LanguageHelper::Text("puzzle_rule_time");
  // In the order of PuzzleIdea.
  constexpr std::string_view kIdeas[] = {"lift", "cart", "stop", "return", "chain", "aside"};
  const auto idea = size_t(PuzzleSolver::IdeaOf(board));
  // A board whose idea lies past the six names gets an empty phrase instead of a read beyond the
  // table.
  return idea < std::size(kIdeas) ? LanguageHelper::Text(fmt::format("puzzle_idea_{}", kIdeas[idea]))
                                  : Phrase();
}

// Those who have got out of the yard, or those who are still there.
std::vector<std::string> Animals(bool areOut) {
  std::vector<std::string> models;
  // Pieces for which AnimalOf has no name are left out of both lists.
  for (const ChessPiece& one : PuzzleScene::Get()->Yard().Board().Pieces())
    if (const auto animal = ChessPiecesMono::AnimalOf(one); !animal.empty() && one.isMoveOut == areOut)
      models.emplace_back(animal);
  return models;
}

}  // namespace

void SelectLevelSlot::Start() {
  // The level is read at the click, so SetItemInfo can give the slot another one without a new
  // handler.
  levelBtn->onClick.Add([this] {
    if (PuzzleScene* scene = PuzzleScene::Get()) scene->ShowLatestLevelInfo(levelId_);
  });
}

void SelectLevelSlot::SetItemInfo(int level, bool canBePlayed) {
  levelId_ = level;
  levelNum->Set(LanguageHelper::Format("match_level", level));
  const int most = GameHub().puzzleTables->ChessboardConfig.Get(level).MostPoints(),
            won = GameHub().StarsOf(level);
  // The first match wins, so the order matters: the next level shows as Next even though its stars
  // are still missing.
  look->SetCurrentState(!canBePlayed                                     ? Look::Locked
                        : level == GameHub().huaRongDaoData.CurrentLevel ? Look::Next
                        : won < most                                     ? Look::Missing
                                                                         : Look::Complete);
  levelBtn->interactable = canBePlayed;
  // With 3 stars to win and 2 won, the first three of the five places are shown and the third is
  // grey.
  for (int i = 0; i < int(stars.size()); ++i) {
    stars[size_t(i)]->object->SetActive(i < most);
    stars[size_t(i)]->grey = i >= won;
  }
}

void HuaRongDaoStartUI::Show() {
  Run::Get<GamePlayScenes>().LiftClouds();
  // Several handlers below keep this reference, so they may run only while this scene lives.
  PuzzleScene& scene = *PuzzleScene::Get();
  object->Add<HuaRongDaoGuide>(guideHand->object);
  setBtn->onClick.Add([this] { SetButtonOnClick(); });
  for (const auto& button : resumeBtn) button->onClick.Add([this] { SetButtonOnClick(); });
  levelsBtn->onClick.Add([this] { ShowSelectPanel(GameHub().huaRongDaoData.CurrentLevel); });
  continueBtn->onClick.Add([this] { challengeLevel->SetActive(false); });
  skipBtn->onClick.Add([&scene] { scene.Skip(); });
  nextBtn->onClick.Add([] {
    WonLevel::OpenChests(GameModuleId::HuaRongDao, [] {
      // Looked up anew, since another scene may be playing by the time the chests have been
      // opened.
      if (PuzzleScene* scene = PuzzleScene::Get()) scene->JumpToNextLevel();
    });
  });
  for (const auto& button : {replayBtn[0], replayBtn[1], replayBtn[2], tryAgainBtn})
    button->onClick.Add([&scene] { scene.Replay(); });
  for (const auto& button : {homeBtn, giveUpBtn, leaveBtn})
    button->onClick.Add([&scene] { scene.ReturnGame(); });
  ShowBoard();
}

void HuaRongDaoStartUI::ShowBoard() {
  ClosePanels();
  Curlevel->object->SetActive(true);
  tipInfo->SetActive(true);
  const PuzzleBoard& board = PuzzleScene::Get()->Yard().Board();
  const bool isChallenge = GameHub().puzzleTables->IsChallenge(board.Data().id);
  Curlevel->Set(isChallenge ? LanguageHelper::Text("puzzle_challenge")
                            : LanguageHelper::Format("match_level", PuzzleScene::Get()->Level()));
  ShowRules(board);
  // No count of moves equals -1, so ShowLimits asks the solver again even though the new board
  // stands at 0 moves.
  reckonedAt_ = -1;
  if (auto* guide = object->Get<HuaRongDaoGuide>()) guide->PlayHuaRongDaoGuide();
  ShowLimits();
}

// What was won there before doesn't count again.
int HuaRongDaoStartUI::StarsToWin() const {
  const PuzzleScene& scene = *PuzzleScene::Get();
  // A board of 3 points with 1 star kept gives 2. With 4 kept it gives -1, and ShowLimits then
  // hides the line about the star.
  return scene.Yard().Board().Data().points - GameHub().StarsOf(scene.Level());
}

void HuaRongDaoStartUI::ShowRules(const PuzzleBoard& board) {
  constexpr const char* kGrades[] = {"puzzle_easy", "puzzle_medium", "puzzle_hard", "puzzle_hardest"};
  worth->object->Parent()->SetActive(StarsToWin() > 0);
  // A difficulty outside the table takes the nearest grade: 5 reads as the hardest.
  worth->Set(
      LanguageHelper::Format("puzzle_worth", StarsToWin(),
                             LanguageHelper::Text(kGrades[std::clamp(board.Data().difficulty, 0, 3)])));
  const std::string_view news = PuzzleNews::At(board.Data().id);
  const bool isChallenge = GameHub().puzzleTables->IsChallenge(board.Data().id);
  // It lies over nothing that moves, and goes with the first move.
  challengeLevel->SetActive(isChallenge);
  // A challenge has its own strip instead. Elsewhere the strip tells the news, or without news
  // that all must get home; a board with a key and no news shows none.
  rules->object->Parent()->SetActive(!isChallenge && (!news.empty() || !board.HasKey()));
  rules->Set(LanguageHelper::Text(news.empty() ? "puzzle_all_home" : fmt::format("puzzle_rule_{}", news)));
}

void HuaRongDaoStartUI::Update() {
  const PuzzleScene* scene = PuzzleScene::Get();
  // IsPlaying comes before Yard, which must not be asked for before the first board.
  if (scene && scene->IsPlaying() && scene->Yard().ChessboardState()) ShowLimits();
}

void HuaRongDaoStartUI::ShowLimits() {
  const PuzzleYard& yard = PuzzleScene::Get()->Yard();
  // Hides or shows the whole badge, and sets the text only when it differs, as this runs every
  // frame during play.
  const auto show = [](Text& text, bool shown, std::string value) {
    text.object->Parent()->SetActive(shown);
    if (shown && text.text != value) text.Set(std::move(value));
  };
  const PuzzleBoard& board = yard.Board();
  const bool isLimited = board.Data().HasStepLimit();
  if (board.OperateSteps() > 0) challengeLevel->SetActive(false);
  // A bump or a detour may have taken a move too many long before they run out.
  if (const int made = board.OperateSteps(); std::exchange(reckonedAt_, made) != made)
    isStarInReach_ =
        board.HasStar() && PuzzleSolver::Solve(board, {.moves = board.StepsForStar()}).has_value();
  show(*remainingSteps, isLimited, LanguageHelper::Format("puzzle_moves", board.StepAcounts()).Str());
  show(*starSteps, isLimited && StarsToWin() >= 0,
       (!isStarInReach_    ? LanguageHelper::Text("puzzle_star_missed")
        : board.IsSolved() ? LanguageHelper::Text("puzzle_star_won")
                           : LanguageHelper::Format("puzzle_star_moves", board.StepsForStar()))
           .Str());
  const auto seconds = yard.RemainingTime();
  // Without a time limit the badge is hidden, so the 0 is not seen.
  show(*remainingTime, seconds.has_value(), fmt::format("{}s", seconds.value_or(0)));
}

// An end panel on the screen means the board is over. This keeps a second result from replacing
// the first, and makes the settings button and the back key do nothing then.
bool HuaRongDaoStartUI::IsPlayGame() const {
  return !victorySettleUi->ActiveSelf() && !defeatSettleUi->ActiveSelf();
}

void HuaRongDaoStartUI::SetButtonOnClick() {
  if (!IsPlayGame()) return;
  // Must be read before ClosePanels hides both. If either was open, the click just resumes the
  // game; that is how the resume buttons and the back key close a panel.
  const bool wasOpen = setInfo->ActiveSelf() || selectPanel->ActiveSelf();
  ClosePanels();
  if (!wasOpen) OpenPanel(*setInfo);
}

void HuaRongDaoStartUI::ClosePanels() {
  // Gives back the hold taken in OpenPanel, so the yard moves again.
  waits_.End();
  for (const auto& panel : {setInfo, selectPanel, defeatSettleUi, victorySettleUi}) panel->SetActive(false);
}

void HuaRongDaoStartUI::ShowSelectPanel(int last) {
  std::vector<int> levels;
  for (const ChessboardData& board : GameHub().puzzleTables->ChessboardConfig.DataList())
    levels.push_back(board.id);
  OpenPanel(*selectPanel);
  levelContent.Show(levels,
                    [last](SelectLevelSlot& slot, int level) { slot.SetItemInfo(level, level <= last); });
  // The list counts from 0, so level 12 is scrolled to as entry 11. This needs ids that run from 1
  // without gaps.
  levelContent->ScrollTo(PuzzleScene::Get()->Level() - 1);
}

void HuaRongDaoStartUI::OpenPanel(Object& panel) {
  // Kept until ClosePanels. The two end panels go through PopUp directly and take no hold.
  waits_ += PuzzleScene::Get()->paused.Take();
  PopUp(panel);
}

// Each is a veil with a window over it.
void HuaRongDaoStartUI::PopUp(Object& panel) {
  // Veil and window are found by position: the veil has to stay the first child and the window the
  // last.
  Object& veil = *panel.Children().At(0);
  veil.SetActive(false);
  DialogExtention::TweenShow(panel, *panel.Children().Last());
  DialogExtention::Fade(veil, true);
}

// --- How it ends ---

void HuaRongDaoStartUI::Settle() {
  // This hides the end panels as well, so Settle has to run before one of them pops up.
  ClosePanels();
  for (Object* badge : {Curlevel->object, worth->object->Parent()}) badge->SetActive(false);
  tipInfo->SetActive(false);
  for (Object* strip : {rules->object->Parent(), challengeLevel.Get()}) strip->SetActive(false);
  GameManager::SoundModule().StopLoopSound("wheel_choose");
}

void HuaRongDaoStartUI::ShowVictoryPanel(int freshStars) {
  if (!IsPlayGame()) return;
  Settle();
  const PuzzleBoard& board = PuzzleScene::Get()->Yard().Board();
  const int stars = GameHub().StarsOf(PuzzleScene::Get()->Level()), most = board.Data().MostPoints();
  victoryText->Set(LanguageHelper::Text(board.HasKey() ? "puzzle_victory_key" : "match_victory"));
  // After looks past the level it is given: when level 7 is next, it gets 6 and begins its search
  // at 7.
  news->Set(PuzzleNews::After(*GameHub().puzzleTables, GameHub().huaRongDaoData.CurrentLevel - 1));
  PopUp(*victorySettleUi);
  const bool isBest = board.Data().HasStepLimit() && board.HasStar();
  // StepsForStar falls below 0 by the moves that were too many, so -2 is told as 2. Once all stars
  // are kept, a slower win says nothing.
  moves->Set(isBest         ? LanguageHelper::Text("puzzle_fewest")
             : stars < most ? LanguageHelper::Format("puzzle_too_many", -board.StepsForStar())
                            : Phrase());
  replayBtn[2]->object->SetActive(stars < most);
  won->Show(GameModuleId::HuaRongDao, stars, most, Animals(true), freshStars);
  Invoke(0.3f, [] {
    PlaySound("Game_success.wav");
    PlaySound("winCheer.mp3");
  });
}

void HuaRongDaoStartUI::ShowFailurePanel(DefeatType reason) {
  if (!IsPlayGame()) return;
  constexpr const char* reasons[] = {"HuaRongDaoNpcDefeat", "HuaRongDaoTimeDefeat", "HuaRongDaoStepDefeat"};
  Settle();
  PlaySound("Game_over.wav");
  // Indexed by the value of DefeatType, so the names must keep its order.
  defeatTipText->Set(LanguageHelper::Text(reasons[int(reason)]));
  advice->Set(
      AdviceFor(reason, PuzzleBoard(*GameHub().puzzleTables, PuzzleScene::Get()->Yard().Board().Data().id)));
  victoryStarCount->Set(StarsToWin() > 0 ? LanguageHelper::Format("puzzle_win_brings", StarsToWin())
                                         : Phrase());
  PopUp(*defeatSettleUi);
  AnimalMatch::ResultAnimals::Show(*losers, false, Animals(false));
}

}  // namespace game
