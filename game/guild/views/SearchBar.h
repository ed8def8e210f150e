// A field for a name or an id, with a button that searches and one that empties it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/View.h"

namespace game {

// Enter searches, and the keys that follow write the next search.
Subscription SearchOnEnter(InputField& field, std::function<void()> search);

class SearchBar : public View {
 public:
  Part<InputField> inputGuildNameField;
  Part<Button> searchButton, cancelSearchButton;
  FIELDS(inputGuildNameField, searchButton, cancelSearchButton)

  Signal<const std::string&> onSearchAction;
  Signal<> onCancelAction;  // the field is empty again after a search

  // `keyOfKind` names what is searched for: "clan".
  void Init(std::string_view keyOfKind);
  // Tells nobody.
  void Clear();
  void Awake() override;

 private:
  void OnValueChanged(const std::string& text);
  void OnSearchClick();

  bool searchOperation_ = false;
};

}  // namespace game
