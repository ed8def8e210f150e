/*
 * Turns the state words of one template line into roots and the elements they drive. MakeRoots
 * runs first, so that the names exist when MakeElements looks them up. MakeElements runs after the
 * plain words, whose results are what the object shows in states without a word of their own. It
 * tries each state word on the object, keeps the outcome as that state's value and puts the object
 * back. At the end each property gets the value of the state that holds. Words that fit nothing
 * throw TemplateError with the line's number.
 */
#include "engine/ui/state/StateWords.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Box.h"
#include "engine/ui/FieldText.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RecyclingList.h"

namespace engine {
namespace {

using Type = Element::Type;

// "A,B" gives two names and an empty text gives one empty name, so the result has a first entry in
// every case. Blanks are kept as part of a name.
std::vector<std::string> Split(std::string_view names) {
  std::vector<std::string> all(1);
  for (const char sign : names) {
    if (sign == ',')
      all.emplace_back();
    else
      all.back() += sign;
  }
  return all;
}

// An object may carry several roots, so its components are walked until one knows the state.
StateRoot* RootOn(const Object& object, std::string_view state) {
  for (Component* c = object.FirstComponent(); c; c = c->Next()) {
    if (auto* root = dynamic_cast<StateRoot*>(c); root && root->IndexOf(state) >= 0) return root;
  }
  return nullptr;
}

// A row is repeated, so the states around its list can't drive it.
bool IsRow(const Object& object) {
  const Object* list = object.Parent();
  return list && (list->Get<ListView>() || (list->Get<RecyclingList>() && !object.Get<ConstraintInfo>()));
}

}  // namespace

bool StateWords::IsStateWord(const TemplateValue& word) const {
  const std::string& key = word.key;
  return key == "states" || key == "state" || key == "only" || key == "smooth" || key.find(':') != key.npos ||
         RootPart(key);
}

// A part's word counts only if the record has a field of exactly that name and its type is a
// StateRoot part.
const Field* StateWords::RootPart(std::string_view name) const {
  const Field* field = record_ ? record_->Find(name) : nullptr;
  const PartType* part = field && field->name == name ? field->type->As<PartType>() : nullptr;
  return part && part->className == TypeName<StateRoot>() ? field : nullptr;
}

void StateWords::MakeRoots() {
  for (const TemplateValue& word : line_.values) {
    if (word.key == "states") {
      // Shares the root that the object may have already, while each word for a part adds a root
      // of its own.
      object_.GetOrAdd<StateRoot>()->SetStates(Split(word.value));
    } else if (const Field* field = RootPart(word.key)) {
      StateRoot* root = object_.Add<StateRoot>();
      root->SetStates(Split(word.value));
      // The cast to void* gives the start of the complete view, whichever base view_ points to.
      field->type->As<PartType>()->set(field->In(dynamic_cast<void*>(view_)), root);
    } else if (word.key == "smooth") {
      // Read in this step so that it is known to every state word, wherever it stands in the line.
      smooth_ = Number(word);
    }
  }
}

void StateWords::MakeElements(const Apply& apply) {
  for (const TemplateValue& word : line_.values) {
    // A loop of its own, so the words below meet the roots in their first state, whatever the
    // order in the line.
    if (word.key == "state") OwnRoot(word.value).SetCurrentState(word.value);
  }
  for (const TemplateValue& word : line_.values) {
    if (word.key == "only") AddOnly(word.value);
    // Cut at the first colon: "A,B:alpha=0.5" becomes the names "A,B" and the word alpha=0.5.
    if (const size_t colon = word.key.find(':'); colon != word.key.npos)
      AddWord(word.key.substr(0, colon), {word.key.substr(colon + 1), word.value, word.bare}, apply);
  }
  // AddWord leaves the object as it was before, so the state that holds has to be shown now. The
  // element is looked up again, since a pointer kept from earlier could have gone stale as the
  // list grew.
  for (const auto& [root, property] : driven_)
    root->Drive(property.type, *property.target, property.field).Set(size_t(root->CurrentState()));
}

// The first name picks the root and all others must belong to that same one. If an inner root has
// A and only an outer one has B, "A,B" throws.
StateRoot& StateWords::FindRoot(std::string_view names, std::vector<size_t>& states) const {
  const std::vector<std::string> all = Split(names);
  StateRoot* root = nullptr;
  // A row is still searched itself, but the climb ends there.
  for (const Object* o = &object_; o && !root; o = IsRow(*o) ? nullptr : o->Parent())
    root = RootOn(*o, all[0]);
  for (const std::string& name : all) {
    if (!root || root->IndexOf(name) < 0)
      throw TemplateError{line_.number, "'" + name + "' is no state of this line or of one around it"};
    states.push_back(size_t(root->IndexOf(name)));
  }
  return *root;
}

// Looks on this object alone, unlike FindRoot, which also climbs to the parents.
StateRoot& StateWords::OwnRoot(std::string_view state) const {
  if (StateRoot* root = RootOn(object_, state)) return *root;
  throw TemplateError{line_.number, fmt::format("'{}' has no state '{}'", object_.name, state)};
}

std::vector<StateWords::Property> StateWords::PropertiesOf(const TemplateValue& word) const {
  const std::string& key = word.key;
  Box* box = Box::Of(&object_);
  if (key == "hidden") return {{Type::Go, &object_}};
  if (key == "scale") return {{Type::Scale, &object_}};
  if (key == "turn") return {{Type::Rotate, &object_}};
  if (key == "size") return {{Type::UWidth, box}, {Type::UHeight, box}};
  // A place touches all four, because a corner or a stretch can change the anchors, the position
  // and the size together.
  if (Vec2 corner; ParseCorner(key, corner) || key == "stretch" || key == "anchors" || key == "pivot")
    return {{Type::UAnchors, box}, {Type::UPos, box}, {Type::UWidth, box}, {Type::UHeight, box}};
  if (key == "padding") {
    std::vector<Property> sides;
    for (const char* side : {"left", "bottom", "right", "top"}) {
      const auto [owner, field] = FindField(object_, side);
      sides.push_back({Type::Field, owner, field});
    }
    return sides;
  }
  if (key == "state") return {{Type::StateRoot, &OwnRoot(word.value)}};
  if (Animator* animator = object_.Get<Animator>(); animator && key == "play")
    return {{Type::PlayAnim, animator}};
  // Comes before the test for alpha, so a field that is itself called alpha wins over fading the
  // color.
  if (const auto [owner, field] = FindField(object_, key); field && Element::CanDrive(*field))
    return {{Type::Field, owner, field}};
  if (const auto [owner, field] = FindField(object_, "color"); field && key == "alpha")
    return {{Type::UAlpha, owner, field}};
  throw TemplateError{line_.number,
                      fmt::format("'{}' is nothing that a state can change of '{}'", key, object_.name)};
}

void StateWords::AddOnly(std::string_view names) {
  std::vector<size_t> states;
  StateRoot& root = FindRoot(names, states);
  Element& element = root.Drive(Type::Go, object_);
  // Hidden everywhere first, then shown where listed: with Open,Chosen,Locked, only=Locked gives
  // false, false, true.
  for (ElementStateData& data : element.stateData) data.value = false;
  for (const size_t state : states) element.stateData[state].value = true;
  driven_.push_back({&root, {Type::Go, &object_}});
}

// The word is tried on the object as it is in each of the states, and what comes of it is kept.
void StateWords::AddWord(std::string_view names, const TemplateValue& word, const Apply& apply) {
  std::vector<size_t> states;
  StateRoot& root = FindRoot(names, states);
  const std::vector<Property> properties = PropertiesOf(word);
  // Looked up at each use, because Drive may grow the root's list and leave an older reference
  // dangling.
  const auto element = [&](const Property& p) -> Element& { return root.Drive(p.type, *p.target, p.field); };
  std::vector<ElementStateData::Value> before;
  for (const Property& property : properties) {
    // Read before any state is tried; the last loop writes it back.
    before.push_back(element(property).Read());
    driven_.push_back({&root, property});
    if (!smooth_) continue;
    for (ElementStateData& data : element(property).stateData) {
      data.isSmooth = true;
      data.smoothTime = *smooth_;
    }
  }
  const Type type = properties[0].type;
  // These three are not handed to apply; ValueOf takes their value from the word itself.
  const bool isPlain = type != Type::UAlpha && type != Type::StateRoot && type != Type::PlayAnim;
  for (const size_t state : states) {
    // Starts from what the state holds so far, so a second word for the same state builds on the
    // first: after A:top-right, A:size=150x166 keeps the corner.
    for (const Property& p : properties) element(p).Write(element(p).stateData[state].value);
    if (isPlain) apply(word);
    // Read only after the word was applied, as one word may change several properties.
    for (const Property& p : properties) element(p).stateData[state].value = ValueOf(word, element(p));
  }
  for (size_t i = 0; i < properties.size(); ++i) element(properties[i]).Write(before[i]);
}

ElementStateData::Value StateWords::ValueOf(const TemplateValue& word, const Element& element) const {
  switch (element.type) {
    case Type::UAlpha:
      return Number(word);
    case Type::Rotate:  // as it is written: the object forgets whole turns
      return Vec3(0, 0, Number(word));
    case Type::StateRoot:
      return OwnRoot(word.value).IndexOf(word.value);
    case Type::PlayAnim:
      return word.value;
    default:
      return element.Read();
  }
}

float StateWords::Number(const TemplateValue& word) const {
  float number = 0;
  // Asks for a single number, so smooth=fast ends in the error below.
  if (ParseNumbers(word.value, {&number, 1})) return number;
  throw TemplateError{line_.number, word.key + "=" + word.value + " takes a number"};
}

}  // namespace engine
