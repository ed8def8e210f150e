/*
 * Watches for a player who hesitates, then lays an arrow before the next animal and moves a hand
 * over it in a loop. PlayHuaRongDaoGuide sets the wait for a new board. From then on Update hides
 * the hand on a press, starts the wait anew on a release, and calls PlayGuideAnim when the time is
 * up. While piece_ is -1 nothing is shown.
 */
#include "game/minigames/merge/puzzle/ui/HuaRongDaoGuide.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Box.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kFirstDelay = 1.5f, kLessonDelay = 5;  // the last lesson leaves more time to think
constexpr float kHeight = 1.5f;                        // of the hand over the animal

}  // namespace

void HuaRongDaoGuide::PlayHuaRongDaoGuide() {
  Hide();
  isKeyReleased_ = true;
  const bool isLastLesson = PuzzleScene::Get()->Level() == PuzzleTables::kLessons;
  if (isLastLesson) guideDelayTime_ = kLessonDelay;
  // The timer gets a head start: with a delay of 3 it begins at 1.5, so the first hint comes after
  // 1.5 seconds and later ones after 3. The last lesson waits its full 5.
  timer_ = isLastLesson ? 0 : guideDelayTime_ - kFirstDelay;
}

int HuaRongDaoGuide::Next() const {
  const PuzzleScene* scene = PuzzleScene::Get();
  if (!scene || !scene->IsPlaying() || scene->Yard().Board().Data().id > PuzzleTables::kLessons) return -1;
  const auto& pieces = scene->Yard().Board().Pieces();
  for (size_t i = 0; i < pieces.size(); ++i)
    if (pieces[i].Type() == CellState::Normal && !pieces[i].isMoveOut) return int(i);
  return -1;
}

void HuaRongDaoGuide::Update() {
  // Under a panel nobody hesitates.
  if (const PuzzleScene* scene = PuzzleScene::Get(); scene && scene->paused) {
    // Input isn't read while paused, so the wait is set back here and runs in full once the panel
    // is gone.
    Hide();
    isKeyReleased_ = true;
    timer_ = 0;
    return;
  }
  bool pressed = false, released = false;
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    pressed |= event.IsPress();
    released |= event.IsRelease();
  }
  // Next gives another index, or -1, once the shown animal is out or the board has ended. This
  // must come before MoveHand, which uses the scene without a check.
  if (pressed || (piece_ >= 0 && piece_ != Next())) Hide();
  if (pressed) isKeyReleased_ = false;
  // Handled after the press, so that a tap that begins and ends within one frame still starts the
  // wait.
  if (released) {
    isKeyReleased_ = true;
    timer_ = 0;
  }
  const float seconds = Run::Get<Clock>().FrameTime();
  if (piece_ >= 0) {
    playing_ += seconds;
    MoveHand();
  }
  if (!isKeyReleased_ || (timer_ += seconds) < guideDelayTime_) return;
  // One showing for each release: the timer stays above the delay, and without this the hand would
  // start afresh every frame.
  isKeyReleased_ = false;
  PlayGuideAnim();
}

void HuaRongDaoGuide::PlayGuideAnim() {
  Hide();
  piece_ = Next();
  if (piece_ < 0) return;
  playing_ = 0;
  guideHand_->SetActive(true);
  // The hand alone tells the way only while it moves.
  const PuzzleScene& scene = *PuzzleScene::Get();
  arrow_ = scene.ChessPiecesObjs()[size_t(piece_)]->DrawArrow(
      scene.Yard().Board().Pieces()[size_t(piece_)].chessPiecesMove);
  MoveHand();
}

void HuaRongDaoGuide::Hide() {
  piece_ = -1;
  if (guideHand_) guideHand_->SetActive(false);
  if (arrow_) arrow_->Destroy();
  arrow_ = nullptr;
}

// Presses, draws ahead, lets go, and begins anew. It goes no farther than the animal's head: else it would
// point at the next one there.
void HuaRongDaoGuide::MoveHand() {
  constexpr float kPress = 0.2f, kDraw = 1, kRest = 0.5f;
  const PuzzleScene& scene = *PuzzleScene::Get();
  // One round takes 1.7 seconds. At 2.3 seconds the time within the round is 0.6, so the hand has
  // drawn 0.4 of its way.
  const float time = std::fmod(playing_, kPress + kDraw + kRest);
  const PuzzlePose& pose = scene.Yard().PoseOf(piece_);
  const Cell size = scene.Yard().Board().Pieces()[size_t(piece_)].Size();
  // Half the longer side, from the middle to the head: 1.5 cells for a piece three cells long.
  const float reach = PuzzleBoard::kCell * float(std::max(size.x, size.y)) / 2;
  const float turn = glm::radians(pose.yaw);
  const Vec3 ahead(std::sin(turn), 0, std::cos(turn));
  const float drawn = std::clamp((time - kPress) / kDraw, 0.f, 1.f);
  Box::Of(guideHand_)
      ->MoveTo(
          Vec2(scene.SceneCamera().ToWindow(pose.place + Vec3(0, kHeight, 0) + ahead * (reach * drawn))));
  guideHand_->SetLocalScale(time < kPress ? 1 - time : drawn < 1 ? 0.8f : 1);
}

}  // namespace game
