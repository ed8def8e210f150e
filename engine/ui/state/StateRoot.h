// Named states: the code says which one holds, the template how it looks.
//
//   Part<StateRoot> look;                        SeedCell size=150x166 look=Open,Chosen,Locked
//   look->SetCurrentState("Locked");               back stretch skin=cell Chosen:skin=cell/selected
//                                                  icon center Locked:grey Chosen:scale=1.1 smooth=0.2
//                                                  Image top-right sprite=lock only=Locked
//
// The words of such lines:
//   look=A,B     in the line of a view with a Part<StateRoot> of that name: its states. It may have several
//   states=A,B   the same for any line: puts a root on its object
//   state=B      the state that it begins in, instead of the first; also for a view that stands in another
//   A,B:word     a place or a value that holds in these states of the nearest root that has them. In the
//                others, what the line says without a state holds. A:alpha=0.5 also fades a mere colour,
//                A:state=On switches a root on this object, and A:play=Clip starts its Animator
//   only=A,B     is seen in these states alone
//   smooth=0.2   this line's places, sizes and colours take so many seconds to change
// What a state drives is set again at every switch and at Start: the code leaves it alone.
#pragma once
#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "engine/ui/state/Element.h"

namespace engine {

class Button;

class StateRoot final : public Component {
 public:
  // Not in the header: every file with a view would compile how a state's values are copied.
  StateRoot();
  StateRoot(const StateRoot& other);
  ~StateRoot() override;

  bool isClickSwitchState = false;  // a tap on its button goes on to the next state, round and round
  FIELDS(isClickSwitchState)

  Signal<> onStateChange;
  Signal<> onClick;  // of its button

  // Sets every element, also when that state holds already. False, and nothing changes, when there is no such
  // state; an unknown name is logged, too.
  bool SetCurrentState(int index, bool notify = false);
  bool SetCurrentState(std::string_view name, bool notify = false);
  // The state that is named as the enumerator.
  template <class E>
    requires std::is_enum_v<E>
  bool SetCurrentState(E state, bool notify = false) {
    return SetCurrentState(EnumName(state), notify);
  }
  bool SetState(int index) { return SetCurrentState(index, true); }
  // The same, unless it is there already.
  void SwitchTo(int index);
  bool NextState() { return SetState(current_ + 1); }
  bool FrontState() { return SetState(current_ - 1); }
  void SetNextStateWithLoop(bool notify);
  void SetFrontStateWithLoop(bool notify);

  int CurrentState() const { return current_; }
  // Empty while it has no states.
  std::string_view CurrentStateName() const;
  // -1 when there is none of that name.
  int IndexOf(std::string_view name) const;

  // The Button on its own object, until it is given another or none.
  Button* CurrentButton() const;
  void SetCurrentButton(Button* button);

  // --- For whoever builds it ---
  // Forgets all elements.
  void SetStates(std::vector<std::string> names);
  // The element for that property, made when there is none. Valid until the next call.
  Element& Drive(Element::Type type, Entity& target, const Field* field = nullptr);

  void Awake() override;
  void Start() override { SetState(current_); }
  void OnCopied(const Copies& copies) override;

 private:
  void OnButtonClick();

  std::vector<std::string> states_;
  std::vector<Element> elements_;
  int current_ = 0;
  Ref<Component> button_;
  Subscriptions clicks_;
};

}  // namespace engine
