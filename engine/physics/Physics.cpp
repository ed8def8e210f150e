/*
 * Answers questions about rays and volumes by letting the tree pick candidates by their boxes and
 * then testing the exact volumes. Place also notes each collider that moved, and Step goes through
 * these to find which touches with triggers have ended or begun. Every touch is kept once in
 * `touches_`, and both of its colliders count it, so that those without any skip the search.
 * Listeners are told only when all the moved ones are done.
 */
#include "engine/physics/Physics.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

void Tell(Collider& who, Collider& other, void (TriggerTarget::*call)(Collider&)) {
  Object* object = who.object;
  // Looks at the object before each component, since a listener may have destroyed it.
  for (Component* c = object->FirstComponent(); c && !object->Gone(); c = c->Next()) {
    auto* target = dynamic_cast<TriggerTarget*>(c);
    if (!target || !c->Enabled()) continue;
    Guard([&] { (target->*call)(other); },
          [&](const Failure& failure) {
            LogError("{} on '{}' failed on a touch: {}", c->Type().name, object->name, failure);
          });
  }
}

}  // namespace

RayHit Physics::Cast(const Ray& ray, const ColliderFilter& filter) const {
  RayHit hit;
  tree_.AlongRay(ray.origin, ray.direction, filter.farthest, [&](void* item, float farthest) {
    auto* collider = static_cast<Collider*>(item);
    const float distance = collider->GetVolume().DistanceAlong(ray);
    // A negative distance is a miss. Each hit shortens the search: after one at 40, a collider at
    // 55 is turned down, so the last hit kept is the nearest.
    if (distance < 0 || distance > farthest || !filter.Accepts(*collider)) return farthest;
    hit.collider = collider;
    return hit.distance = distance;
  });
  if (hit) {
    hit.point = ray.origin + ray.direction * hit.distance;
    hit.normal = hit.collider->GetVolume().NormalAt(hit.point);
  }
  return hit;
}

void Physics::CastAll(const Ray& ray, std::vector<RayHit>& hits, const ColliderFilter& filter) const {
  hits.clear();
  tree_.AlongRay(ray.origin, ray.direction, filter.farthest, [&](void* item, float farthest) {
    auto* collider = static_cast<Collider*>(item);
    const float distance = collider->GetVolume().DistanceAlong(ray);
    if (distance >= 0 && distance <= farthest && filter.Accepts(*collider)) {
      const Vec3 point = ray.origin + ray.direction * distance;
      hits.push_back({collider, distance, point, collider->GetVolume().NormalAt(point)});
    }
    // Never shortened, as hits behind the first one count too.
    return farthest;
  });
  // The tree gives the near ones first only roughly, and by their boxes, not by where the ray
  // hits.
  std::ranges::sort(hits, {}, &RayHit::distance);
}

std::vector<Collider*> Physics::Touching(const Volume& volume, const ColliderFilter& filter) const {
  std::vector<Collider*> found;
  tree_.Within(volume.GetBounds(), [&](void* item) {
    auto* collider = static_cast<Collider*>(item);
    // The tree's boxes may be larger than the volumes in them, so overlapping boxes alone prove
    // nothing.
    if (filter.Accepts(*collider) && volume.Touches(collider->GetVolume())) found.push_back(collider);
  });
  return found;
}

void Physics::Place(Collider& collider) {
  if (collider.leaf_ < 0)
    collider.leaf_ = tree_.Add(collider.GetBounds(), &collider);
  else
    tree_.Move(collider.leaf_, collider.GetBounds());
  // Noted even when the tree ignores a small step, because that step can still begin or end a
  // touch. A collider noted twice does no harm: Step finds its touches already known.
  moved_.push_back(&collider);
}

void Physics::Remove(Collider& collider) {
  // With -1 a second removal leaves the tree alone, Step passes over the collider, and a later
  // Place adds it anew.
  if (collider.leaf_ >= 0) tree_.Remove(std::exchange(collider.leaf_, -1));
  // These touches end without a word to the listeners, as they aren't collected for Step to tell.
  EndTouches(collider, [](const Touch&) { return true; });
}

template <class Ended>
void Physics::EndTouches(Collider& collider, const Ended& ended) {
  if (collider.touches_ == 0) return;
  std::erase_if(touches_, [&](const Touch& touch) {
    if (!touch.Involves(&collider) || !ended(touch)) return false;
    // Both counts must fall with the entry, or the shortcuts that rely on 0 would go wrong.
    --touch.a->touches_;
    --touch.b->touches_;
    return true;
  });
}

bool Physics::AreTouching(const Collider& a, const Collider& b) const {
  if (a.touches_ == 0 || b.touches_ == 0) return false;
  return std::ranges::any_of(touches_,
                             [&](const Touch& touch) { return touch.Involves(&a) && touch.Involves(&b); });
}

void Physics::Step() {
  std::vector<Touch> ended, begun;
  // The list is emptied first, so what listeners move during this step waits for the next one.
  for (const Ref<Collider>& moved : std::exchange(moved_, {})) {
    Collider* mover = moved.Get();
    if (!mover || mover->leaf_ < 0) continue;
    EndTouches(*mover, [&](const Touch& touch) {
      const bool apart = !touch.a->GetVolume().Touches(touch.b->GetVolume());
      // Copied, since the entry itself is erased right after.
      if (apart) ended.push_back(touch);
      return apart;
    });
    for (Collider* other : Touching(mover->GetVolume())) {
      // Two solid colliders never make a touch here; at least one must be a trigger.
      if (other == mover || !(other->isTrigger || mover->isTrigger)) continue;
      // Also keeps a pair from being entered twice when both of its colliders moved.
      if (AreTouching(*mover, *other)) continue;
      ++mover->touches_;
      ++other->touches_;
      touches_.push_back({mover, other});
      begun.push_back({mover, other});
    }
  }
  auto tellBoth = [](const std::vector<Touch>& touches, void (TriggerTarget::*call)(Collider&)) {
    for (const Touch& touch : touches) {
      if (touch.a && touch.b) Tell(*touch.a, *touch.b, call);
      // Asked again, because the first listener may have destroyed either collider.
      if (touch.a && touch.b) Tell(*touch.b, *touch.a, call);
    }
  };
  // Ends are told before beginnings, so a listener hears of leaving one trigger before entering
  // the next.
  tellBoth(ended, &TriggerTarget::OnTriggerExit);
  tellBoth(begun, &TriggerTarget::OnTriggerEnter);
}

}  // namespace engine
