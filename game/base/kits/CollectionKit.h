// What lists need beyond the standard library. For the greatest and smallest by a key, shuffles and samples
// see std::ranges; Run::Get<Random>() is their source of chance.
#pragma once
#include <algorithm>
#include <iterator>
#include <vector>

#include "engine/core/Random.h"
#include "engine/core/Run.h"

namespace game {

struct CollectionKit {
  template <class List>
  static bool IsSafeRange(const List& list, int index) {
    return index >= 0 && index < std::ssize(list);
  }

  // A value-initialised element (null, 0, false) when there is none at that place.
  template <class List>
  static typename List::value_type GetElementByIndex(const List& list, int index) {
    return IsSafeRange(list, index) ? list[index] : typename List::value_type{};
  }

  // The nearest element there is: the first for a place before the list, the last for one behind it.
  template <class List>
  static typename List::value_type GetElementSafe(const List& list, int index) {
    if (list.empty()) return {};
    return list[std::clamp<std::ptrdiff_t>(index, 0, std::ssize(list) - 1)];
  }

  template <class List>
  static void AddNoContains(List& list, typename List::value_type value) {
    if (std::ranges::find(list, value) == list.end()) list.push_back(std::move(value));
  }

  // Throws std::out_of_range when the list is empty.
  template <class List>
  static const typename List::value_type& GetRandomValue(const List& list) {
    return list.at(engine::Run::Get<engine::Random>().Range(0, static_cast<int>(list.size())));
  }

  // One of those for which the condition holds; a value-initialised element when it holds for none.
  template <class List, class Condition>
  static typename List::value_type GetRandomValue(const List& list, const Condition& condition) {
    std::vector<const typename List::value_type*> fitting;
    for (const auto& element : list) {
      if (condition(element)) fitting.push_back(&element);
    }
    return fitting.empty() ? typename List::value_type{} : *GetRandomValue(fitting);
  }
};

}  // namespace game
