/*
 * Reads and writes one property of an object, a Box or a component, and keeps a value of it for
 * each state. Set picks the value of a state and either writes it at once or starts a tween that
 * writes its steps through a copy of the element. The element's type decides what the target is
 * cast to and which alternative of the variant is used, so Read and Write must agree case by case.
 */
#include "engine/ui/state/Element.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Box.h"
#include "engine/ui/Layout.h"
#include "engine/ui/state/StateRoot.h"

namespace engine {
namespace {

using Value = ElementStateData::Value;
using Anchors = ElementStateData::Anchors;

// Calls `use` with the field as what it is. False for a kind of field that no state holds.
template <class Use>
bool WithField(const Field& field, Use use) {
  // Compares the address of the field's type with that of each kind; a match calls `use`, yields
  // true and ends the search. Vec3 isn't in the list, so CanDrive is false for such a field.
  const auto as = [&]<class T>(std::type_identity<T> kind) {
    return field.type == &FieldKind<T>::type && (use(kind), true);
  };
  return [&]<class... T>(std::type_identity<T>... kinds) { return (as(kinds) || ...); }(
             std::type_identity<bool>(), std::type_identity<int>(), std::type_identity<float>(),
             std::type_identity<Vec2>(), std::type_identity<Color>(), std::type_identity<std::string>(),
             std::type_identity<Phrase>());
}

template <class T>
T& FieldOf(Entity& component, const Field& field) {
  // dynamic_cast<void*> gives the start of the whole object, where its Entity base need not lie. T
  // must be the field's real type, for nothing checks it here.
  return *static_cast<T*>(field.In(dynamic_cast<void*>(&component)));
}

// False for an object of a pattern, from which views are copied: nothing moves or listens there.
bool IsInScene(Entity& target) {
  const auto* component = dynamic_cast<Component*>(&target);
  return (component ? component->object : static_cast<Object*>(&target))->GetScene() != nullptr;
}

template <class T>
constexpr bool kIsSmooth =
    std::same_as<T, float> || std::same_as<T, Vec2> || std::same_as<T, Vec3> || std::same_as<T, Color>;

}  // namespace

// Read needs type, target and field, which are declared before stateData and so are set first. The
// target must exist at this point.
Element::Element(Type type, Entity& target, const Field* field, size_t states)
    : type(type), target(&target), field(field), stateData(states, {Read()}) {}

bool Element::CanDrive(const Field& field) {
  return WithField(field, [](auto) {});
}

void Element::Set(size_t state) {
  // Needed before a jump too, else the running change would write over the new value.
  change_.Kill();
  if (!target) return;
  const ElementStateData& data = stateData[state];
  std::visit(
      [&]<class T>(const T& to) {
        if constexpr (kIsSmooth<T>) {
          if (data.isSmooth && IsInScene(*target)) {
            // The change has an element of its own, since this one may move or go while the change goes on.
            const auto step = [alone = Element(type, *target, field, 0)](const T& at) { alone.Write(at); };
            // Starts from what shows now, so a change that was cut short goes on from where it
            // stopped. The state must hold the same alternative as Read gives, or std::get throws.
            change_ = Tween::Value<T>(target, std::get<T>(Read()), to, data.smoothTime, step,
                                      {.ease = Ease::Linear});
            return;
          }
        }
        // Reached by bools, whole numbers, texts and anchors, by states that aren't smooth, and by
        // objects of a pattern.
        Write(data.value);
      },
      data.value);
}

Value Element::Read() const {
  const auto object = [&]() -> Object& { return static_cast<Object&>(*target); };
  const auto box = [&]() -> Box& { return static_cast<Box&>(*target); };
  switch (type) {
    case Type::Go:
      return object().ActiveSelf();
    case Type::Pos:
      return object().LocalPosition();
    case Type::Rotate:
      // Angles aren't unique: a rotation written as 0,120,0 can come back as 180,60,180.
      return glm::degrees(glm::eulerAngles(object().LocalRotation()));
    case Type::Scale:
      return object().LocalScale();
    case Type::UPos:
      return box().Position();
    case Type::UAnchors:
      return Anchors{box().AnchorMin(), box().AnchorMax(), box().Pivot()};
    case Type::UWidth:
      return box().SizeDelta().x;
    case Type::UHeight:
      return box().SizeDelta().y;
    case Type::Field: {
      Value value;
      WithField(*field,
                [&]<class T>(std::type_identity<T>) { value.emplace<T>(FieldOf<T>(*target, *field)); });
      return value;
    }
    case Type::UAlpha:
      return FieldOf<Color>(*target, *field).a;
    case Type::StateRoot:
      return static_cast<StateRoot&>(*target).CurrentState();
    case Type::PlayAnim:
      break;
  }
  // A clip can't be read back, so PlayAnim begins with the empty name, for which Write plays
  // nothing.
  return std::string();
}

void Element::Write(const Value& value) const {
  if (!target) return;
  const auto object = [&]() -> Object& { return static_cast<Object&>(*target); };
  const auto box = [&]() -> Box& { return static_cast<Box&>(*target); };
  switch (type) {
    case Type::Go:
      return object().SetActive(std::get<bool>(value));
    case Type::Pos:
      return object().SetLocalPosition(std::get<Vec3>(value));
    case Type::Rotate:
      return object().SetLocalRotation(Quat(glm::radians(std::get<Vec3>(value))));
    case Type::Scale:
      return object().SetLocalScale(std::get<Vec3>(value));
    case Type::UPos:
      return box().SetPosition(std::get<Vec2>(value));
    case Type::UAnchors:
      box().SetAnchors(std::get<Anchors>(value).min, std::get<Anchors>(value).max);
      return box().SetPivot(std::get<Anchors>(value).pivot);
    case Type::UWidth:
      // Takes the other axis as it is now, so that a UWidth and a UHeight can drive the same Box.
      return box().SetSizeDelta({std::get<float>(value), box().SizeDelta().y});
    case Type::UHeight:
      return box().SetSizeDelta({box().SizeDelta().x, std::get<float>(value)});
    case Type::Field:
      WithField(*field,
                [&]<class T>(std::type_identity<T>) { FieldOf<T>(*target, *field) = std::get<T>(value); });
      // The field was set directly in memory, so whoever depends on it has to be told here.
      if (auto* layout = dynamic_cast<Layout*>(target.Get()); layout && IsInScene(*target)) layout->Refresh();
      if (auto* listener = dynamic_cast<FieldListener*>(target.Get()); listener && IsInScene(*target))
        listener->OnFieldChanged();
      return;
    case Type::UAlpha:
      FieldOf<Color>(*target, *field).a = std::get<float>(value);
      return;
    case Type::StateRoot:
      return static_cast<StateRoot&>(*target).SwitchTo(std::get<int>(value));
    case Type::PlayAnim:
      if (const auto& clip = std::get<std::string>(value); !clip.empty() && IsInScene(*target))
        static_cast<Animator&>(*target).Play(clip);
  }
}

}  // namespace engine
