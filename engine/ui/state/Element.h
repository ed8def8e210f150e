// One property of one object, with the value that it has in each state of a StateRoot.
#pragma once
#include <variant>

#include "engine/animation/Tween.h"
#include "engine/core/Fields.h"
#include "engine/core/Phrase.h"

namespace engine {

struct ElementStateData {
  struct Anchors {
    Vec2 min, max, pivot;
  };
  using Value = std::variant<bool, int, float, Vec2, Vec3, Color, Anchors, std::string, Phrase>;

  Value value;
  bool isSmooth = false;  // only floats, vectors and colours can be
  float smoothTime = 1;   // seconds
};

// For a component that has to know when a state has changed one of its fields.
class FieldListener {
 public:
  virtual void OnFieldChanged() = 0;
};

class Element {
 public:
  enum class Type {
    // The target is an object.
    Go,  // whether it is active
    Pos,
    Rotate,  // degrees about the three axes
    Scale,
    // The target is a Box.
    UPos,
    UAnchors,
    UWidth,
    UHeight,
    // The target is a component that templates may name.
    Field,   // a picture, a skin, a text, a font, a colour, a group's alpha, ...
    UAlpha,  // of a field that is a colour
    StateRoot,
    PlayAnim  // the clip of an Animator; none for an empty name
  };

  // It begins with what the target shows now, in all states.
  Element(Type type, Entity& target, const Field* field, size_t states);
  // Whether a state can hold a value of that field.
  static bool CanDrive(const Field& field);

  Type type;
  Ref<Entity> target;  // once it is gone, the element does nothing
  const Field* field;  // for Field and UAlpha
  std::vector<ElementStateData> stateData;

  // Shows the value of that state. A smooth change that is still going on ends where it is.
  void Set(size_t state);
  ElementStateData::Value Read() const;
  void Write(const ElementStateData::Value& value) const;
  // For a copy: the change that may be going on belongs to the original.
  void MoveTo(Entity* copy) { target = copy, change_ = {}; }

 private:
  Tween change_;
};

}  // namespace engine
