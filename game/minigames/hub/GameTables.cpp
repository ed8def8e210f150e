/*
 * Keeps a folder of tables for each mini-game in step with the list the server sends.
 * InitByGameConfig stores that list, so it has to run before OnDownloadConf, which otherwise has
 * only the shipped tables to go by. OnDownloadConf first puts those in place, then compares each
 * listed file on disk with its MD5 sum and fetches what differs. Downloads and unpacked archives
 * are checked under a name of their own before they take the place of the old ones.
 */
#include "game/minigames/hub/GameTables.h"

#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Zip.h"
#include "engine/net/Network.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/AssetBundleManager.h"

namespace game {
namespace {

// The name of the game's folder, and of the archive that fills it.
std::string NameOf(GameModuleId game) {
  switch (game) {
    case GameModuleId::Match:
      return "MatchConfig";
    case GameModuleId::HuaRongDao:
      return "HuaRongDaoConfig";
    case GameModuleId::Merge:
      return "MergeConfig";
    case GameModuleId::Mushroom:
      return "MushroomConfig";
    default:
      // FishingGameId ends here, for one. ConfigPath and OnDownloadConf pass the exception on, so
      // they may be asked only for the four games above.
      throw std::invalid_argument("a game without tables");
  }
}

bool HasFiles(const std::string& folder) { return !Files::Names(folder).empty(); }

std::string Md5Of(const std::string& path) {
  // A file that can't be read gets no sum, so it differs from any real one and is fetched.
  const std::optional<std::string> bytes = Files::Read(path);
  return bytes ? engine::Md5(*bytes) : "";
}

// The archive's files take the place of those that are there, all or none.
bool Unpack(const std::string& archive, const std::string& name) {
  // The archive must hold a folder with the game's name: for Match the files arrive in
  // MatchConfig.new/MatchConfig and are moved from there to MatchConfig.
  const std::string folder = AssetBundleManager::DownloadDataPath(), fresh = folder + "/" + name + ".new";
  Files::Delete(fresh);
  std::string error = Unzip(Files::Read(archive).value_or(""), fresh);
  if (error.empty() && !HasFiles(fresh + "/" + name)) error = "it has no folder " + name;
  if (error.empty()) {
    Files::Delete(folder + "/" + name);
    if (!Files::Move(fresh + "/" + name, folder + "/" + name)) error = "it can't be put in place";
  }
  Files::Delete(fresh);
  if (error.empty())
    LogInfo("Config files extracted at {}", folder);
  else
    LogWarning("{}.zip: {}", name, error);
  return error.empty();
}

}  // namespace

void GameTables::InitByGameConfig(const ws::GetGameConfigResp& config) {
  // The new list replaces the old one whole, so a game that it leaves out has nothing more to
  // fetch.
  configs_.clear();
  for (const ws::BaseConfig& file : config.baseconfiglist())
    configs_[GameModuleId(file.gameplayid())].push_back({file.key(), file.md5(), file.url()});
}

std::string GameTables::ConfigPath(GameModuleId game) {
  return AssetBundleManager::DownloadDataPath() + "/" + NameOf(game);
}

Task<bool> GameTables::OnDownloadConf(GameModuleId game) {
  // Two runs for one game would write the same files, so the earlier one is stopped. Each game has
  // its own scope, and the downloads of the others go on.
  downloads_[game].Stop();
  const std::stop_token stop = downloads_[game].Token();
  const std::string name = NameOf(game), folder = ConfigPath(game);
  try {
    // A failure here is only logged, because the folder may be there from an earlier run or may
    // still come from the download below.
    co_await AssetBundleManager::UnzipResourceConfig(name, stop);
  } catch (const std::runtime_error& error) {
    LogWarning("{}: {}", name, error.what());
  }
  // Loops over a copy: while a download is awaited, InitByGameConfig can clear the list.
  for (const BaseConfig& file : std::vector(configs_[game])) {
    const auto path = AssetBundleManager::GetDownloadDataPath(file.key, file.md5);
    if (!path) {
      LogWarning("{} has a file that leads out of its folder", name);
      continue;
    }
    const bool isArchive = file.key == name + ".zip";
    if (Md5Of(*path) == file.md5) {
      // The archive is current but its folder is missing or empty, so it is unpacked again without
      // a download.
      if (isArchive && !HasFiles(folder)) Unpack(*path, name);
      continue;
    }
    const std::string coming = *path + ".unchecked";
    // The archive gets its name only when it is unpacked: else the next time would take that for done.
    if (co_await DownloadFile(file, coming, stop) && (!isArchive || Unpack(coming, name)))
      Files::Move(coming, *path);
    else
      Files::Delete(coming);
  }
  // Tells whether there are tables, not whether they are new: when every download fails but an
  // older folder stands, this is still true.
  co_return HasFiles(folder);
}

Task<bool> GameTables::DownloadFile(BaseConfig file, std::string savePath, std::stop_token stop) {
  constexpr int kAttempts = 4;
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    const HttpReply reply =
        co_await Network::Get().Fetch({.url = file.url, .file = savePath, .idleTimeout = 5}, stop);
    // A reply that arrives whole but with the wrong sum uses up one of the four attempts, like a
    // failed one.
    if (reply.Ok() && Md5Of(savePath) == file.md5) co_return true;
    LogWarning("Download failed: {} {}", file.key, reply.Ok() ? "it has come damaged" : reply.errorText);
  }
  co_return false;
}

std::string GameTables::GetTextForStreamingAssetsEdit(const std::string& path) {
  return Files::Read(path).value_or("");
}

// Errors are only logged. The caller gets a value in any case and must reckon with one that lacks
// what it looks for.
engine::JsonValue GameTables::EditLoadJsonNodeFromFile(const std::string& path) {
  engine::JsonValue document;
  if (const std::string error = engine::FromJson(GetTextForStreamingAssetsEdit(path), document, path);
      !error.empty())
    LogWarning("{}", error);
  return document;
}

}  // namespace game
