// What the player's finger does to somebody on the island: a tap makes them turn round and answer, five in a
// hurry make them cross, and a worker who is held can be carried elsewhere.
#pragma once
#include <deque>

#include "engine/core/StopScope.h"
#include "game/npc/fsm/NpcPose.h"
#include "game/scene/Selectable.h"

namespace game {

class NpcActionController;

class NpcTouch : public SelectableBase {
 public:
  SelectableType SelectType() const override { return SelectableType::Npc; }
  TapRank Rank() const override { return TapRank::Figure; }
  void OnLongClickHoldingEvent() override;
  void LongClickCanceled() override;
  bool LongClickFinishEvent() override;
  void Update() override;

  // How high somebody is carried, for the camera's distance.
  static float DragHeight(float cameraDistance);

 protected:
  void OnShortClickEvent() override;

 private:
  enum class Touch { None, Tapped, Angry, Pressed, Carried, Landing };
  struct Answer {
    NpcPose pose;
    std::optional<double> seconds = 2;  // without, until the detail bubble closes
  };

  NpcActionController& Npc() const;
  bool MayTouch() const;
  bool CheckOnClickCountEvent();
  void Begin(Touch touch);
  // Their words are said by then; the pose is yet to be taken.
  Answer AnswerTap();
  Task<> InteractiveAction(Answer answer, std::stop_token stop);
  Task<> StopInteractiveAction(std::stop_token stop);
  Task<> Land(std::stop_token stop);
  void CheckLandPos() const;
  void End();

  Touch touch_ = Touch::None;
  std::deque<double> tapTimes_;
  Subscriptions screen_;  // holds, while they are carried
  StopScope routine_;
};

}  // namespace game
