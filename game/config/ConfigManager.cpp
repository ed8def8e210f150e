#include "game/config/ConfigManager.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/account/sdk/LoginHelper.h"

namespace game {

namespace {

using Endpoints = ConfigManager::EnvironmentConfig;

struct ConfigFile {
  std::string preIpWsUrl, preChatWsUrl;
  std::optional<std::string> supportTermsUrl, supportPrivacyUrl;
  Endpoints test, official, ios, other;
  FIELDS(preIpWsUrl, preChatWsUrl, supportTermsUrl, supportPrivacyUrl, Named("VANTOR_EDITOR", test),
         Named("ANDROID_OFFICIAL", official), Named("IOS_OFFICIAL", ios), other)
};

struct Environments {
  ConfigFile file;
  Endpoints* current = &file.official;
  bool isLoaded = false;
};

Environments& Loaded() {
  auto& all = Run::Get<Environments>();
  if (all.isLoaded) return all;
  const std::optional<std::string> text = Files::BuiltIn("Config.json");
  const std::string error = text ? FromJson(*text, all.file, "Config.json") : "Config file not found!";
  if (!error.empty()) LogError("{}", error);
  all.isLoaded = error.empty();
  return all;
}

}  // namespace

ConfigManager::EnvironmentConfig& ConfigManager::CurrentConfig() { return *Loaded().current; }
const std::string& ConfigManager::PreIpWsUrl() { return Loaded().file.preIpWsUrl; }
std::string ConfigManager::SupportTermsPage() { return Loaded().file.supportTermsUrl.value_or(TermsPage()); }
std::string ConfigManager::SupportPrivacyPage() {
  return Loaded().file.supportPrivacyUrl.value_or(PrivacyPage());
}

ConfigManager::EnvironmentConfig ConfigManager::GetEnvByType(ConfigType type) {
  const ConfigFile& file = Loaded().file;
  switch (type) {
    case ConfigType::Test:
      return file.other;
    case ConfigType::Official:
      return file.official;
    case ConfigType::PreRelease: {
      Endpoints set;
      set.chatWsSuffix = file.official.chatWsSuffix;
      set.chatWsUrl = file.official.chatWsUrl;
      set.baseUrl = file.official.baseUrl;
      set.offlineNotifyUrl = file.official.offlineNotifyUrl;
      set.ipWsUrl = file.preIpWsUrl;
      return set;
    }
  }
  return file.test;
}

void ConfigManager::SetEnv(ConfigType type) {
  Environments& all = Loaded();
  std::string name = std::to_string(int(type));
  switch (type) {
    case ConfigType::Test:
      all.current = &all.file.test;
      name = "Test";
      break;
    case ConfigType::Official:
      all.current = &all.file.official;
      name = "Official";
      ClearData();
      break;
    case ConfigType::PreRelease:
      all.current = &all.file.official;
      all.current->ipWsUrl = all.file.preIpWsUrl;
      name = "PreRelease";
      ClearData();
      break;
  }
  auto& settings = Run::Get<SettingsStore>();
  settings.SetString("IpWsUrl", all.current->ipWsUrl);
  settings.SetString("IpOnlineUrl", all.current->baseUrl);
  settings.SetString("IpChatUrl", all.current->chatWsUrl);
  settings.SetString("IpChatSuffix", all.current->chatWsSuffix);
  settings.SetString("ConfigType", name);
}

void ConfigManager::ClearData() {
  LoginHelper::DeleteUserInfo();
  LoginHelper::DeleteGuestUserInfo();
  auto& settings = Run::Get<SettingsStore>();
  settings.DeleteAll();
  settings.Save();
}

}  // namespace game
