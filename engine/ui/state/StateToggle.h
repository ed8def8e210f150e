// Tab bars and choices: of several roots the chosen one is in its second state, all others in their first.
//
//   tabs row StateToggle includeChilder
//     Button states=Off,On skin=button/teal On:skin=button/gold
//     Button states=Off,On skin=button/teal On:skin=button/gold
#pragma once
#include "engine/ui/state/StateRoot.h"

namespace engine {

// The group as a plain member of a view. It stays where it is once Init was called.
class StateToggleInfo {
 public:
  std::vector<Ref<StateRoot>> list;
  Signal<StateRoot*, int> OnSelectChange;
  std::function<bool(StateRoot*, int)> OnPreChange;  // false: that tap chooses nothing

  // From now on a tap on a root's button chooses it.
  void Init();

  // -1 and null: none. Only a change to a root is told.
  int Select() const;
  void Select(int index);
  StateRoot* SelectObj() const { return At(Select()); }
  void SelectObj(const StateRoot* root);
  // Chooses, and tells in any case: null and -1 for an index outside the list.
  void OnSelect(int index);

 private:
  StateRoot* At(int index) const;
  // Whether a root has become the chosen one.
  bool Show(int index);

  Subscriptions clicks_;
};

class StateToggle final : public Component, public StateToggleInfo {
 public:
  bool includeChilder = false;  // the list is all roots on its object and below it
  int startSelect = 0;
  FIELDS(includeChilder, startSelect)

  void Start() override;
  void OnCopied(const Copies& copies) override;
};

}  // namespace engine
