/*
 * Lets the player choose among options, and reports the choice. A tap goes to the group's Select,
 * which works out the new value, repaints every option and raises onValueChanged.
 * InternalEditorPanel builds the options from numbers and translates between those numbers and the
 * group's indices.
 */
#include "game/ui/widgets/EditorOption.h"

#include "game/ui/UIUtil.h"

namespace game {

WIDGET(EditorOption)  // each list lays its options out itself
WIDGET(EditorOptionGroup)
VIEW(InternalEditorPanel, View)

void EditorOption::SetOptionState(bool selected) {
  if (look) look->SetCurrentState(selected ? "Chosen" : "Normal");
}

void EditorOptionGroup::Register(std::vector<EditorOption*> options, int value) {
  options_.assign(options.begin(), options.end());
  for (size_t i = 0; i < options.size(); ++i)
    options[i]->SetClickEvent([group = Ref<EditorOptionGroup>(this), i] {
      // The click holds a Ref and tests it, since an option can be tapped when its group is gone.
      if (group) group->Select(static_cast<int>(i));
    });
  selectValue = value;
  SetupOptionsState();
}

// With multiSelect a tap flips the option's bit: with 5, options 0 and 2 are chosen, and a tap on
// option 2 leaves 1. Otherwise the index itself becomes the value.
void EditorOptionGroup::Select(int index) { Refresh(multiSelect ? selectValue ^ 1 << (index & 31) : index); }

void EditorOptionGroup::Refresh(int value) {
  selectValue = value;
  SetupOptionsState();
  onValueChanged.Raise(value);
}

void EditorOptionGroup::Clear(bool muted) {
  selectValue = 0;
  for (EditorOption* option : options_) {
    if (option) option->SetOptionState(false);
  }
  if (!muted) onValueChanged.Raise(0);
}

void EditorOptionGroup::SetupOptionsState() {
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
    EditorOption* option = options_[static_cast<size_t>(i)];
    if (option) option->SetOptionState(multiSelect ? selectValue >> (i & 31) & 1 : i == selectValue);
  }
}

void InternalEditorPanel::Setup(std::vector<int> values, int value, std::function<void(int)> onSelect) {
  values_ = std::move(values);
  optionTemplate->SetActive(false);
  UIUtil::DestroyChild(*container);
  std::vector<EditorOption*> options;
  for (int each : values_) {
    Object* made = Object::Instantiate(*optionTemplate, container.Get());
    made->SetActive(true);
    auto* option = made->Get<InternalEditorOption>();
    // Has to come before Setup, which makes the label with it. For the same reason SetCallback
    // must be called before the panel's own Setup.
    option->onSetup = label_;
    option->Setup(each);
    options.push_back(option);
  }
  optionGroup->onValueChanged.Set([this, onSelect = std::move(onSelect)](int chosen) {
    // Bits go out as they are. A single choice is an index, and is looked up in values_ first.
    if (optionGroup->multiSelect) return onSelect(chosen);
    if (chosen >= 0 && chosen < static_cast<int>(values_.size()))
      onSelect(values_[static_cast<size_t>(chosen)]);
  });
  optionGroup->Register(std::move(options), ToGroup(value));
}

// For the values 10, 20, 50, the value 20 becomes index 1, and 30 becomes -1, which marks no
// option.
int InternalEditorPanel::ToGroup(int value) const {
  if (optionGroup->multiSelect) return value;
  const auto found = std::find(values_.begin(), values_.end(), value);
  return found == values_.end() ? -1 : static_cast<int>(found - values_.begin());
}

}  // namespace game
