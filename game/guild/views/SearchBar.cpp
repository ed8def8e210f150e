/*
 * Enter and the search button both lead to OnSearchClick, which sets searchOperation_ and raises
 * onSearchAction. The flag remembers that a search is shown, so that emptying the field can cancel
 * it.
 */
#include "game/guild/views/SearchBar.h"

#include "game/config/language/LanguageHelper.h"

namespace game {

VIEW(SearchBar, View)

Subscription SearchOnEnter(InputField& field, std::function<void()> search) {
  // Holds the field by reference, so the subscription must not outlive it.
  return field.onSubmit.Subscribe([&field, search = std::move(search)] {
    search();
    field.SelectAll();
    field.Focus();
  });
}

void SearchBar::Awake() {
  inputGuildNameField->onChanged.Add([this](const std::string& text) { OnValueChanged(text); });
  subscriptions_ += SearchOnEnter(*inputGuildNameField, [this] { OnSearchClick(); });
  searchButton->onClick.Add([this] { OnSearchClick(); });
  cancelSearchButton->onClick.Add([this] { inputGuildNameField->Set(""); });
}

void SearchBar::Init(std::string_view keyOfKind) {
  inputGuildNameField->placeholder =
      LanguageHelper::Format("enter_nameOrID", LanguageHelper::Text(keyOfKind));
  OnValueChanged(inputGuildNameField->text);
}

void SearchBar::OnValueChanged(const std::string& text) {
  searchButton->interactable = !text.empty();
  cancelSearchButton->object->SetActive(!text.empty());
  // The exchange clears the flag as it reads it: after one search, emptying the field twice raises
  // onCancelAction once.
  if (text.empty() && std::exchange(searchOperation_, false)) onCancelAction.Raise();
}

void SearchBar::OnSearchClick() {
  if (inputGuildNameField->text.empty()) return;
  searchOperation_ = true;
  onSearchAction.Raise(inputGuildNameField->text);
}

void SearchBar::Clear() {
  // Cleared before the text, else OnValueChanged would take the empty field for a cancelled
  // search.
  searchOperation_ = false;
  inputGuildNameField->Set("");
}

}  // namespace game
