// The last step of leading the player: the window on the way points an arrow at what they should touch.
//
//   if (tasks.IsTask(itemId)) tasks.AddArrow(*cell);
#pragma once
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/View.h"

namespace game {

// Bobs beside its target, wherever that moves, until the player's next press, or until the wheel scrolls the
// target's list.
class TaskArrow : public View {
 public:
  Part<Object> anim;
  FIELDS(anim)
  bool stays = false;  // until its owner removes it, or its target goes

  void PointAt(Object& target);
  bool PointsAt(const Object& target) const { return target_ == &target; }
  // Removes the arrow: the player has reached the end of the way.
  void Remove();

  void Update() override;
  void LateUpdate() override;

 private:
  Ref<Object> target_;
  Vec2 side_{0};  // from which it comes, to hide as little as it can
};

// Makes its object an arrow in the scene: it goes at a tap on the island, unless the tutorial shows it.
class Task3DArrow : public View {
 public:
  void Start() override;
};

class TaskArrows {
 public:
  bool isTask = false;               // the player is being led
  int arrowInfo = 0;                 // to this item, building or friend
  bool TaskArrowIsNoVerify = false;  // to any item

  void LeadTo(int id) {
    isTask = true;
    arrowInfo = id;
  }
  // To an item's recipe, and not to one that is ready or under way.
  void LeadToRecipe(int itemId) { productToMake_ = itemId; }
  void EndLeading();
  // The player is being led to that item; for 0, to anything.
  bool IsTask(int itemId) const {
    return isTask && (itemId == 0 || TaskArrowIsNoVerify || itemId == arrowInfo);
  }
  // For a list to scroll to; 0 for none.
  int WantedItem() const { return productToMake_ ? productToMake_ : arrowInfo; }

  // In a moment, when its window stands; not during a tutorial, nor where one hangs already. Nothing else is
  // asked for after it.
  void AddArrow(Object& target);
  // At once, in any case.
  static TaskArrow* AddTaskArrow(Object& target);
  // For each product that a workshop's window offers: a hint to make it puts the arrow there.
  void AddNewTaskArrow(Object& choice, int itemId);

  // Shows the effect only while the target lies wholly inside `outer`, as in a list.
  static void IsUIElementWrapped(const Object& target, const Object& outer, Object& effect);

 protected:
  // Once a frame: where no arrow came of it, the way ends at the player's next press all the same.
  void WatchPresses();

 private:
  int productToMake_ = 0;
  bool wasLeading_ = false;  // in the last frame
  StopScope arrows_;
};

}  // namespace game
