/*
 * Lets the player choose one of a few values from a shared list. OptionDialog draws the names and
 * handles the tap: the subclass applies the value in Choose, the list is drawn again, and then the
 * caller's action hears the index. The dialog keeps no chosen index; each cell asks Chosen, which
 * reads the setting itself. So Choose must have changed the setting by the time it returns.
 */
#include "game/account/login/OptionDialogs.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/tasks/UpDataTaskButtonInfo.h"

namespace game {

VIEW(LanguageDialog, UI::Dialog)
VIEW(QualitySettingDialog, UI::Dialog)
VIEW(EnvSettingDialog, UI::Dialog)

namespace {

constexpr std::string_view kEnvSetting = "EnvSetting";

// In the order of CustomPerformanceLevel.
std::vector<Phrase> TierNames() {
  return {LanguageHelper::Text("quality_low"), LanguageHelper::Text("quality_medium"),
          LanguageHelper::Text("quality_high"), LanguageHelper::Text("quality_veryhigh")};
}

int Tier() { return static_cast<int>(Run::Get<VantorQualitySettings>().CurrentLevel()); }

}  // namespace

void OptionDialog::ShowStart() {
  const std::vector<Phrase> names = Names();
  // names is copied into the lambda, because cells are drawn again by Refresh after ShowStart has
  // returned.
  options->Show(static_cast<int>(names.size()), [this, names](int index, Object& cell) {
    EditorOption& option = *cell.Get<EditorOption>();
    const bool isChosen = index == Chosen();
    option.button->text = names[static_cast<size_t>(index)];
    option.SetOptionState(isChosen);
    option.SetClickEvent([this, index] { OnClickIndex(index); });
  });
}

void OptionDialog::OnClickIndex(int index) {
  // A tap on the present choice neither applies it again nor calls the action.
  if (index == Chosen()) return;
  Choose(index);
  options->Refresh();
  // The action may be empty, as it is for the language, and calling an empty std::function throws.
  if (dialogContext) dialogContext(index);
}

// --- The language ---

std::vector<Phrase> LanguageDialog::Names() const {
  std::vector<Phrase> names;
  for (const LanguageConf& language : LanguageManager::LanguageList()) names.emplace_back(language.name);
  return names;
}

int LanguageDialog::Chosen() const {
  // A language that isn't in the list gives the end: with five languages that is index 5, which
  // marks no cell.
  const auto& all = LanguageManager::LanguageList();
  return static_cast<int>(std::ranges::find(all, LanguageManager::CurrentLang(), &LanguageConf::code) -
                          all.begin());
}

void LanguageDialog::Choose(int index) {
  LanguageManager::SelectLang(LanguageManager::LanguageList().at(static_cast<size_t>(index)).code);
  // Comes after the switch, so that listeners already find the new language in place.
  Publish(UpDataTaskButtonInfo{});
}

void LanguageDialog::OnClickIndex(int index) {
  OptionDialog::OnClickIndex(index);
  Close();
}

// --- The picture ---

Phrase QualitySettingDialog::CurrentName() {
  // A level below zero has no name and must be caught before the cast to size_t. In the list it
  // marks no cell.
  return Tier() < 0 ? LanguageHelper::Text("quality_unset") : TierNames().at(static_cast<size_t>(Tier()));
}

std::vector<Phrase> QualitySettingDialog::Names() const { return TierNames(); }
int QualitySettingDialog::Chosen() const { return Tier(); }

void QualitySettingDialog::Choose(int index) {
  // The index is the level's number, so a new level needs its name at the same place in TierNames.
  Run::Get<VantorQualitySettings>().SetQualityLevel(CustomPerformanceLevel(index));
}

// --- Day and night ---

EnvState EnvSettingDialog::GetEnvState() { return EnvState(Run::Get<SettingsStore>().GetInt(kEnvSetting)); }

// In the order of EnvState, whose number is what gets stored: index 0 is All, 1 is OnlyDay.
std::vector<Phrase> EnvSettingDialog::Names() const {
  return {LanguageHelper::Text("setting_day_all"), LanguageHelper::Text("setting_day_only")};
}

void EnvSettingDialog::Choose(int index) {
  Run::Get<SettingsStore>().SetInt(kEnvSetting, index);
  // The stored number alone wouldn't change the running scene, so the weather is switched here as
  // well: 1 turns to noon, 0 ends that.
  if (EnvState(index) == EnvState::OnlyDay)
    GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType::Noon);
  else
    GameManager::WeatherModule().CloseSwitchWeather();
}

}  // namespace game
