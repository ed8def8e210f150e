// Something in a list that a finger can take out: a recipe, a stored building. A drag along the list scrolls
// it. A drag across the list takes the thing, and so do one that leaves the list at its side and one that
// begins after a moment's rest. Where everything fits into the list, every drag takes.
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
  virtual void Take() = 0;
  virtual void Carry(const PointerEvent&) {}
  virtual void Drop() {}

 private:
  ListView& InList() const { return *object->GetInParent<ListView>(); }

  bool scrolls_ = false;
};

}  // namespace game
