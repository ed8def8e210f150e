// Scene items that are hidden instead of destroyed, and used again. Each kind has a pattern, by its name.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

// What the pool lends.
class MonoItem : public engine::Component {
 public:
  bool isUsed = false;
  virtual void OnRecyle() {}  // it was given back
  virtual void OnPop() {}     // it is lent again, not for the first time
};

template <class T>
class ObjectPool {
 public:
  // The first pattern of a name counts.
  void AddObjectPrefab(const std::string& name, T& pattern) { patterns_.try_emplace(name, &pattern); }

  // Null for a name without a pattern, and when that is gone.
  T* PopObject(const std::string& name, engine::Object* parent) {
    std::vector<engine::Ref<T>>& items = items_[name];
    std::erase_if(items, [](const engine::Ref<T>& item) { return !item; });
    for (const engine::Ref<T>& item : items) {
      if (item->isUsed) continue;
      item->isUsed = true;
      item->object->SetParent(parent);
      item->object->SetActive(true);
      item->OnPop();
      return item;
    }
    const auto pattern = patterns_.find(name);
    if (pattern == patterns_.end() || !pattern->second) return nullptr;
    T* made = engine::Object::Instantiate(*pattern->second->object, parent)->template Get<T>();
    made->isUsed = true;
    items.emplace_back(made);
    return made;
  }
  // Out of sight, until it is wanted again.
  void PushObject(T* item) {
    if (!item) return;
    item->object->SetActive(false);
    item->isUsed = false;
    item->OnRecyle();
  }

 private:
  std::map<std::string, engine::Ref<T>> patterns_;
  std::map<std::string, std::vector<engine::Ref<T>>> items_;
};

}  // namespace game
