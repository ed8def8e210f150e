/*
 * Runs the sliding puzzle from the first board until the player goes home. Start sets up the map
 * and the input, and Begin loads the tables over a few frames before it shows a board. From then
 * on Update moves the yard on by the frame's time, copies its state to the views and hands its
 * events to ShowEvent. The views in pieces_ have the same indices as the board's pieces, and an
 * entry is null once its animal has gone. The end of a board comes in two steps: Won or Lost
 * records the result, and Over lets the screen show it.
 */
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"
#include "game/minigames/merge/puzzle/scene/ChessPiecesController.h"
#include "game/minigames/merge/puzzle/ui/HuaRongDaoStartUI.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/dialogs/DialogUtil.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr float kFieldOfView = 27;  // as over the island
// The loop is started by this path but stopped by the bare name "wheel_choose" in three places
// below, so the two have to change together.
constexpr std::string_view kSteps = "Assets/halcyraartresource/Sound/wheel_choose.mp3";

}  // namespace

void PuzzleScene::DefineScene() {
  Run::Get<World>().DefineScene(kName, [] {
    Object* scene = Object::Create("HuaRongDao");
    // Has to be below the scene's object, because Start looks for the camera among its children.
    auto* camera = Object::Create("PuzzleCamera", scene)->Add<Camera>();
    camera->fieldOfView = kFieldOfView;
    camera->farthest = 500;
    camera->takesPointers = true;
    camera->light = Ambience::Noon();
    scene->Add<PuzzleScene>();
  });
}

void PuzzleScene::Start() {
  camera_ = object->GetInChildren<Camera>();
  map_ = Object::Create("ChessboardMap", object)->Add<ChessboardMap>(camera_);
  // Takes the swipes, wherever they begin.
  Object* ground = Object::Create("RayTig", object);
  const Vec3 middle = PuzzleBoard::WorldOf(PuzzleBoard::ChessboardStartingPoint);
  // Flat and below the floor, so that a ray from above meets a piece first and this only where
  // there is none.
  ground->SetLocalPosition({middle.x, -1, middle.z});
  ground->Add<BoxCollider>(Vec3(400, 0.5f, 400));
  ground->Add<ChessPiecesController>(this, camera_);
  // Nobody waits for the result, which is why Begin deals with its errors itself.
  Forget(Begin(life_.Token()));
}

Task<> PuzzleScene::Begin(std::stop_token stop) {
  // The ground, the tables and the board: each is enough for one frame.
  try {
    co_await NextFrame(stop);
    GameHub().InitHuaRongDaoConfig();
    co_await NextFrame(stop);
    // A new sign-in, which leads home, has taken the tables away.
    if (!leaving_ && GameHub().puzzleTables) JumpToNextLevel();
  } catch (const std::exception& error) {
    // Whatever fails in the setup or in building the first board ends with a message and the way
    // home, not in an empty scene.
    LogWarning("The sliding puzzle can't be played: {}", error.what());
    Toast("game_cant_open");
    ReturnGame();
  }
}

// --- From board to board ---

void PuzzleScene::ShowLatestLevelInfo(int level) {
  // Must come first: it also makes the new mapParent_ that the pieces below are hung on.
  ClearData();
  level_ = level;
  const int board = GameHub().puzzleTables->BoardOf(level);
  yard_.emplace(*GameHub().puzzleTables, board, GameHub().puzzleTuning);
  const auto& pieces = yard_->Board().Pieces();
  for (int i = 0; i < int(pieces.size()); ++i) {
    pieces_.emplace_back(ChessPiecesMono::Create(pieces[size_t(i)], yard_->Board().IsKey(i), mapParent_));
    pieces_.back()->SetPose(yard_->PoseOf(i));
    Object* piece = pieces_.back()->object;
    piece->SetLocalScale(0);
    // The delays are spread over 0.2 seconds whatever the number of pieces: the sixth of ten
    // starts after 0.1. So each board is complete within 0.45 seconds.
    Tween::Scale(piece, 1, 0.25f, {.ease = Ease::OutBack, .delay = 0.2f * float(i) / float(pieces.size())});
  }
  // If the solver finds no solution, there is simply no arrow.
  if (NeedsHelp())
    if (const auto moves = PuzzleSolver::Solve(yard_->Board()))
      firstMove_ = pieces_[size_t(moves->front().piece)]->DrawArrow(moves->front().way);
  map_->DrawChessboardLine(board, yard_->Board().Size());
  if (HuaRongDaoStartUI* screen = Screen()) screen->ShowBoard();
}

void PuzzleScene::ClearData() {
  CancelInvokes();  // what waits belongs to the board
  isSettled_ = false;
  GameManager::SoundModule().StopLoopSound("wheel_choose");
  yard_.reset();
  pieces_.clear();
  // Takes along the animals that are still walking off, which pieces_ no longer knows.
  if (mapParent_) mapParent_->DestroyNow();
  mapParent_ = Object::Create("mapParent", object);
}

// Defeats are counted by the board's id and not by level, and winning doesn't reset them. The
// arrow thus appears from the third try on.
bool PuzzleScene::NeedsHelp() const {
  constexpr int kEnough = 2;
  const auto defeats = defeats_.find(yard_->Board().Data().id);
  return defeats != defeats_.end() && defeats->second >= kEnough;
}

void PuzzleScene::JumpToNextLevel() { ShowLatestLevelInfo(GameHub().huaRongDaoData.CurrentLevel); }

void PuzzleScene::Skip() {
  // Passed with 0 points, and before the jump, as that reads the current level from the hub.
  GameHub().PassLevel(level_, 0);
  JumpToNextLevel();
}

void PuzzleScene::ReturnGame() {
  // Only the first call gets through, so a second tap or a late error doesn't leave twice. The
  // flag also ends play and keeps Screen from opening a new dialog.
  if (std::exchange(leaving_, true)) return;
  CancelInvokes();
  GameManager::SoundModule().StopLoopSound("wheel_choose");
  Run::Get<GamePlayScenes>().BackMainScene(true);
}

HuaRongDaoStartUI* PuzzleScene::Screen() {
  if (!screen_ && !leaving_) {
    screen_ = Run::Get<DialogUtil>().ShowDialog<HuaRongDaoStartUI>(DialogShowOption::kToast);
    // The board may have been settled while there was no screen to tell it; ShowOutcome did
    // nothing then and is made up for here.
    if (isSettled_) ShowOutcome();
  }
  return screen_;
}

// --- Play ---

// A new sign-in takes the tables away before the scene.
bool PuzzleScene::IsPlaying() const { return yard_ && !leaving_ && GameHub().puzzleTables; }

// False only if the yard finds no way for that swipe. One that comes during a pause or without a
// yard is dropped, yet answered with true.
bool PuzzleScene::SlideChessPieces(int piece, Vec2 swipe) {
  if (!yard_ || paused) return true;
  const auto way = yard_->WayOf(piece, swipe);
  if (way) yard_->Move(piece, *way);
  return way.has_value();
}

void PuzzleScene::TapChessPieces(int piece) {
  // As size_t a negative index becomes huge, so this one comparison turns away both ends.
  if (!IsPlaying() || paused || size_t(piece) >= pieces_.size()) return;
  const std::vector<ChessPiecesMove> ways = yard_->Board().OpenWaysOf(piece);
  // A tap names no direction, so it moves a piece only if there is a single way to go. With none
  // or several the piece shakes, and the message tells which it was.
  if (ways.size() == 1) {
    yard_->Move(piece, ways.front());
  } else {
    ShakeChessPieces(piece);
    Toast(ways.empty() ? "puzzle_stuck" : "puzzle_swipe");
  }
}

void PuzzleScene::ShakeChessPieces(int piece) {
  if (!IsPlaying() || paused || size_t(piece) >= pieces_.size()) return;
  if (ChessPiecesMono* view = pieces_[size_t(piece)]) view->AskForRoom(yard_->Board().OpenWaysOf(piece));
}

void PuzzleScene::Update() {
  if (!IsPlaying()) return;
  Screen();
  if (!paused) yard_->Step(Run::Get<Clock>().FrameTime());
  if (firstMove_ && yard_->Board().OperateSteps() > 0) firstMove_->Destroy();
  // Refers into yard_, which the events at the end may replace, so it must not be used after them.
  const auto& pieces = yard_->Board().Pieces();
  bool walks = false;
  for (int i = 0; i < int(pieces.size()); ++i) {
    ChessPiecesMono* view = pieces_[size_t(i)];
    if (!view) continue;
    view->SetPose(yard_->PoseOf(i));
    view->SetPaused(bool(paused));
    if (pieces[size_t(i)].Type() == CellState::LiftBarricade)
      view->SetLift(yard_->Board().IsRaised(i), yard_->Board().IsFree(i), yard_->Board().MovesToLift());
    // Walkers are asked for their state in each frame, while the other pieces change their
    // animation through events.
    if (pieces[size_t(i)].Type() != CellState::RoadNpc || paused) continue;
    walks |= yard_->IsWalking(i);
    yard_->IsWalking(i) ? view->PlayMove(1) : view->PlayIde();
  }
  SoundModule& sound = GameManager::SoundModule();
  // One loop serves all walkers together. During a pause walks stays false, so the steps fall
  // silent then, too.
  if (walks && !sound.IsLoopPlaying()) sound.PlayLoopSound(kSteps);
  if (!walks) sound.StopLoopSound("wheel_choose");
  // A win or a refusal may begin another board meanwhile.
  for (const PuzzleEvent& event : yard_->TakeEvents()) ShowEvent(event);
}

// A negative index stands for nobody. The kinds from Drives to Gone need a piece and MeetsWalker
// needs the other one; only a bump may come without its counterpart.
void PuzzleScene::ShowEvent(const PuzzleEvent& event) {
  ChessPiecesMono* piece = event.piece < 0 ? nullptr : pieces_[size_t(event.piece)].Get();
  ChessPiecesMono* other = event.other < 0 ? nullptr : pieces_[size_t(event.other)].Get();
  switch (event.kind) {
    case PuzzleEvent::Drives:
      piece->PlayMove(GameHub().puzzleTuning.AnimSpeed * yard_->Pace());
      piece->PlayTailGas();
      return piece->PlayCurCarSound();
    case PuzzleEvent::Stops:
      piece->PlayIde();
      piece->StopTailGas();
      return piece->StopLoopSound();
    case PuzzleEvent::Bumps:
      piece->PlayCollision();
      piece->PlayStrike();
      if (other) other->PlaySloshingEffect(event.way);
      return;
    case PuzzleEvent::LeavesBoard:
      return piece->LeaveBoard();
    case PuzzleEvent::Waits:
      return piece->SetEmoji(EmojiType::Emoji5);
    case PuzzleEvent::Gone:
      // From here on Update passes this view over, or it would set the yard's pose again in each
      // frame while WalkOff moves the animal.
      pieces_[size_t(event.piece)] = nullptr;
      return piece->WalkOff(yard_->Pace());
    case PuzzleEvent::MeetsWalker:
      GameManager::SoundModule().PlaySound("Assets/halcyraartresource/Sound/DM_CGS.wav");
      return other->SetEmoji(EmojiType::Emoji4);
    case PuzzleEvent::Won:
      return Win();
    case PuzzleEvent::Lost:
      return Lose();
    case PuzzleEvent::Over:  // when an animal has run into a walker, the player sees that for a second
      return Invoke(yard_->Defeat() == DefeatType::Npc ? 1 : 0, [this] {
        // Set only after the delay, so that a screen opened during that second doesn't give the
        // outcome away early.
        isSettled_ = true;
        ShowOutcome();
      });
  }
}

void PuzzleScene::Win() {
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::HuaRongDao, false);
  // Kept until Over, when ShowOutcome passes the stars to the victory panel.
  freshStars_ = GameHub().PassLevel(level_, yard_->Board().Points());
  map_->ShowOutline(false);
  Celebration::Announce({.size = Celebration::SizeOf(Celebration::Deed::Game)});
}

void PuzzleScene::Lose() {
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::HuaRongDao, true);
  ++defeats_[yard_->Board().Data().id];
}

void PuzzleScene::ShowOutcome() {
  if (!screen_) return;  // it shows this as soon as it is there
  // The yard's defeat alone decides: without one, the board counts as won. So this may be called
  // only once the board is settled.
  if (const auto defeat = yard_->Defeat())
    screen_->ShowFailurePanel(*defeat);
  else
    screen_->ShowVictoryPanel(freshStars_);
}

}  // namespace game
