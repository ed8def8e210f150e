// Keeps named configuration files at the versions that the server lists: what is older is fetched anew.
#pragma once
#include <functional>
#include <optional>
#include <set>

#include "engine/core/Fields.h"
#include "engine/core/Signal.h"
#include "engine/core/Task.h"

namespace game {

struct ConfigVersion {
  std::string modelName;
  int latestVersion = 0;
  int minVersion = 0;
  std::string downloadUrl;
  int urlType = 0;
  int priority = 0;  // the highest is asked for first
  FIELDS(modelName, latestVersion, minVersion, downloadUrl, urlType, priority)
};
struct ConfigVersions {
  std::vector<ConfigVersion> data;
  std::optional<std::string> controllerVersion;
  FIELDS(data, controllerVersion)
};

// From "ConfigSettings.json", where the game ships with one.
struct ConfigSettings {
  bool debugMode = false;
  std::string configVersionUrl, debugConfigVersionUrl;  // see HttpConfigUpdateMode
  std::string downloadSavePath = "ConfigFiles";         // in the data folder
  FIELDS(debugMode, configVersionUrl, debugConfigVersionUrl, downloadSavePath)

  static const ConfigSettings& GetDefaultSettings();
  const std::string& VersionUrl() const { return debugMode ? debugConfigVersionUrl : configVersionUrl; }
};

class Configurator {
 public:
  // Calls onSuccess with what the address gives, or never.
  using HttpRequestHandler =
      std::function<void(std::string url, std::function<void(const std::string& body)> onSuccess)>;
  HttpRequestHandler onHttpRequestContent;

  // Brings everything up to the server's list. A file that doesn't arrive keeps the sync open.
  void HandleConfigVersions(ConfigVersions pushed);
  bool IsAllSyncDone() const { return isAllSyncDone_; }
  engine::Signal<const std::string&> onConfigUpdated;                     // this one is up to date
  engine::Signal<const std::vector<std::string>&> onNotifySeverReceived;  // these are, after each was told
  engine::Signal<> onAllSyncDone;

  // The version of the file here, when the server lists it and has no newer one.
  std::optional<int> NewestVersion(std::string_view modelName);
  // The file's text, whatever its version.
  std::optional<std::string> LoadFileContent(std::string_view modelName) const;
  // The same, read by another thread.
  engine::Task<std::optional<std::string>> LoadFileContentAsync(std::string modelName,
                                                                std::stop_token stop) const;
  // Asked for "localConfig_" and the name of a model that has no file.
  std::function<std::optional<std::string>(const std::string& name)> assetFileLoader;
  // The file here is of no use: the next sync fetches it again.
  void Discard(std::string_view modelName);

 private:
  ConfigVersions& Local();
  std::optional<std::string> LoadAsset(std::string_view modelName) const;
  void OnRequestConfigContentSuccess(const ConfigVersion& version, const std::string& body);
  void AddConfigFinish(const std::vector<std::string>& names);

  ConfigVersions pushed_;
  std::optional<ConfigVersions> local_;  // as in the file, and what has arrived since
  std::set<std::string> needSyncConfigs_;
  bool isAllSyncDone_ = false;
};

}  // namespace game
