#include "game/config/LocalizedText.h"

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "game/config/LanguageHelper.h"
#include "game/config/LanguageManager.h"

namespace game {

WIDGET(LocalizedText)

void LocalizedText::Awake() {
  UpdateLocalizedText();
  subscriptions_ +=
      LanguageManager::OnLanguageChanged().Subscribe([this](const std::string&) { UpdateLocalizedText(); });
}

void LocalizedText::SetKey(std::string key) {
  localizedKey = std::move(key);
  UpdateLocalizedText();
}

void LocalizedText::UpdateLocalizedText() {
  if (localizedKey.empty()) return;
  std::vector<std::string> places = value;
  places.resize(4);
  std::string text = value.empty()
                         ? LanguageHelper::Text(localizedKey)
                         : LanguageHelper::Format(localizedKey, places[0], places[1], places[2], places[3]);
  if (toUpper) {
    for (char& sign : text) sign = sign >= 'a' && sign <= 'z' ? char(sign - 32) : sign;
  }
  if (Text* label = object->Get<Text>()) return label->Set(text);
  if (Button* button = object->Get<Button>()) button->text = text;
  if (Toggle* toggle = object->Get<Toggle>()) toggle->text = text;
  if (InputField* field = object->Get<InputField>()) field->placeholder = text;
}

}  // namespace game
