/*
 * Builds a phrase from the key, the values and the upper-case flag, then hands it to the elements
 * on the same object. Changing the key through SetKey refreshes the text at once, but value is not
 * among the FIELDS, so whoever changes it calls UpdateLocalizedText afterwards.
 */
#include "game/config/language/LocalizedText.h"

#include "engine/core/Utf8.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"

namespace game {

namespace {

// Until the first download the game's own texts are all there are.
Phrase Find(const std::string& key) {
  const bool isOnlyBuiltIn = !LanguageHelper::TextIsExist(key) && LanguageHelper::KeyExists(key);
  return isOnlyBuiltIn ? LanguageHelper::LocalText(key) : LanguageHelper::Text(key);
}

std::string Read(const std::string& key, const std::vector<std::string>& value) {
  if (value.empty()) return Find(key);
  return LanguageHelper::Fill(Find(key), std::vector<LanguageHelper::Argument>(value.begin(), value.end()));
}

}  // namespace

WIDGET(LocalizedText)

void LocalizedText::SetKey(std::string key) {
  localizedKey = std::move(key);
  UpdateLocalizedText();
}

void LocalizedText::UpdateLocalizedText() {
  // Without a key the element keeps the text it has.
  if (localizedKey.empty()) return;
  // Captures copies, so the function doesn't depend on this component. Upper case comes after
  // filling and so covers the values too.
  Phrase text = Phrase::Of([key = localizedKey, value = value, toUpper = toUpper] {
    return toUpper ? UpperCase(Read(key, value)) : Read(key, value);
  });
  if (!refreshWhenLangChanged) text = Phrase::Markup(text);
  // A Text takes the phrase alone; the others may share it, hence the copies.
  if (Text* label = object->Get<Text>()) return label->Set(std::move(text));
  if (Button* button = object->Get<Button>()) button->text = text;
  if (Toggle* toggle = object->Get<Toggle>()) toggle->text = text;
  if (InputField* field = object->Get<InputField>()) field->placeholder = text;
}

}  // namespace game
