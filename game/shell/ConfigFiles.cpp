#include "game/shell/ConfigFiles.h"

#include "engine/core/Failure.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/config/ConfigModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/AssetBundleManager.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

// Further attempts, for all files together.
using Budget = std::shared_ptr<int>;

Task<bool> DownloadConfigFile(std::string url, std::string path, Budget retries, std::stop_token stop) {
  // An archive gets its name only when it is unpacked: the next start would take it for done otherwise.
  constexpr std::string_view kArchive = ".zip";
  std::string coming = path;
  if (path.ends_with(kArchive)) coming.insert(path.size() - kArchive.size(), ".new");
  for (;;) {
    const HttpReply reply = co_await Network::Get().Fetch({.url = url, .file = coming}, stop);
    if (reply.Ok()) break;
    LogWarning("Download failed: {} {}", reply.status, reply.errorText);
    if (*retries == 0) co_return false;
    --*retries;
  }
  // Without it there are the texts that the game has already.
  Guard(
      [&] {
        AssetBundleManager::CheckLanguageFile(coming);
        Files::Move(coming, path);
      },
      [&](const Failure& failure) {
        LogError("解压缩错误：{}", failure);
        Files::Delete(coming);
      });
  co_return true;
}

}  // namespace

Task<bool> FetchConfigFiles(Repeated<ws::BaseConfig> files, std::stop_token stop) {
  const Budget retries = std::make_shared<int>(3);
  std::vector<Task<bool>> downloads;
  for (const ws::BaseConfig& file : files) {
    if (file.gameplayid() != 0) continue;  // the mini-games fetch their own
    if (AssetBundleManager::CheckFileExist(file.key(), file.md5())) continue;
    const auto path = AssetBundleManager::GetDownloadDataPath(file.key(), file.md5());
    if (!path) {
      LogError("DownloadFile Error: {} is no file name", file.key());
      continue;
    }
    GameManager::ConfigModule().ifFileChanged = true;
    downloads.push_back(DownloadConfigFile(file.url(), *path, retries, stop));
  }
  LogInfo("Batch download completed!");
  LogInfo("GetGameConfigRespData downloadLeft: {}", downloads.size());
  LogInfo("OnGetGameConfigResp111111");
  const std::vector<bool> got = co_await WhenAll(std::move(downloads));
  if (!std::ranges::all_of(got, std::identity())) co_return false;
  LogInfo("\"Game resources get success\"");
  co_return true;
}

}  // namespace game
