/*
 * Reads the server addresses from the built-in Config.json and keeps track of which set is in use.
 * All access goes through KnownEnvironments, which loads the file on first need and holds it for
 * the run. SetEnv switches the set and stores the choice by name, and UseStoredEnv takes it up
 * again in a later run. Changes to the current set are made in the loaded copy, not in the file.
 */
#include "game/config/ConfigManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/account/sdk/LoginHelper.h"

namespace game {

namespace {

using Endpoints = ConfigManager::EnvironmentConfig;

// The game doesn't use `preChatWsUrl` and `ios`, but such a file may have them.
struct ConfigFile {
  std::string preIpWsUrl, preChatWsUrl;
  // Optional, so that a file without them can be told from one that names them, and the pages
  // below can fall back.
  std::optional<std::string> supportTermsUrl, supportPrivacyUrl, testUsersUrl;
  Endpoints test, official, ios, other;
  FIELDS(preIpWsUrl, preChatWsUrl, supportTermsUrl, supportPrivacyUrl, testUsersUrl,
         Named("VANTOR_EDITOR", test), Named("ANDROID_OFFICIAL", official), Named("IOS_OFFICIAL", ios), other)
};

struct Environments {
  ConfigFile file;
  // Points into `file` of the same object. A copy of Environments would still point into the
  // original.
  Endpoints* current = &file.official;
  bool isLoaded = false;
};

// After a failure isLoaded stays false, so the next call logs and tries again, and meanwhile
// callers get whatever `file` holds.
Environments& KnownEnvironments() {
  auto& all = Run::Get<Environments>();
  if (all.isLoaded) return all;
  const std::optional<std::string> text = Files::BuiltIn("Config.json");
  const std::string error = text ? FromJson(*text, all.file, "Config.json") : "Config file not found!";
  if (!error.empty()) LogError("{}", error);
  all.isLoaded = error.empty();
  return all;
}

void Use(ConfigType type) {
  Environments& all = KnownEnvironments();
  if (type == ConfigType::Test) all.current = &all.file.test;
  if (type == ConfigType::Official || type == ConfigType::PreRelease) all.current = &all.file.official;
  // `current` is the official set here, so this overwrites the loaded official address itself.
  if (type == ConfigType::PreRelease) all.current->ipWsUrl = all.file.preIpWsUrl;
}

}  // namespace

ConfigManager::EnvironmentConfig& ConfigManager::CurrentConfig() { return *KnownEnvironments().current; }
const std::string& ConfigManager::PreIpWsUrl() { return KnownEnvironments().file.preIpWsUrl; }
std::string ConfigManager::SupportTermsPage() {
  // Without an address of its own, the page follows the base address of the current set.
  return KnownEnvironments().file.supportTermsUrl.value_or(TermsPage());
}
std::string ConfigManager::SupportPrivacyPage() {
  return KnownEnvironments().file.supportPrivacyUrl.value_or(PrivacyPage());
}
std::string ConfigManager::TestUsersUrl() { return KnownEnvironments().file.testUsersUrl.value_or(""); }

ConfigManager::EnvironmentConfig ConfigManager::GetEnvByType(ConfigType type) {
  const ConfigFile& file = KnownEnvironments().file;
  switch (type) {
    case ConfigType::Test:
      // This is the set to offer; Use makes `test` the current one for the same type.
      return file.other;
    case ConfigType::Official:
      return file.official;
    case ConfigType::PreRelease: {
      // Builds a separate set, so that asking for it leaves the official one unchanged.
      // translateUrl, emailUrl and tag stay empty in it.
      Endpoints set;
      set.chatWsSuffix = file.official.chatWsSuffix;
      set.chatWsUrl = file.official.chatWsUrl;
      set.baseUrl = file.official.baseUrl;
      set.offlineNotifyUrl = file.official.offlineNotifyUrl;
      set.ipWsUrl = file.preIpWsUrl;
      return set;
    }
  }
  // Reached only with a value outside the enum.
  return file.test;
}

void ConfigManager::SetEnv(ConfigType type) {
  // Must come first, because ClearData deletes all settings and would take the addresses and the
  // choice stored below with it.
  if (type == ConfigType::Official || type == ConfigType::PreRelease) ClearData();
  Use(type);
  StoreAddresses();
  Run::Get<SettingsStore>().SetString("ConfigType", EnumName(type));
}

// Writes the current set, so SetEnv calls it only after Use.
void ConfigManager::StoreAddresses() {
  const Endpoints& current = CurrentConfig();
  auto& settings = Run::Get<SettingsStore>();
  settings.SetString("IpWsUrl", current.ipWsUrl);
  settings.SetString("IpOnlineUrl", current.baseUrl);
  settings.SetString("IpChatUrl", current.chatWsUrl);
  settings.SetString("IpChatSuffix", current.chatWsSuffix);
}

bool ConfigManager::UseStoredEnv() {
  const std::string stored = Run::Get<SettingsStore>().GetString("ConfigType");
  // A new environment has to be added here too, or its stored name isn't recognised. The names
  // come from the enum, so renaming a value makes an earlier choice unknown.
  for (const ConfigType type : {ConfigType::Test, ConfigType::Official, ConfigType::PreRelease}) {
    if (stored != EnumName(type)) continue;
    Use(type);
    return true;
  }
  return false;
}

void ConfigManager::ClearData() {
  LoginHelper::DeleteUserInfo();
  LoginHelper::DeleteGuestUserInfo();
  auto& settings = Run::Get<SettingsStore>();
  settings.DeleteAll();
  settings.Save();
}

}  // namespace game
