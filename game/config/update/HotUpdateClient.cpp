/*
 * Runs the asset update that comes with the server's game config, and later tells for a single
 * manifest whether its assets are ready. DealWithHotUpdate keeps the download list in
 * downloadVersions_, hands it with the preload list to the flow, and has finish called at the end.
 * CheckGamePlayAssetVersion and GetHotUpdateSoleFlow work from that stored list, so they depend on
 * DealWithHotUpdate having run.
 */
#include "game/config/update/HotUpdateClient.h"

#include "engine/core/SettingsStore.h"
#include "game/config/update/HotUpdatingDialogs.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr bool kSimulation = false;  // bundles are never played from their sources

AssetVersionList ConvertToBuildVersions(const std::string& bytes) {
  ws::ResourceSync sync;
  // Bytes that can't be parsed give a list without entries, which CheckGamePlayAssetVersion takes
  // as nothing to update.
  if (!sync.ParseFromString(bytes)) {
    LogWarning("the list of asset versions is damaged");
    return {};
  }
  AssetVersionList list{.timestamp = sync.timestamp(),
                        .encryptionEnabled = sync.encryptionenabled(),
                        .binaryEnabled = sync.binaryenabled(),
                        .offlineMode = sync.offlinemode(),
                        .autoUpdate = sync.autoupdate(),
                        .downloadUrl = sync.downloadurl(),
                        .clientVersion = sync.clientversion(),
                        .assetVersion = sync.assetversion(),
                        .battleVersion = sync.battleversion()};
  for (const ws::AssetMeta& meta : sync.data())
    list.entries.push_back({meta.name(), meta.file(), meta.size(), meta.hash(), meta.updatetype()});
  return list;
}

}  // namespace

bool HotUpdateClient::IsUnlockHotUpdate() {
  return Run::Get<GameManager>().ClientExCfg("startHotUpdate") == "1";
}

void HotUpdateClient::DealWithHotUpdate(const ws::GameConfig& config, std::function<void()> finish,
                                        Progress update) {
  // The earlier run must be stopped first: its coroutine uses hotUpdateFlow_, which is replaced
  // below.
  running_.Stop();
  // With updates switched off, finish is called before this method returns; otherwise it may come
  // many frames later.
  if (!IsUnlockHotUpdate()) return finish();
  downloadVersions_ = ConvertToBuildVersions(config.gameassetdownload());
  const auto report = [](std::string_view event, std::string_view ext) {
    FirebaseAnalyticsUtil::SendEvent(event, ext);
  };
  hotUpdateFlow_.emplace(HotUpdateContext{.onDownloadUpdate = std::move(update),
                                          .downloadConfirm = HotUpdatingDialogs::DownloadConfirm,
                                          .handleFailFlow = HotUpdatingDialogs::ShowFailDialog,
                                          .analyticsEvent = report});
  Forget(OnHotUpdate(ConvertToBuildVersions(config.gameassetpreload()), std::move(finish), running_.Token()));
}

Task<> HotUpdateClient::OnHotUpdate(AssetVersionList coming, std::function<void()> finish,
                                    std::stop_token stop) {
  LogInfo("开始处理热更资源");
  for (const AssetVersionEntry& entry : downloadVersions_.entries)
    LogInfo("资源组更新: {}, {}", entry.name, entry.updateType);
  // The status decides only what is logged; finish is called whether or not the download worked.
  // An exception from the flow would skip it.
  const DownloadStatus status = co_await hotUpdateFlow_->HandleHotUpdate(downloadVersions_, coming, stop);
  LogInfo("重置游戏状态");
  if (status != DownloadStatus::Done && Run::Get<WebsocketClient>().IfWebSocketConnected())
    LogInfo("热更资源处理完成: {}, {}, 同步服务器", kSimulation, downloadVersions_.offlineMode);
  else
    LogInfo("走了资源下载流程或者连接断开了, 重新建立连接");
  LogInfo("告诉服务器下载完了");
  FirebaseAnalyticsUtil::SendEvent("assetCheckDone");
  finish();
}

Task<bool> HotUpdateClient::CheckGamePlayAssetVersion(std::string manifest) {
  // A copy of its own, since downloadVersions_ may be replaced while this coroutine waits. Only
  // keeps the list's other fields, so offlineMode can be read from it.
  const AssetVersionList list = downloadVersions_.Only(manifest);
  if (!IsUnlockHotUpdate() || list.offlineMode) {
    LogInfo("仿真模式：{}，离线模式：{}，不检查版本", kSimulation, list.offlineMode);
    co_return true;
  }
  LogInfo("当前本地版本{}", Run::Get<SettingsStore>().GetInt(manifest));
  // A manifest that the server doesn't list has nothing to wait for.
  if (list.entries.empty() || co_await VersionPref::IsUpToDate(manifest, list, running_.Token()))
    co_return true;
  // Only the manifest knows how much there is to fetch.
  auto& assets = Run::Get<AssetVersionManager>();
  const bool isKnown = co_await assets.Fetch(assets.MissingManifests(list), running_.Token());
  // If the manifests couldn't be fetched, the bundles are unknown. The missing manifests then
  // stand in, so the batch isn't empty, the dialog appears and its size covers them alone.
  const Download missing = isKnown ? assets.MissingBundles(list) : assets.MissingManifests(list);
  LogInfo("当前需要更新大小{}", missing->TotalBytes());
  // Everything may be on the device already without being applied; then no download is needed and
  // the assets are used at once.
  if (missing->IsEmpty())
    assets.ApplyChanges(list);
  else
    HotUpdatingDialogs::ShowDownloadProgress(manifest, missing->TotalBytes());
  co_return missing->IsEmpty();
}

bool HotUpdateClient::CheckHotUpdateSoleFlow(const std::string& manifest) const {
  const auto flow = hotUpdateSoleFlows_.find(manifest);
  // A flow that has ended counts the same as one that was never started.
  return flow != hotUpdateSoleFlows_.end() && flow->second.IsRunning();
}

HotUpdateSoleFlow& HotUpdateClient::GetHotUpdateSoleFlow(const std::string& manifest) {
  // A download that has ended may have been of an older version, so it makes room for a new one.
  if (!CheckHotUpdateSoleFlow(manifest)) hotUpdateSoleFlows_.erase(manifest);
  // Returns the running flow, or builds one from the present list. The first argument is the key,
  // the others go to the constructor. The reference holds until a later call finds this flow ended
  // and erases it.
  return hotUpdateSoleFlows_.try_emplace(manifest, manifest, downloadVersions_).first->second;
}

}  // namespace game
