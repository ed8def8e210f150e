/*
 * Fills the configuration folder from two sources: archives built into the game and files that
 * were downloaded. For a download, CheckFileExist says whether it is needed, GetDownloadDataPath
 * where it goes, and CheckLanguageFile unpacks it if it holds languages. The unzip methods work
 * only on a folder without files, so a folder with one file in it already counts as done. No state
 * is held in memory; what lies on disk decides.
 */
#include "game/shell/AssetBundleManager.h"

#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Zip.h"
#include "game/config/language/LanguageManager.h"

namespace game {

namespace {

bool HasFiles(const std::string& folder) { return !Files::Names(folder).empty(); }

void Extract(const std::string& archive, const std::string& folder) {
  if (const std::string error = Unzip(archive, folder); !error.empty()) throw std::runtime_error(error);
  LogInfo("Config files extracted at {}", folder);
}

}  // namespace

std::string AssetBundleManager::DownloadDataPath() { return Files::DataFolder() + "/conf"; }
std::string AssetBundleManager::DownloadLangPath() { return DownloadDataPath() + "/Languages"; }

bool AssetBundleManager::CheckFileExist(std::string_view file, const std::string& md5) {
  const auto path = GetDownloadDataPath(file, md5);
  if (!path) return false;
  // The archive is stored under its digest, so a new digest means another path, and being there is
  // enough.
  if (file == "lang") return Files::Exists(*path);
  const auto bytes = Files::Read(*path);
  if (!bytes) return false;
  if (Md5(*bytes) == md5) {
    LogInfo("{} exists", file);
    return true;
  }
  Files::Delete(*path);
  return false;
}

std::optional<std::string> AssetBundleManager::GetDownloadDataPath(std::string_view file,
                                                                   std::string_view languageFile) {
  return Files::Inside(DownloadDataPath(), file == "lang" ? languageFile : file);
}

void AssetBundleManager::CheckLanguageFile(const std::string& savedPath) {
  // Without a slash, npos + 1 wraps round to 0 and the whole path is the name.
  const std::string_view name = std::string_view(savedPath).substr(savedPath.find_last_of('/') + 1);
  // A download still under its temporary name passes too, as in "lang7.new.zip", because ".new" is
  // put before ".zip".
  if (!name.ends_with(".zip") || name.find("lang") == name.npos) return;
  const auto archive = Files::Read(savedPath);
  if (!archive) return;
  // The texts that are there go only when the new ones can be had.
  const std::string fresh = DownloadLangPath() + ".new";
  // Leftovers of an interrupted run would mix with the new texts.
  Files::Delete(fresh);
  Extract(*archive, fresh);
  Files::Delete(DownloadLangPath());
  Files::Move(fresh, DownloadLangPath());
  LanguageManager::LoadLanguageByFile();
}

void AssetBundleManager::UnzipResourceFile(const std::string& resource, bool isLanguage) {
  // The languages' archive is also unpacked into the data folder, so the configuration has to come
  // first: afterwards this check would find files there and return.
  if (HasFiles(isLanguage ? DownloadLangPath() : DownloadDataPath())) return;
  const auto archive = Files::BuiltIn(resource + ".zip");
  if (!archive) return;
  Extract(*archive, DownloadDataPath());
  if (!isLanguage) return;
  // What was just unpacked holds the languages as archives of their own; CheckLanguageFile passes
  // over all other names.
  for (const std::string& name : Files::Names(DownloadDataPath())) {
    CheckLanguageFile(DownloadDataPath() + "/" + name);
  }
}

Task<> AssetBundleManager::UnzipResourceConfig(std::string resource, std::stop_token stop) {
  constexpr int kFilesPerFrame = 25;
  const std::string folder = DownloadDataPath() + "/" + resource, fresh = folder + ".new";
  if (HasFiles(folder)) co_return;
  const auto archive = Files::BuiltIn(resource + ".zip");
  if (!archive) co_return LogInfo("Local Config dont exist: {}", resource);
  std::map<std::string, std::string> files;
  if (const std::string error = ReadZip(*archive, files); !error.empty()) throw std::runtime_error(error);
  // The folder gets its name when all are there: with some files in it, it counts as whole.
  Files::Delete(fresh);
  int written = 0;
  for (const auto& [name, content] : files) {
    // Waits before files 0, 25, 50 and so on: 60 files take three waits. If the task ends here,
    // only the ".new" folder is left incomplete.
    if (written++ % kFilesPerFrame == 0) co_await NextFrame(stop);
    if (!Files::Write(fresh + "/" + name, content)) throw std::runtime_error("can't write " + name);
  }
  if (Files::Move(fresh, folder)) LogInfo("Config files extracted at {}", folder);
}

void AssetBundleManager::UnzipPlayResourceFile(const std::string& folder, const std::string& archive) {
  if (HasFiles(folder)) return;
  if (const auto bytes = Files::Read(DownloadDataPath() + "/" + archive + ".zip")) {
    Extract(*bytes, DownloadDataPath());
  } else {
    throw std::runtime_error("no archive " + archive);
  }
}

}  // namespace game
