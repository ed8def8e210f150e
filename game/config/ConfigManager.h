// The addresses of the servers, in a set for each environment.
#pragma once
#include <string>

#include "engine/core/Fields.h"

namespace game {

enum class ConfigType { Test = 1, Official, PreRelease };

class ConfigManager {
 public:
  struct EnvironmentConfig {
    std::string chatWsSuffix, translateUrl, chatWsUrl, baseUrl, ipWsUrl, emailUrl, offlineNotifyUrl, tag;
    FIELDS(chatWsSuffix, translateUrl, chatWsUrl, baseUrl, ipWsUrl, emailUrl, offlineNotifyUrl, tag)
  };

  // The live environment, unless SetEnv chose another. All changes hold until the end of the run.
  static EnvironmentConfig& CurrentConfig();
  // The addresses to offer for an environment. For Test, the file has a set of its own, called "other".
  static EnvironmentConfig GetEnvByType(ConfigType type);

  // Web pages for people to read.
  static std::string TermsPage() { return CurrentConfig().baseUrl + "/terms"; }
  static std::string PrivacyPage() { return CurrentConfig().baseUrl + "/privacy"; }
  // The pages that the settings lead to: the same ones, unless the build names others.
  static std::string SupportTermsPage();
  static std::string SupportPrivacyPage();

  // A list of accounts for those who test; "" when the build names none.
  static std::string TestUsersUrl();

  // Keeps those that are in use, for the dialog that changes them.
  static void StoreAddresses();

  // The game server of the pre-release environment.
  static const std::string& PreIpWsUrl();
  static void SetIpWsUrl(std::string address) { CurrentConfig().ipWsUrl = std::move(address); }

  // For developers; the game has to start anew afterwards. Official and PreRelease sign the player out and
  // forget all settings. PreRelease gives its game server to the live environment: until the next start,
  // Official has it too.
  static void SetEnv(ConfigType type);
  // Goes on with the environment that an earlier run has chosen. False when there was none.
  static bool UseStoredEnv();
  static void ClearData();
};

}  // namespace game
