// Puts the patterns of a merge board into the pool, by the names of their objects.
#pragma once
#include "engine/core/Run.h"
#include "game/minigames/merge/framework/ObjectPool.h"

namespace game {

class ChessPoolInit : public engine::Component {
 public:
  // Set before it is active.
  std::vector<engine::Ref<MonoItem>> chess, coverItem;
  engine::Ref<MonoItem> orderChessView;

  void Start() override {
    for (const auto& patterns : {chess, coverItem, {orderChessView}})
      for (const engine::Ref<MonoItem>& pattern : patterns)
        if (pattern)
          engine::Run::Get<ObjectPool<MonoItem>>().AddObjectPrefab(pattern->object->name, *pattern);
  }
};

}  // namespace game
