// A piece of animal parking as it is seen and heard: the animal with its dust, stars, hooves and moods, a
// cart, a lift or somebody who walks about.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/audio/Speaker.h"
#include "engine/stage/Particles.h"
#include "game/art/ModelView.h"
#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"

namespace game {

enum class EmojiType { Emoji0, Emoji1, Emoji2, Emoji3, Emoji4, Emoji5 };  // glad to sweating

class ChessPiecesMono : public Component {
 public:
  static ChessPiecesMono* Create(const ChessPiece& piece, bool isKey, Object* parent);
  // Such as "sheep"; empty for what is no animal.
  static std::string_view AnimalOf(const ChessPiece& piece);

  // What a finger meets; the signs over it let touches through.
  const Object& Figure() const { return *figure_; }
  void SetPose(const PuzzlePose& pose);
  // Legs, dust and hooves, too, wait.
  void SetPaused(bool paused);
  void PlayIde();
  void PlayMove(float speed);
  void WalkOff(float pace);  // on up the lane and out of sight
  void PlayStrike() { Play("Hurt", 1); }
  // Its companions
  void PlayTailGas() { dust_->Play(); }
  void StopTailGas() { dust_->Stop(); }
  void PlayCollision() { stars_->Play(); }
  void PlayCurCarSound();
  void StopLoopSound() { hooves_.Stop(); }
  // Glad to be on the road.
  void LeaveBoard();
  void SetEmoji(EmojiType emoji);

  // Somebody that comes from `way` has run into it.
  void PlaySloshingEffect(ChessPiecesMove way);
  // To that side first: 1 or -1.
  void Shake(float side);
  // A lift tells in how many moves it rises or sinks. It is red while it is up, and blue while it is down.
  void SetLift(bool isUp, bool isFree, int moves);
  // An arrow over the yard.
  Object* DrawArrow(ChessPiecesMove way);
  // Looks up, as it can't go there. Arrows show where it can.
  void AskForRoom(const std::vector<ChessPiecesMove>& ways);

  void LateUpdate() override;

 private:
  void PlayCry() const;
  void Play(std::string_view clip, float speed);

  CellState type_ = CellState::Normal;
  ChessPiecesMove heading_ = ChessPiecesMove::Up;
  bool isMovable_ = true;
  std::string_view animal_;
  Ref<Object> mat_;                   // shows the cells that it takes
  Ref<Object> figure_, emoji_, key_;  // the last two face whoever looks
  Ref<Particles> dust_, stars_;
  AudioSource hooves_;
  float speed_ = 1;  // of the legs
  bool paused_ = false;
  Ref<Object> plate_, sign_;          // on a lift, and before whoever stands there
  bool isUp_ = true, isFree_ = true;  // see SetLift
  int moves_ = 0;
};

}  // namespace game
