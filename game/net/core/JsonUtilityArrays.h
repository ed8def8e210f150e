// Lists as JSON documents of their own: {"Items":[…]}.
#pragma once
#include "engine/core/Json.h"

namespace game {

struct JsonUtilityArrays {
  template <class T>
  struct Wrapper {
    std::vector<T> Items;
    FIELDS(Items)
  };

  template <class T>
  static std::string ToJson(std::vector<T> array, bool prettyPrint = false) {
    return engine::ToJson(Wrapper<T>{std::move(array)}, prettyPrint);
  }
  // Throws when the text isn't such a document.
  template <class T>
  static std::vector<T> FromJson(std::string_view json) {
    Wrapper<T> wrapper;
    if (std::string error = engine::FromJson(json, wrapper); !error.empty()) throw std::runtime_error(error);
    return std::move(wrapper.Items);
  }
};

}  // namespace game
