/*
 * Compares the server's list of versions with the files on this device, requests the stale ones
 * and stores what arrives. HandleConfigVersions reports current files at once; the others follow
 * through OnRequestConfigContentSuccess as replies come in. Both ways end in AddConfigFinish,
 * which strikes names off needSyncConfigs_ and closes the sync when none is left. Reading is
 * independent of this: it takes the stored file, or else asks assetFileLoader.
 */
#include "game/config/update/Configurator.h"

#include <future>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace game {

namespace {

struct ShippedSettings : ConfigSettings {
  ShippedSettings() {
    constexpr const char* kFile = "ConfigSettings.json";
    // Without the file, "{}" is parsed and the defaults of ConfigSettings stay.
    const std::string error = FromJson<ConfigSettings>(Files::BuiltIn(kFile).value_or("{}"), *this, kFile);
    if (!error.empty()) LogError("{}", error);
  }
};

std::string Folder() {
  return Files::DataFolder() + "/" + ConfigSettings::GetDefaultSettings().downloadSavePath;
}
std::string ConfigVersionsFile() { return Folder() + "/config_versions"; }

// The pointer leads into the vector, so it holds only until an entry is added or removed.
template <class Versions>
auto FindVersion(Versions& versions, std::string_view modelName) {
  auto found = std::find_if(versions.data.begin(), versions.data.end(),
                            [&](const ConfigVersion& version) { return version.modelName == modelName; });
  return found == versions.data.end() ? nullptr : &*found;
}

}  // namespace

const ConfigSettings& ConfigSettings::GetDefaultSettings() { return Run::Get<ShippedSettings>(); }

void Configurator::HandleConfigVersions(ConfigVersions pushed) {
  isAllSyncDone_ = false;
  std::stable_sort(pushed.data.begin(), pushed.data.end(),
                   [](const ConfigVersion& a, const ConfigVersion& b) { return a.priority > b.priority; });
  pushed_ = std::move(pushed);
  needSyncConfigs_.clear();
  // Up-to-date names go in as well; AddConfigFinish takes them out again below.
  for (const ConfigVersion& version : pushed_.data) needSyncConfigs_.insert(version.modelName);

  std::vector<std::string> upToDate;
  // Copies, because a handler or subscriber may bring in another list and so replace pushed_.
  std::vector<ConfigVersion> stale;
  for (const ConfigVersion& version : pushed_.data) {
    if (NewestVersion(version.modelName))
      upToDate.push_back(version.modelName);
    else
      stale.push_back(version);
  }
  if (onHttpRequestContent)
    for (const ConfigVersion& version : stale)
      onHttpRequestContent(version.downloadUrl, [this, version](const std::string& body) {
        OnRequestConfigContentSuccess(version, body);
      });
  AddConfigFinish(upToDate);
}

std::optional<int> Configurator::NewestVersion(std::string_view modelName) {
  const ConfigVersion* server = FindVersion(pushed_, modelName);
  if (!server) return std::nullopt;
  const ConfigVersion* local = FindVersion(Local(), modelName);
  // A file without a record counts as version 0. With 7 on the server, a local 5 gives nothing,
  // while 7 or 8 is returned.
  const int version = local ? local->latestVersion : 0;
  return version >= server->latestVersion ? std::optional(version) : std::nullopt;
}

std::optional<std::string> Configurator::LoadFileContent(std::string_view modelName) const {
  // A name that leads out of the folder gets no path and falls through to the asset.
  const std::optional<std::string> path = Files::Inside(Folder(), modelName);
  return path && Files::Exists(*path) ? Files::Read(*path) : LoadAsset(modelName);
}

Task<std::optional<std::string>> Configurator::LoadFileContentAsync(std::string modelName,
                                                                    std::stop_token stop) const {
  const std::optional<std::string> path = Files::Inside(Folder(), modelName);
  if (!path || !Files::Exists(*path)) co_return LoadAsset(modelName);
  // Polled once a frame. If the coroutine ends early, the future's destructor still waits for the
  // read to finish.
  auto content = std::async(std::launch::async, Files::Read, *path);
  while (content.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await NextFrame(stop);
  co_return content.get();
}

std::optional<std::string> Configurator::LoadAsset(std::string_view modelName) const {
  return assetFileLoader ? assetFileLoader(fmt::format("localConfig_{}", modelName)) : std::nullopt;
}

void Configurator::Discard(std::string_view modelName) {
  // Only the record goes. The file stays and can still be loaded until a new one overwrites it.
  if (std::erase_if(Local().data,
                    [&](const ConfigVersion& version) { return version.modelName == modelName; }))
    Files::Write(ConfigVersionsFile(), ToJson(Local()));
}

ConfigVersions& Configurator::Local() {
  if (local_) return *local_;
  // Filled before reading, so a missing or damaged file is tried just once.
  local_.emplace();
  if (const std::optional<std::string> text = Files::Read(ConfigVersionsFile()); text && !text->empty())
    if (const std::string error = FromJson(*text, *local_, ConfigVersionsFile()); !error.empty())
      LogError("Failed to load config versions: {}", error);
  return *local_;
}

void Configurator::OnRequestConfigContentSuccess(const ConfigVersion& version, const std::string& body) {
  // A later list may ask for another version meanwhile.
  const ConfigVersion* asked = FindVersion(pushed_, version.modelName);
  // A reply for version 5 is dropped when the list now asks for 6, or no longer names the
  // configuration.
  if (body.empty() || !asked || asked->latestVersion != version.latestVersion) return;
  const std::optional<std::string> path = Files::Inside(Folder(), version.modelName);
  if (!path) return LogError("\"{}\" is no name for a configuration", version.modelName);
  // The file comes before its record: if writing fails, the old version number stays and the sync
  // remains open.
  if (!Files::Write(*path, body)) return;

  ConfigVersion* local = FindVersion(Local(), version.modelName);
  if (!local) local = &Local().data.emplace_back();
  local->modelName = version.modelName;
  local->latestVersion = version.latestVersion;
  local->minVersion = version.minVersion;
  local->downloadUrl = version.downloadUrl;
  AddConfigFinish({version.modelName});
}

void Configurator::AddConfigFinish(const std::vector<std::string>& names) {
  if (names.empty()) return;
  for (const std::string& name : names) {
    // Raised while the name still counts as pending, so the sync can't be reported done before
    // subscribers such as ConfigLoader have dropped their old copy.
    onConfigUpdated.Raise(name);
    needSyncConfigs_.erase(name);
  }
  onNotifySeverReceived.Raise(names);
  if (!needSyncConfigs_.empty())
    return LogInfo("remaining config to synchronize: {}", fmt::join(needSyncConfigs_, ","));
  LogInfo("all config sync done!");
  // Arrivals are recorded on disk at the end of the sync. If the game quits earlier, the next run
  // may find old version numbers and fetch those files again.
  Files::Write(ConfigVersionsFile(), ToJson(Local()));
  // Set before the signal, so that subscribers who ask IsAllSyncDone get true.
  isAllSyncDone_ = true;
  onAllSyncDone.Raise();
}

}  // namespace game
