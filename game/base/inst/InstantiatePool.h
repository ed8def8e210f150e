// The rows of a short list, copied from one template row and used again when the list is filled anew:
//   for (FriendRow* row : rows.InstantiateAll(count, content)) …
// Long lists are engine/ui/ListView.h, which only makes the rows in view.
#pragma once
#include <algorithm>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

// T is the component that each row carries.
template <class T>
class InstantiatePool {
 public:
  explicit InstantiatePool(engine::Ref<T> row) : template_(row) {}

  // In place of switching a row's object on and off.
  std::function<void(T&)> CustomPop, CustomRecycle;

  // Shows that many rows in the container, each where it was before, and hides all others.
  std::vector<T*> InstantiateAll(int count, engine::Object* container) {
    shown_ = 0;
    while (shown_ < count) InstantiateOne(container);
    HideFrom(count);
    return GetAllActivationItem();
  }
  // One more, behind the others.
  T* InstantiateOne(engine::Object* container) {
    // Rows may have gone with the container they were in.
    while (shown_ < Size() && !rows_[shown_]) rows_.erase(rows_.begin() + shown_);
    if (shown_ == Size()) {
      rows_.emplace_back(engine::Object::Instantiate(*template_->object, container)->template Get<T>());
    }
    engine::Object& row = *rows_[shown_]->object;
    if (row.Parent() != container) row.SetParent(container, false);
    CustomPop ? CustomPop(*rows_[shown_]) : row.SetActive(true);
    return rows_[shown_++];
  }

  // The row at that index, which is shown from then on, as are those before it.
  T* Instantiate(int index, engine::Object* container) {
    while (shown_ <= index) InstantiateOne(container);
    return rows_[index];
  }

  // Those behind it move up.
  void Hide(T& row) {
    if (!Release(row)) return;
    Recycle(row);
    rows_.emplace_back(&row);
  }
  // All but the first so many.
  void HideExcessCells(int kept) { HideFrom(shown_ = std::clamp(kept, 0, shown_)); }
  void HideAll() { HideExcessCells(0); }
  void Destroy() {
    for (const engine::Ref<T>& row : std::exchange(rows_, {})) {
      if (row) row->object->Destroy();
    }
    shown_ = 0;
  }
  void Destroy(T& row) {
    if (Release(row)) row.object->Destroy();
  }

  // The rows that are shown, in their order.
  std::vector<T*> GetAllActivationItem() const {
    std::vector<T*> shown;
    for (int i = 0; i < shown_; ++i) {
      if (T* row = rows_[i]) shown.push_back(row);
    }
    return shown;
  }
  int Count() const { return static_cast<int>(GetAllActivationItem().size()); }

 private:
  int Size() const { return static_cast<int>(rows_.size()); }
  void HideFrom(int index) {
    for (; index < Size(); ++index) {
      if (rows_[index]) Recycle(*rows_[index]);
    }
  }
  void Recycle(T& row) { CustomRecycle ? CustomRecycle(row) : row.object->SetActive(false); }
  // False when the pool doesn't have it.
  bool Release(T& row) {
    const auto found = std::ranges::find(rows_, &row, [](const auto& r) { return r.Get(); });
    if (found == rows_.end()) return false;
    if (found - rows_.begin() < shown_) --shown_;
    rows_.erase(found);
    return true;
  }

  engine::Ref<T> template_;
  std::vector<engine::Ref<T>> rows_;  // the first shown_ of them are shown
  int shown_ = 0;
};

}  // namespace game
