/*
 * Connects one curve of a clip with the one value that it moves: a property of an object, the tint
 * of its model, or a field of a component. Find looks for the target and notes how it stands at
 * rest; Show then computes the value for a time, blends it in during a fade and writes it. All
 * kinds of values travel as a Vec4, which Read and Write translate. What was written last is kept
 * in shown_, to notice when others have moved the target.
 */
#include "engine/animation/Joint.h"

#include "engine/animation/TweenState.h"
#include "engine/stage/Drawable.h"
#include "engine/ui/Group.h"
#include "engine/ui/View.h"

namespace engine {
namespace {

using tween::Pack;
using tween::Unpack;

// Whatever is neither colour, pair nor switch is read as a float; CanMove lets no other type come
// this far.
Vec4 ReadField(const FieldType& type, const void* field) {
  if (&type == &FieldKind<Color>::type) return Pack(*static_cast<const Color*>(field));
  if (&type == &FieldKind<Vec2>::type) return Pack(*static_cast<const Vec2*>(field));
  if (type.kind == FieldType::Kind::Bool) return Vec4(*static_cast<const bool*>(field));
  return Pack(*static_cast<const float*>(field));
}

void WriteField(const FieldType& type, const Vec4& value, void* field) {
  if (&type == &FieldKind<Color>::type)
    *static_cast<Color*>(field) = Unpack<Color>(value);
  else if (&type == &FieldKind<Vec2>::type)
    *static_cast<Vec2*>(field) = Vec2(value);
  else if (type.kind == FieldType::Kind::Bool)
    *static_cast<bool*>(field) = value.x > 0.5f;
  else
    *static_cast<float*>(field) = value.x;
}

bool CanMove(const FieldType& type) {
  return &type == &FieldKind<Color>::type || &type == &FieldKind<Vec2>::type ||
         &type == &FieldKind<bool>::type || &type == &FieldKind<float>::type;
}

}  // namespace

std::shared_ptr<Joint> Joint::Find(Object& root, const Clip::Curve& curve) {
  Object* object = curve.object.empty() ? &root : root.Find(curve.object);
  auto joint = std::make_shared<Joint>();
  joint->object_ = curve.object;
  joint->name_ = curve.value;
  if (!object || !joint->FindTarget(*object)) return nullptr;
  // Noted before any curve has moved it, since moves, turns and scales build on the rest.
  joint->rest_ = joint->shown_ = joint->Read();
  return joint;
}

bool Joint::FindTarget(Object& object) {
  static constexpr std::pair<std::string_view, Kind> kKinds[] = {
      {"move", Kind::Move},     {"turn", Kind::Turn},   {"scale", Kind::Scale},
      {"active", Kind::Active}, {"alpha", Kind::Alpha}, {"color", Kind::Tint}};
  const bool isUi = Box::Of(&object);
  for (const auto& [name, kind] : kKinds) {
    if (name != name_) continue;
    // Interface objects, and those with nothing to draw, have no tint to change; for them the name
    // is looked up among the fields below.
    if (kind >= Kind::Alpha && (isUi || !object.GetInChildren<Drawable>(true))) continue;
    kind_ = kind;
    target_ = &object;
    return true;
  }
  // Added before the search, so that its fields are looked through as well.
  if (name_ == "alpha" && isUi) object.GetOrAdd<Group>();
  // The first component with a movable field of that name wins.
  for (Component* c = object.FirstComponent(); c; c = c->Next()) {
    const ViewClass* known = ViewClass::Find(c->Type());
    const Record* record = known ? known->record() : nullptr;
    field_ = record ? record->Find(name_) : nullptr;
    if (field_ && CanMove(*field_->type)) {
      target_ = c;
      return true;
    }
  }
  return false;
}

Vec4 Joint::Read() const {
  Entity* target = target_.Get();
  // The cast to void gives the start of the whole component, whatever base class the pointer has.
  if (kind_ == Kind::Field) return ReadField(*field_->type, field_->In(dynamic_cast<const void*>(target)));
  const Object& object = static_cast<const Object&>(*target);
  const Box* box = Box::Of(&object);
  switch (kind_) {
    case Kind::Move:
      return box ? Pack(box->Position()) : Pack(object.LocalPosition());
    case Kind::Turn:
      return Pack(object.LocalRotation());
    case Kind::Scale:
      return Pack(object.LocalScale());
    case Kind::Active:
      return Vec4(object.ActiveSelf());
    default: {
      // The first drawable speaks for the whole model, though SetTint writes to all of them.
      const Drawable* drawable = object.GetInChildren<Drawable>(true);
      const Color tint = drawable ? drawable->GetLook().tint : Color();
      return kind_ == Kind::Alpha ? Vec4(tint.a) : Pack(tint.WithAlpha(1));
    }
  }
}

void Joint::Write(const Vec4& value) const {
  Entity* target = target_.Get();
  if (kind_ == Kind::Field) return WriteField(*field_->type, value, field_->In(dynamic_cast<void*>(target)));
  Object& object = static_cast<Object&>(*target);
  Box* box = Box::Of(&object);
  switch (kind_) {
    case Kind::Move:
      return box ? box->SetPosition(Vec2(value)) : object.SetLocalPosition(Vec3(value));
    case Kind::Turn:
      return object.SetLocalRotation(Unpack<Quat>(value));
    case Kind::Scale:
      return object.SetLocalScale(Vec3(value));
    case Kind::Active:
      // Half is the border, so a switch that is faded from 0 to 1 flips midway.
      return object.SetActive(value.x > 0.5f);
    default:
      return SetTint(object, value);
  }
}

// Of all that makes up the model.
void Joint::SetTint(const Object& object, const Vec4& value) const {
  object.ForEach<Drawable>(
      [&](Drawable* drawable) {
        // Alpha and colour each leave the other as it is, so two curves can move them at the same
        // time.
        Look look = drawable->GetLook();
        look.tint =
            kind_ == Kind::Alpha ? look.tint.WithAlpha(value.x) : Unpack<Color>(value).WithAlpha(look.tint.a);
        drawable->SetLook(look);
        return true;
      },
      true);
}

// Moves add to the rest, turns are applied on top of it and scales multiply it: at rest scale 2, a
// key of 1.5 shows 3. Everything else replaces the value. Without a curve the aim is the rest
// itself, which brings the joint home.
Vec4 Joint::Aim(float time) const {
  if (!curve_) return rest_;
  const Vec4 value = curve_->At(time);
  switch (kind_) {
    case Kind::Move:
      return rest_ + value;
    case Kind::Turn:
      return Pack(Unpack<Quat>(rest_) * FromEuler(Vec3(value)));
    case Kind::Scale:
      return rest_ * value;
    default:
      return value;
  }
}

void Joint::Show(float time, float share) {
  // The target may have been destroyed since it was found.
  if (!target_) return;
  // Somebody else has moved the object since: it rests there now.
  if (const Vec4 now = Read(); now != shown_) rest_ = from_ = now;
  Vec4 value = Aim(time);
  // A share of 0.25 on the way from 10 to 20 shows 12.5. Turns go along the arc between both
  // rotations, as mixing their four numbers wouldn't keep an even pace.
  if (share < 1) {
    value = kind_ == Kind::Turn ? Pack(glm::slerp(Unpack<Quat>(from_), Unpack<Quat>(value), share))
                                : glm::mix(from_, value, share);
  }
  Write(value);
  // Read back instead of taking the value itself: a setter may store it in another form, and the
  // next frame would take the difference for somebody else's move.
  shown_ = Read();
}

}  // namespace engine
