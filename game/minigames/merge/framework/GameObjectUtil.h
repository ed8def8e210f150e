// Where views of the smaller games are, and how things fly from one to another.
#pragma once
#include "engine/animation/Tween.h"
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
  // From one place in the world to another. It sets out towards `first`, and comes in from `last`.
  static engine::Tween Fly(engine::Object& view, engine::Vec3 from, engine::Vec3 first, engine::Vec3 last,
                           engine::Vec3 to, float seconds, engine::TweenOptions options) {
    const auto step = [=, flying = &view](const float& t) {
      const float u = 1 - t;
      flying->SetPosition(u * u * u * from + 3 * u * u * t * first + 3 * u * t * t * last + t * t * t * to);
    };
    return engine::Tween::Value<float>(&view, 0, 1, seconds, step, std::move(options));
  }
};

}  // namespace game
