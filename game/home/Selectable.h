// Objects of the home scene that react to taps and long presses.
#pragma once
#include "engine/scene/Object.h"
#include "game/home/Craftable.h"
#include "game/map/BuildRecords.h"

namespace game {

class Buildable;

enum class SelectableType { Build, LockMap, Npc };

class SelectableBase : public Component {
 public:
  virtual SelectableType SelectType() const { return SelectableType::Build; }

  // --- What a finger does ---
  void OnShortClick();
  void OnLongClickHolding();  // in each frame of a press that becomes a long one
  virtual void LongClickCanceled() {}
  virtual void LongClickFinishEvent() {}

  // Wins the tap over the buildings around it.
  static bool IsTopSelectable(int unitId) { return unitId == 20005; }

  // Drags near the edge of the screen move the camera that way. Call it in each frame of the drag.
  static void UpdateCam();

 protected:
  virtual void OnShortClickEvent();
  virtual void OnLongClickHoldingEvent() {}
  // False while a window lies over the scene that isn't about it.
  static bool IsCanShortClick();

  // A ring that fills while the finger stays.
  void CreateLongPressFX();
  void DestroyLongPressFX();

 private:
  Ref<Object> longPressFX_;
};

// A building, a decoration, a plot or a crop.
class Selectable : public SelectableBase {
 public:
  int UnitId() const { return Craft().unitId; }
  Uid UniqueID() const { return Craft().uid; }
  Craftable& Craft() const { return *object->Get<Craftable>(); }

  BuildState IsBuildingState() const { return state_; }
  // Shows the new state: scaffold, bubbles, finish.
  void SetIsBuildingState(BuildState state);

  void LongClickCanceled() override;
  void LongClickFinishEvent() override;

  // The player finishes the construction: pays what that takes, and gets the reward.
  void DealWithBuildingFinishMode();
  // The button on its bubble that buys the rest of the time.
  void ShowBubbleFinishBtn(bool show);

 protected:
  void OnShortClickEvent() override;
  void OnLongClickHoldingEvent() override;

 private:
  // Of a crop: its plot.
  Selectable* Plot() const;
  void CompleteBuild();

  BuildState state_ = BuildState::Default;
};

}  // namespace game
