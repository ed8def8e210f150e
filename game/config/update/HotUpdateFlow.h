// What is downloaded when, and who is asked: at the start, and when a mini-game is opened.
#pragma once
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "game/config/update/AssetVersionManager.h"

namespace game {

enum class DownloadStatus { Done, SilentDone, NotDownload, Failed, Abort };

// The version that each part has reached on this device; 0 before any.
struct VersionPref {
  static constexpr std::string_view kPreDownloadKey = "pre_hot_update_version";
  static std::string KeyOf(int updateType);
  // A mini-game's key is the name of its manifest.
  static bool HasReached(std::string_view key, const AssetVersionList& list);
  static void SetReached(std::string_view key, const AssetVersionList& list);
  // Reached, and none of it has been lost since.
  static Task<bool> IsUpToDate(std::string key, AssetVersionList list, std::stop_token stop);
};

// The flow's ways to the player and to the statistics.
struct HotUpdateContext {
  int64_t maxAutoDownloadSize = 0;  // bytes that need no consent
  int64_t silentDownloadSize = 0;   // and no progress bar
  std::function<void(int64_t downloaded, int64_t total, int64_t speed)> onDownloadUpdate;
  std::function<Task<bool>(int64_t bytes, std::stop_token)> downloadConfirm;
  // Ends when the player wants to try again.
  std::function<Task<>(DownloadError, std::stop_token)> handleFailFlow;
  std::function<void(std::string_view event, std::string_view ext)> analyticsEvent;
};

class HotUpdateFlow {
 public:
  explicit HotUpdateFlow(HotUpdateContext context) : context_(std::move(context)) {}

  // Ends with the required part, which is tried until it succeeds. Unless that took the player's patience,
  // the optional part follows in the background, and then the coming version.
  Task<DownloadStatus> HandleHotUpdate(AssetVersionList current, AssetVersionList coming,
                                       std::stop_token stop);

 private:
  Task<> HandleSubTask(AssetVersionList current, AssetVersionList coming, std::stop_token stop);
  Task<DownloadStatus> DownloadRequiredAssets(AssetVersionList list, std::stop_token stop);
  Task<DownloadStatus> DownloadBundles(Download batch, std::stop_token stop);
  Task<> HandlerDownloadAwaiter(Download batch, std::stop_token stop);
  Task<DownloadStatus> DownloadOtherChanges(AssetVersionList list, std::stop_token stop);
  Task<DownloadStatus> PreDownloadVersionAssets(AssetVersionList list, std::stop_token stop);
  // Manifests and bundles, once and without a word. The events tell of its start and its failure.
  Task<DownloadStatus> DownloadQuietly(AssetVersionList list, std::string_view begun, std::string_view failed,
                                       std::stop_token stop);
  void ReportManifests(std::string_view event, const AssetVersionList& list,
                       const DownloadBatch& batch) const;
  void ReportFailure(std::string_view event, const DownloadBatch& batch) const;

  const HotUpdateContext context_;
};

// The download of one mini-game's manifest.
class HotUpdateSoleFlow {
 public:
  static constexpr int MaxRetryCount = 3;
  HotUpdateSoleFlow(std::string manifest, const AssetVersionList& versions)
      : manifest_(std::move(manifest)), versions_(versions.Only(manifest_)) {}

  // Starts it, unless it is running.
  void RefreshUpdateFlow();
  bool IsRunning() const { return isRunning_; }

  Signal<int64_t, int64_t> OnDownloadUpdateEvent;  // bytes so far, and in all
  Signal<DownloadError> onEnd;

 private:
  Task<> DownloadGameChanges(std::stop_token stop);
  Task<DownloadError> HandlerDownloadAwaiter(Download batch, std::stop_token stop);

  const std::string manifest_;
  const AssetVersionList versions_;
  int retryCount_ = 0;  // left in this run
  bool isRunning_ = false;
  StopScope life_;
};

}  // namespace game
