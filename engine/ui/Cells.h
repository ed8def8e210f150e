// A part of a view that holds one small view for each element, in a row, a column or a grid: what a reward
// consists of, or a price. A long list, which scrolls, is a List.
//
//   Cells<CommonRewardItem> rewards;                     rewards row fitWidth spacing=18,0
//
//   rewards.Show(mail.gifts, &CommonRewardItem::SetReward);
#pragma once
#include "engine/core/Run.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Topic.h"
#include "engine/ui/ViewBuilder.h"

namespace engine {

template <class T>
struct Cells : Ref<Layout> {
  using Ref<Layout>::Ref;

  // The first cells stay, and are filled anew: `fill(cell, element)`.
  template <class Items, class Fill>
  void Show(const Items& items, Fill fill) const {
    Object& row = *(*this)->object;
    int place = 0;
    for (const auto& item : items) {
      Object* shown = row.Children().At(place++);
      T* cell = shown ? shown->Get<T>() : Run::Get<Views>().Open<T>(&row);
      Box::Of(cell->object)->about = TopicOf(item);
      std::invoke(fill, *cell, item);
    }
    while (row.Children().Count() > place) row.Children().Last()->DestroyNow();
  }
  std::vector<T*> All() const { return (*this)->object->template GetAllInChildren<T>(true); }
};

template <class T>
struct FieldKind<Cells<T>> : PartKind<Cells<T>, Layout> {};

}  // namespace engine
