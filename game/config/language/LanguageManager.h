// The languages of the game, and the texts of the current one. Views ask LanguageHelper.
//
// There are two tables: the texts that ship with the game, for what is shown before anything else is there,
// and the packs that are downloaded. Each holds the English texts below those of the current language.
#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Signal.h"
#include "game/config/records/LanguageConf.h"

namespace game {

class LanguageManager {
 public:
  using Texts = std::unordered_map<std::string, std::string>;

  // What the player chose, else the device's language, else "en".
  static const std::string& CurrentLang();
  // Switches at once and remembers the choice.
  static void SelectLang(const std::string& code);
  // With the code of the new language, when all its texts are there.
  static engine::Signal<const std::string&>& OnLanguageChanged();

  // Loads the current language again: there is a new pack.
  static void LoadLanguageByFile();
  // Where the packs are: "manifest.json", and for each language a file such as "en.csv".
  static std::string Folder();

  // The languages that the player can choose from, after InitLanguageList has read the manifest.
  static const std::vector<LanguageConf>& LanguageList();
  static void InitLanguageList();

  // The codes that the game knows. Their positions count from 1; 0 and "" stand for none.
  static std::span<const std::string_view> ConfigLanguage();
  static int GetLanIndex(std::string_view code);
  static std::string_view GetLanByIndex(int index);
  // "Français" for "fr"; also for languages that the game doesn't have yet. Else "".
  static std::string_view GetDisplayLang(std::string_view code);

  static const Texts& LanguageDic();             // from the packs
  static const Texts& BuiltInTexts();            // from the game
  static std::vector<std::string> GetAllKeys();  // of the game's own texts in the current language
  // One of the game's own texts; nothing when it is missing or empty.
  static std::optional<std::string> KeyExists(const std::string& key);
  // Adds the members of a JSON object to the game's own texts, until they are loaded again.
  static void AddressableLanguageRootNode(std::string_view json);
};

}  // namespace game
