/*
 * Decides which language is current and keeps the two tables of texts in a State that lives in
 * Run. The tables are read on first use by Loaded, English first and then the current language
 * over it. SelectLang and LoadLanguageByFile read texts anew, then tell the phrases and last the
 * subscribers, so both find the new texts in place. Choosing the language itself needs no tables,
 * which lets Loaded ask CurrentLang while it is still reading.
 */
#include "game/config/language/LanguageManager.h"

#include <cstdlib>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"
#include "engine/core/Phrase.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguagePack.h"
#include "game/shell/PlatformAPI.h"

namespace game {

namespace {

constexpr std::string_view kDefault = "en";
constexpr std::string_view kStored = "language_option";
// The order matters: GetLanIndex and GetLanByIndex count positions here, so "es" is 2. Add new
// codes at the end, or the existing numbers shift.
constexpr std::string_view kLanguages[] = {"en", "es", "fr", "pt", "ru", "de", "kr", "tw", "zh", "jp"};

struct State {
  std::string current;  // empty until it is asked for
  bool isLoaded = false;
  LanguageManager::Texts packs, builtIn;
  // Keys of the language that was read last, plus those added later; builtIn can hold more, from
  // English.
  std::vector<std::string> currentKeys;
  std::vector<LanguageConf> list;
  Signal<const std::string&> onChanged;
};

std::string BuiltInFile(std::string_view code) { return fmt::format("Languages/General/{}.json", code); }
bool HasTexts(std::string_view code) { return Files::BuiltIn(BuiltInFile(code)).has_value(); }

// The nearest one that the game can speak.
std::string DeviceLanguage() {
  std::string_view locale;  // such as "zh_TW.UTF-8"
  // The first variable that is set and not empty wins.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(variable); locale.empty() && value) locale = value;
  // "zh_TW.UTF-8" gives "zh" here and becomes "tw" below if the game has those texts. The system's
  // "ja" and "ko" are "jp" and "kr" in this game. A locale such as "C" matches no code and ends as
  // "en".
  std::string_view code = locale.substr(0, 2);
  if (code == "ja") code = "jp";
  if (code == "ko") code = "kr";
  if ((locale.starts_with("zh_TW") || locale.starts_with("zh_HK")) && HasTexts("tw")) code = "tw";
  return std::string(LanguageManager::GetLanIndex(code) && HasTexts(code) ? code : kDefault);
}

// Writes over texts with the same key and leaves the others, which is how a language lies on top
// of English. With replaceKeys the list of keys starts afresh; without it, new keys are appended
// once.
void Merge(State& state, std::string_view json, std::string_view file, bool replaceKeys) {
  JsonValue texts;
  // Parsing comes before the clearing, so a broken file changes neither texts nor keys.
  if (const std::string error = FromJson(json, texts, file); !error.empty()) return LogWarning("{}", error);
  if (replaceKeys) state.currentKeys.clear();
  for (const auto& [key, content] : texts.Members()) {
    if (replaceKeys || std::ranges::count(state.currentKeys, key) == 0) state.currentKeys.push_back(key);
    state.builtIn[key] = content.Text();
  }
}

void LoadBuiltIn(State& state, std::string_view code) {
  const std::string file = BuiltInFile(code);
  const std::optional<std::string> text = Files::BuiltIn(file);
  text ? Merge(state, *text, file, true) : LogWarning("{} is missing", file);
}

void LoadPack(State& state, std::string_view code) {
  const std::string folder = LanguageManager::Folder();
  // An empty folder is normal before the first download, so it isn't a warning.
  if (Files::Names(folder).empty()) return LogInfo("没有语言文件");
  LogInfo("加载语言文件");
  const std::string_view file = code == "ko" ? "kr" : code == "ja" ? "jp" : code;
  if (const std::optional<std::string> pack = Files::Read(fmt::format("{}/{}.csv", folder, file)))
    ReadLanguagePack(*pack, state.packs);
  else
    LogWarning("there is no pack for the language {}", code);
}

void Load(State& state, std::string_view code) {
  LoadBuiltIn(state, code);
  LoadPack(state, code);
}

State& Loaded() {
  auto& state = Run::Get<State>();
  // Marks the state as loaded before reading, so missing files don't cause another attempt at each
  // lookup.
  if (std::exchange(state.isLoaded, true)) return state;
  // English must come first, since the later language overwrites it; keys that the current
  // language lacks then keep their English text.
  Load(state, kDefault);
  if (const std::string& code = LanguageManager::CurrentLang(); code != kDefault) Load(state, code);
  return state;
}

}  // namespace

// The answer is cached in the state. A language taken from the device isn't written to the
// settings, so it is determined again in the next run until the player chooses one.
const std::string& LanguageManager::CurrentLang() {
  std::string& current = Run::Get<State>().current;
  if (current.empty()) current = Run::Get<SettingsStore>().GetString(kStored);
  if (current.empty()) current = DeviceLanguage();
  return current;
}

void LanguageManager::SelectLang(const std::string& code) {
  // Makes sure the first load is behind us. Otherwise a later lookup would start it and read
  // English over the language chosen here.
  State& state = Loaded();
  if (code == CurrentLang()) return;
  state.current = code;
  Run::Get<SettingsStore>().SetString(kStored, code);
  Run::Get<PlatformAPI>().SetLanguage(code);
  Load(state, code);
  // Comes after the loading, because phrases read the tables again, and before Raise, so
  // subscribers meet phrases that are already up to date.
  Phrase::LanguageChanged();
  state.onChanged.Raise(code);
}

Signal<const std::string&>& LanguageManager::OnLanguageChanged() { return Run::Get<State>().onChanged; }

// Clearing the flag makes Loaded read the files again. The signal is raised although the code is
// the same, so subscribers such as LocalizedText show the new texts.
void LanguageManager::LoadLanguageByFile() {
  auto& state = Run::Get<State>();
  state.isLoaded = false;
  Loaded();
  Phrase::LanguageChanged();
  state.onChanged.Raise(CurrentLang());
}

std::string LanguageManager::Folder() { return ConfigModule::Folder() + "/Languages"; }

const std::vector<LanguageConf>& LanguageManager::LanguageList() { return Run::Get<State>().list; }

// Reads into a local manifest first, so a missing or broken file leaves the former list as it was.
void LanguageManager::InitLanguageList() {
  const std::string path = Folder() + "/manifest.json";
  const std::optional<std::string> text = Files::Read(path);
  if (!text) return LogError("File not found at path: {}", path);
  LanguageConfList manifest;
  if (const std::string error = FromJson(*text, manifest, path); !error.empty()) return LogError("{}", error);
  Run::Get<State>().list = std::move(manifest.languages);
}

std::span<const std::string_view> LanguageManager::ConfigLanguage() { return kLanguages; }

// The result also works as a condition, since 0 means unknown; DeviceLanguage uses it that way.
int LanguageManager::GetLanIndex(std::string_view code) {
  const auto* found = std::find(std::begin(kLanguages), std::end(kLanguages), code);
  return found == std::end(kLanguages) ? 0 : int(found - kLanguages) + 1;
}

std::string_view LanguageManager::GetLanByIndex(int index) {
  return index >= 1 && size_t(index) <= std::size(kLanguages) ? kLanguages[index - 1] : std::string_view();
}

std::string_view LanguageManager::GetDisplayLang(std::string_view code) { return NameOfLanguage(code); }

const LanguageManager::Texts& LanguageManager::LanguageDic() { return Loaded().packs; }
const LanguageManager::Texts& LanguageManager::BuiltInTexts() { return Loaded().builtIn; }
std::vector<std::string> LanguageManager::GetAllKeys() { return Loaded().currentKeys; }

std::optional<std::string> LanguageManager::KeyExists(const std::string& key) {
  const auto found = BuiltInTexts().find(key);
  // An empty text is treated as missing, as in LanguageHelper's lookups.
  return found == BuiltInTexts().end() || found->second.empty() ? std::nullopt : std::optional(found->second);
}

void LanguageManager::AddressableLanguageRootNode(std::string_view json) {
  // Loaded runs first, so a first load can't come later and write over the added texts. Phrases
  // are told of the change, but OnLanguageChanged isn't raised.
  Merge(Loaded(), json, "texts", false);
  Phrase::LanguageChanged();
}

}  // namespace game
