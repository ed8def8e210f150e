// Keeps the text of its Text, Button, Toggle or InputField in the player's language:
//   sellBtn bottom=0,40 LocalizedText key=sell
#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/ui/state/Element.h"

namespace game {

class LocalizedText : public engine::Component, public engine::FieldListener {
 public:
  std::string localizedKey;
  bool toUpper = false;
  bool refreshWhenLangChanged = true;
  FIELDS(Named("key", localizedKey), toUpper, refreshWhenLangChanged)

  // What the text's places are filled with.
  std::vector<std::string> value;

  void SetKey(std::string key);
  void UpdateLocalizedText();

  void Awake() override { UpdateLocalizedText(); }
  void OnFieldChanged() override { UpdateLocalizedText(); }
};

}  // namespace game
