/*
 * Looks up the text of a widget's key, fills in its arguments and writes the result into the
 * controls on the same object. Awake and SetKey both end in UpdateLocalizedText, and a language
 * change leads there too when refreshWhenLangChanged is set.
 */
#include "game/config/LocalizedText.h"

#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "game/config/LanguageHelper.h"
#include "game/config/LanguageManager.h"

namespace game {

namespace {

// Without arguments the text is taken as it is, so braces in it need no doubling. When filling
// fails, the built-in text of the same key is filled instead.
std::string Read(const std::string& key, const std::vector<std::string>& value) {
  if (value.empty()) return LanguageHelper::Text(key);
  const std::vector<LanguageHelper::Argument> arguments(value.begin(), value.end());
  std::string text;
  Guard([&] { text = LanguageHelper::Fill(LanguageHelper::Text(key), arguments); },
        [&](const Failure& failure) {
          LogInfo("LanguageHelper error:{0}", failure);
          text = LanguageHelper::Fill(LanguageHelper::LocalText(key), arguments);
        });
  return text;
}

}  // namespace

WIDGET(LocalizedText)

void LocalizedText::Awake() {
  UpdateLocalizedText();
  if (refreshWhenLangChanged)
    subscriptions_ +=
        LanguageManager::OnLanguageChanged().Subscribe([this](const std::string&) { UpdateLocalizedText(); });
}

void LocalizedText::SetKey(std::string key) {
  localizedKey = std::move(key);
  UpdateLocalizedText();
}

void LocalizedText::UpdateLocalizedText() {
  if (localizedKey.empty()) return;
  std::string text = Read(localizedKey, value);
  if (toUpper) text = UpperCase(text);
  // A Text takes the string and ends the search. Otherwise the other three are tried in turn, and
  // an input field gets it as its placeholder.
  if (Text* label = object->Get<Text>()) return label->Set(std::move(text));
  if (Button* button = object->Get<Button>()) button->text = text;
  if (Toggle* toggle = object->Get<Toggle>()) toggle->text = text;
  if (InputField* field = object->Get<InputField>()) field->placeholder = text;
}

}  // namespace game
