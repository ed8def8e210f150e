// Objects of the home scene that react to taps and long presses.
#pragma once
#include "engine/scene/Object.h"
#include "game/rules/BuildRecords.h"
#include "game/scene/world/Craftable.h"

namespace engine {
struct Ray;
struct RayHit;
}  // namespace engine

namespace game {

enum class SelectableType { Build, LockMap, Npc };
// Of several things under a finger, the one that comes first here is meant, even from behind the others.
enum class TapRank { Figure, GiftBox, Unit, Nameless };

class SelectableBase : public Component {
 public:
  virtual SelectableType SelectType() const { return SelectableType::Build; }
  virtual TapRank Rank() const { return TapRank::Unit; }
  // How far away a finger meets it, whose ray has hit its collider. Negative when it goes past after all. A
  // thing is as large as it looks, with its gaps; only of figures, which are small and move, the whole
  // collider counts.
  virtual float DistanceAlong(const Ray& ray, const RayHit& hit) const;

  // --- What a finger does ---
  void OnShortClick();        // nothing while it is disabled
  void OnLongClickHolding();  // in each frame of a press that becomes a long one
  virtual void LongClickCanceled() {}
  // The press has lasted long enough. False when that means nothing here: then it is still a tap.
  virtual bool LongClickFinishEvent() { return false; }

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

  TapRank Rank() const override;
  void LongClickCanceled() override;
  bool LongClickFinishEvent() override;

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
  // By a long press, unless it has its place for good.
  bool MayBePickedUp() const;
  void CompleteBuild();

  BuildState state_ = BuildState::Default;
};

}  // namespace game
