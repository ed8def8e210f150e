// Where views of the smaller games are, for what flies between them.
#pragma once
#include "engine/ui/Box.h"

namespace game {

struct GameObjectUtil {
  // In the world. A view's own position is that of its pivot, often a corner.
  static engine::Vec3 MiddleOf(const engine::Object& view) {
    return view.ToWorld(engine::Vec3(engine::Box::Of(&view)->Local().Center(), 0));
  }
  // It stays where it is on the screen, and turns and scales round that point from now on.
  static void SetPivot(const engine::Object& view, engine::Vec2 pivot) {
    auto* box = engine::Box::Of(&view);
    const engine::Vec2 shift = (pivot - box->Pivot()) * box->Size() * engine::Vec2(view.LocalScale());
    box->SetPivot(pivot);
    box->SetPosition(box->Position() + shift);
  }
};

}  // namespace game
