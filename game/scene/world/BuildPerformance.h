// How a building of the home map shows what happens to it: lifted and outlined while it is placed, behind a
// scaffold while it is built, with a hop when it is done, under a mark while it has nothing to do.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/scene/Object.h"

namespace game {

class BuildPerformance : public Component {
 public:
  // --- Placing ---
  void IsStartBuild(bool start);  // lifts the building up, or puts it down
  // White where it fits, red where it doesn't.
  void ChangeColor(bool fits);
  // A line round what keeps another one from being placed here. It is seen through that.
  void SetInTheWay(bool on);
  // A breathing outline, for what the player has tapped or shall tap.
  void IsStartChangerColor(bool on);
  // Gives way by that part of its height, and springs back; below 0 it rises first.
  void Squeeze(float part = 0.05f);

  // --- Construction ---
  void CreateTempObjectForBuilding();
  void DestroyTempObjectForBuilding();
  void PlayBuildFinishState();
  bool IsInBuilding() const { return bool(scaffold_); }

  // --- A workshop without work. It doesn't fall asleep while the player still admires it ---
  void AddFactorFreeState();
  void RemoveFactorFreeState();

 private:
  // It has come down: dust flies, and it gives way once.
  void Thud();
  // Red and seen through, so that the cells in its way show.
  void SetGhostly(bool on);
  void SetOutline(Color color);
  void EaseOutline(Color color);

  Ref<Object> scaffold_, freeMark_;
  Tween glow_, squeeze_, lift_, sleep_;
  double awakeUntil_ = -1;  // however little it has to do
};

}  // namespace game
