/*
 * Keeps the index of the state that holds and hands it to a list of elements, each with values per
 * state. SetStates comes first and Drive after it, because an element is made for the number of
 * states known at that moment. Every switch, by index, name, step or tap, ends in the
 * SetCurrentState that takes an index, the one place that checks the range.
 */
#include "engine/ui/state/StateRoot.h"

#include "engine/core/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(StateRoot)

StateRoot::StateRoot() = default;
StateRoot::StateRoot(const StateRoot& other) = default;
StateRoot::~StateRoot() = default;

bool StateRoot::SetCurrentState(int index, bool notify) {
  if (index < 0 || index >= std::ssize(states_)) return false;
  // Stored before the loop, which reads it afresh for each element, so a nested switch reaches the
  // rest of them too.
  current_ = index;
  // A component that wakes up on the way may switch the root again: then its state holds.
  for (Element& element : elements_) element.Set(size_t(current_));
  if (notify) onStateChange.Raise();
  return true;
}

bool StateRoot::SetCurrentState(std::string_view name, bool notify) {
  const int index = IndexOf(name);
  if (index < 0) LogError("'{}' has no state '{}'", object->name, name);
  return SetCurrentState(index, notify);
}

void StateRoot::SwitchTo(int index) {
  if (index != current_) SetState(index);
}

void StateRoot::SetNextStateWithLoop(bool notify) {
  // With three states, 2 leads to 3, which is refused, and then to 0. Without states both calls
  // are refused and nothing is raised.
  if (!SetCurrentState(current_ + 1, notify)) SetCurrentState(0, notify);
}

void StateRoot::SetFrontStateWithLoop(bool notify) {
  // From 0 the index -1 is refused and the last state is taken. Without states that one is -1 as
  // well.
  if (!SetCurrentState(current_ - 1, notify)) SetCurrentState(int(states_.size()) - 1, notify);
}

std::string_view StateRoot::CurrentStateName() const {
  return states_.empty() ? std::string_view() : states_[size_t(current_)];
}

int StateRoot::IndexOf(std::string_view name) const {
  const auto found = std::ranges::find(states_, name);
  return found == states_.end() ? -1 : int(found - states_.begin());
}

Button* StateRoot::CurrentButton() const { return static_cast<Button*>(button_.Get()); }

void StateRoot::SetCurrentButton(Button* button) {
  button_ = button;
  // Otherwise a tap on the previous button would still switch this root.
  clicks_.End();
  if (button) clicks_ += button->onClick.Subscribe([this] { OnButtonClick(); });
}

void StateRoot::OnButtonClick() {
  // Switches first, so listeners of onClick already find the new state.
  if (isClickSwitchState) SetNextStateWithLoop(true);
  onClick.Raise();
}

void StateRoot::SetStates(std::vector<std::string> names) {
  states_ = std::move(names);
  // The elements were made for the old number of states.
  elements_.clear();
  current_ = 0;
}

Element& StateRoot::Drive(Element::Type type, Entity& target, const Field* field) {
  for (Element& element : elements_) {
    if (element.type == type && element.target == &target && element.field == field) return element;
  }
  return elements_.emplace_back(type, target, field, states_.size());
}

// A button that was set earlier is kept and subscribed to afresh; only without one is the object's
// own looked up.
void StateRoot::Awake() { SetCurrentButton(button_ ? CurrentButton() : object->Get<Button>()); }

void StateRoot::OnCopied(const Copies& copies) {
  button_ = copies.Of(button_.Get());
  for (Element& element : elements_) element.MoveTo(copies.Of(element.target.Get()));
}

}  // namespace engine
