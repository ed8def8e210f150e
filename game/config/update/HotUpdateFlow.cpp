/*
 * Brings the files of a version list to the device in order: missing manifests first, then missing
 * bundles, and last the version number in SettingsStore, so a run that breaks off earlier is taken
 * up again later. HotUpdateFlow makes the caller wait for the required part, then leaves the
 * optional part and the coming version to a detached task; the coming version is only fetched, not
 * applied. HotUpdateSoleFlow does the same work for one mini-game, with limited retries and
 * signals for whoever watches.
 */
#include "game/config/update/HotUpdateFlow.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"

namespace game {
namespace {

using enum DownloadStatus;

AssetVersionManager& Assets() { return Run::Get<AssetVersionManager>(); }
double Now() { return Run::Get<Clock>().UnscaledTime(); }

}  // namespace

std::string VersionPref::KeyOf(int updateType) { return fmt::format("hot_update_version_{}", updateType); }

bool VersionPref::HasReached(std::string_view key, const AssetVersionList& list) {
  return Run::Get<SettingsStore>().GetInt(key) >= list.assetVersion;
}

void VersionPref::SetReached(std::string_view key, const AssetVersionList& list) {
  Run::Get<SettingsStore>().SetInt(key, list.assetVersion);
}

// The files are checked only when the numbers are equal. With 7 stored, a list of version 6 is up
// to date at once, one of version 8 is not, and for version 7 IsIntact decides. HasReached would
// accept 7 without that check.
Task<bool> VersionPref::IsUpToDate(std::string key, AssetVersionList list, std::stop_token stop) {
  const int reached = Run::Get<SettingsStore>().GetInt(key);
  if (reached != list.assetVersion) co_return reached > list.assetVersion;
  co_return co_await Assets().IsIntact(std::move(list), stop);
}

// --- At the start ---

Task<DownloadStatus> HotUpdateFlow::HandleHotUpdate(AssetVersionList current, AssetVersionList coming,
                                                    std::stop_token stop) {
  if (current.offlineMode) co_return NotDownload;
  const DownloadStatus status = co_await DownloadRequiredAssets(current.Only(UpdateType::Required), stop);
  // After Done, where progress was shown, or Abort, nothing more is fetched in this run. The
  // detached task gets its own copies of the lists but still uses context_, so this object has to
  // outlive it.
  if (status == SilentDone || status == NotDownload) Forget(HandleSubTask(current, coming, stop));
  co_return status;
}

Task<> HotUpdateFlow::HandleSubTask(AssetVersionList current, AssetVersionList coming, std::stop_token stop) {
  const DownloadStatus optional = co_await DownloadOtherChanges(current.Only(UpdateType::Optional), stop);
  // Of a list that is no newer, only what the manifests here name is fetched.
  const bool isDue = coming.timestamp > current.timestamp || Assets().MissingManifests(coming)->IsEmpty();
  // Only Failed holds this back. An optional part that ended in Abort, for want of a local
  // network, doesn't.
  if (optional != Failed && isDue) co_await PreDownloadVersionAssets(coming, stop);
}

Task<DownloadStatus> HotUpdateFlow::DownloadRequiredAssets(AssetVersionList list, std::stop_token stop) {
  const std::string key = VersionPref::KeyOf(UpdateType::Required);
  if (co_await VersionPref::IsUpToDate(key, list, stop)) co_return NotDownload;
  if (const Download manifests = Assets().MissingManifests(list); !manifests->IsEmpty()) {
    ReportManifests("hot_update_checking", list, *manifests);
    co_await HandlerDownloadAwaiter(manifests, stop);
  }
  // MissingBundles may be asked only now, when the manifests of this version have arrived.
  const DownloadStatus status = co_await DownloadBundles(Assets().MissingBundles(list), stop);
  // A refusal leaves the old version number in place, so the next start asks again. NotDownload
  // goes on, since the list still has to be applied and recorded.
  if (status == Abort) co_return status;
  Assets().ApplyChanges(list);
  VersionPref::SetReached(key, list);
  co_return status;
}

Task<DownloadStatus> HotUpdateFlow::DownloadBundles(Download batch, std::stop_token stop) {
  if (batch->IsEmpty()) co_return NotDownload;
  const int64_t size = batch->TotalBytes();
  // With a maxAutoDownloadSize of 100 and a silentDownloadSize of 10, a batch of 10 bytes ends as
  // SilentDone, one of 100 shows progress without a question, and one of 101 asks first. A batch
  // that already carries a refusal skips the question and goes straight to Fetch.
  if (size > context_.maxAutoDownloadSize && batch->refusal == DownloadError::None) {
    const bool agrees = co_await context_.downloadConfirm(size, stop);
    if (!agrees) co_return Abort;
  }
  const bool isSilent = size <= context_.silentDownloadSize;
  // Taken after the consent, so the time the player spends on the question counts neither for the
  // speed nor for the reported duration.
  const double start = Now();
  if (!isSilent) {
    batch->onUpdate = [this, start, size](const DownloadBatch& now) {
      // The average since the start, in bytes per second. The floor of 0.1 s prevents a division
      // by zero and wild first values: 1000 bytes after 0.02 s give 10000, not 50000.
      const double speed = double(now.downloadedBytes) / std::max(Now() - start, 0.1);
      context_.onDownloadUpdate(now.downloadedBytes, size, int64_t(speed));
    };
  }
  context_.analyticsEvent("hot_update_download_start", fmt::format("{}@{}", batch->files.size(), size));
  co_await HandlerDownloadAwaiter(batch, stop);
  if (!isSilent) context_.onDownloadUpdate(size, size, 0);
  context_.analyticsEvent("hot_update_download_success", fmt::format("{}@{}@{}ms", batch->files.size(), size,
                                                                     int64_t((Now() - start) * 1000)));
  co_return isSilent ? SilentDone : Done;
}

Task<> HotUpdateFlow::HandlerDownloadAwaiter(Download batch, std::stop_token stop) {
  // There is no limit to the tries, and a normal return means that the batch has been fetched.
  // Since the return of handleFailFlow means another try, giving up has to come as an exception.
  while (!co_await Assets().Fetch(batch, stop)) {
    ReportFailure("hot_update_download_fail", *batch);
    co_await context_.handleFailFlow(batch->error, stop);
  }
}

Task<DownloadStatus> HotUpdateFlow::DownloadOtherChanges(AssetVersionList list, std::stop_token stop) {
  const std::string key = VersionPref::KeyOf(UpdateType::Optional);
  if (co_await VersionPref::IsUpToDate(key, list, stop)) co_return NotDownload;
  for (const AssetVersionEntry& entry : list.entries) LogInfo("处理非必要资源{}", entry.name);
  const DownloadStatus status =
      co_await DownloadQuietly(list, "hot_update_checking", "hot_update_download_optional_fail", stop);
  // Neither result records the version, so the next start tries the optional part again.
  if (status == Failed || status == Abort) co_return status;
  if (status == NotDownload) LogInfo("DownloadOtherChanges, build信息已同步");
  Assets().ApplyChanges(list);  // also when all of it had been fetched ahead
  VersionPref::SetReached(key, list);
  co_return status;
}

Task<DownloadStatus> HotUpdateFlow::PreDownloadVersionAssets(AssetVersionList list, std::stop_token stop) {
  if (VersionPref::HasReached(VersionPref::kPreDownloadKey, list)) co_return NotDownload;
  LogInfo("开始处理预下载热更资源");
  const DownloadStatus status = co_await DownloadQuietly(list, "hot_update_pre_download", "", stop);
  // Only a real download is recorded. After NotDownload or Abort the next run compares the files
  // again.
  if (status == Done) VersionPref::SetReached(VersionPref::kPreDownloadKey, list);
  co_return status;
}

Task<DownloadStatus> HotUpdateFlow::DownloadQuietly(AssetVersionList list, std::string_view begun,
                                                    std::string_view failed, std::stop_token stop) {
  Download batch = Assets().MissingManifests(list);
  if (!batch->IsEmpty()) ReportManifests(begun, list, *batch);
  if (co_await Assets().Fetch(batch, stop)) {
    // From here on `batch` holds the bundles, so the failure report below counts the files of
    // whichever step failed.
    batch = Assets().MissingBundles(list);
    if (batch->IsEmpty()) co_return NotDownload;
    // Away from a local network the manifests have been fetched by now, but the bundles are left
    // for another time.
    if (!Assets().isOnLocalNetwork) co_return Abort;
    if (co_await Assets().Fetch(batch, stop)) co_return Done;
  }
  if (!failed.empty()) ReportFailure(failed, *batch);
  co_return Failed;
}

void HotUpdateFlow::ReportManifests(std::string_view event, const AssetVersionList& list,
                                    const DownloadBatch& batch) const {
  context_.analyticsEvent(event, fmt::format("normal@{}@{}", list.entries.size(), batch.TotalBytes()));
}

void HotUpdateFlow::ReportFailure(std::string_view event, const DownloadBatch& batch) const {
  // With 7 of 10 files fetched, the text is "10@7@3".
  const int files = int(batch.files.size());
  context_.analyticsEvent(
      event, fmt::format("{}@{}@{}", files, batch.downloadedFiles, files - batch.downloadedFiles));
}

// --- For a mini-game ---

void HotUpdateSoleFlow::RefreshUpdateFlow() {
  if (versions_.entries.empty()) return LogInfo("没有找到对应的版本信息: {}", manifest_);
  // Sets the flag and tests its old value in one step, so a call during a run neither starts a
  // second one nor refills the retries.
  if (std::exchange(isRunning_, true)) return;
  retryCount_ = MaxRetryCount;
  Forget(DownloadGameChanges(life_.Token()));
}

Task<> HotUpdateSoleFlow::DownloadGameChanges(std::stop_token stop) {
  LogInfo("开始处理玩法模块资源下载 {}", manifest_);
  DownloadError error = co_await HandlerDownloadAwaiter(Assets().MissingManifests(versions_), stop);
  if (error == DownloadError::None) {
    const Download bundles = Assets().MissingBundles(versions_);
    LogInfo("----------比对需要下载的资源大小{}", bundles->TotalBytes());
    bundles->onUpdate = [this](const DownloadBatch& now) {
      OnDownloadUpdateEvent.Raise(now.downloadedBytes, now.TotalBytes());
    };
    error = co_await HandlerDownloadAwaiter(bundles, stop);
  }
  if (error == DownloadError::None) {
    LogInfo("更新本地下载资源的版本号: {}_{}", manifest_, versions_.assetVersion);
    Assets().ApplyChanges(versions_);
    VersionPref::SetReached(manifest_, versions_);
    LogInfo("{} 玩法资源下载完成", manifest_);
  }
  // Cleared before the signal, so that a subscriber can start the download anew from its handler.
  isRunning_ = false;
  onEnd.Raise(error);
}

// The retries are shared by manifests and bundles. Fetch comes before the test of the count, so a
// batch that keeps failing is tried four times with three retries left; if the manifests used up
// two, the bundles get two tries.
Task<DownloadError> HotUpdateSoleFlow::HandlerDownloadAwaiter(Download batch, std::stop_token stop) {
  while (!co_await Assets().Fetch(batch, stop) && retryCount_ > 0)
    LogInfo("玩法模块{}下载失败，正在重试第{}次", manifest_, MaxRetryCount - --retryCount_);
  co_return batch->error;
}

}  // namespace game
