// Something in a list that a finger can take out: a recipe, a seed, a stored building. A drag along the list
// scrolls it. The thing itself is taken by a drag across the list, by one that leaves the list at its side,
// and by one that begins after a moment's rest; where the list has nothing to scroll, by every drag.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/View.h"

namespace game {

class TakenFromList : public View, public DragTarget {
 public:
  void OnBeginDrag(const PointerEvent& event) final;
  void OnDrag(const PointerEvent& event) final;
  void OnEndDrag(const PointerEvent& event) final;

 protected:
  // The finger carries it from here on.
  virtual void Take(const PointerEvent&) = 0;
  virtual void Carry(const PointerEvent&) {}
  virtual void Drop() {}

 private:
  ListView& InList() const { return *object->GetInParent<ListView>(); }

  bool scrolls_ = false;
};

}  // namespace game
