/*
 * Keeps one of several roots in state 1 and the others in state 0. A tap passes the check in Init,
 * then Select, then Show, which moves the roots, and at last OnSelectChange. The choice is not
 * stored: it is read back from the states of the roots.
 */
#include "engine/ui/state/StateToggle.h"

#include "engine/ui/View.h"

namespace engine {
namespace {
constexpr int kNormal = 0, kChosen = 1;
}

WIDGET(StateToggle)

void StateToggleInfo::Init() {
  // Init may run again for a changed list; without this a tap would be handled twice.
  clicks_.End();
  for (int i = 0; i < std::ssize(list); ++i) {
    StateRoot* root = At(i);
    if (!root) continue;
    // The lambda keeps this and the index, so a reordered list needs a new Init.
    clicks_ += root->onClick.Subscribe([this, root, i] {
      if (root->CurrentState() != kChosen && (!OnPreChange || OnPreChange(root, i))) Select(i);
    });
  }
}

StateRoot* StateToggleInfo::At(int index) const {
  return index >= 0 && index < std::ssize(list) ? list[size_t(index)].Get() : nullptr;
}

int StateToggleInfo::Select() const {
  for (int i = 0; i < std::ssize(list); ++i) {
    if (At(i) && At(i)->CurrentState() == kChosen) return i;
  }
  return -1;
}

// The others are reset first. An index outside the list therefore clears the choice and returns
// false, as does a root that is chosen already or has no second state.
bool StateToggleInfo::Show(int index) {
  for (int i = 0; i < std::ssize(list); ++i) {
    if (i != index && At(i)) At(i)->SwitchTo(kNormal);
  }
  StateRoot* root = At(index);
  return root && root->CurrentState() != kChosen && root->SetState(kChosen);
}

void StateToggleInfo::Select(int index) {
  if (Show(index)) OnSelectChange.Raise(At(index), index);
}

void StateToggleInfo::SelectObj(const StateRoot* root) {
  // A root that is not found gives the list's size as index, which clears the choice without
  // raising the signal.
  Select(int(std::ranges::find(list, root, &Ref<StateRoot>::Get) - list.begin()));
}

void StateToggleInfo::OnSelect(int index) {
  Show(index);
  OnSelectChange.Raise(At(index), At(index) ? index : -1);
}

void StateToggle::Start() {
  if (includeChilder) {
    const std::vector<StateRoot*> all = object->GetAllInChildren<StateRoot>(true);
    list.assign(all.begin(), all.end());
  }
  Select(startSelect);
  Init();
}

void StateToggle::OnCopied(const Copies& copies) {
  for (Ref<StateRoot>& root : list) root = copies.Of(root.Get());
}

}  // namespace engine
