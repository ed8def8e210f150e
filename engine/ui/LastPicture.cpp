/*
 * Puts a new object with nothing but a picture of the given one in the same place among its
 * siblings, with the same position and scale.
 */
#include "engine/ui/LastPicture.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"

namespace engine {

Object* LastPicture::Take(Object& thing) {
  Portrait picture;
  // Taken first, so that a failure leaves no empty object behind.
  if (!picture.Take(thing)) return nullptr;
  Object* object = Box::Create("LastPicture", thing.Parent())->object;
  object->SetSiblingIndex(thing.SiblingIndex());
  object->SetLocalPosition(thing.LocalPosition());
  object->SetLocalScale(thing.LocalScale());
  object->Add<Group>()->takesTouches = false;
  if (const Canvas* canvas = thing.Get<Canvas>()) {
    auto* own = object->Add<Canvas>();
    own->order = canvas->order;
    own->rank = canvas->rank;
    own->isOfScene = canvas->isOfScene;
  }
  object->Add<LastPicture>()->picture = std::move(picture);
  return object;
}

}  // namespace engine
