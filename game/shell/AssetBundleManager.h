// The configuration files and language texts on this device: what ships with the game, and what was
// downloaded.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Task.h"

namespace game {

struct AssetBundleManager {
  // Where the configuration files are, and the texts of the languages.
  static std::string DownloadDataPath();
  static std::string DownloadLangPath();

  // Whether the file is here and current. One with another digest is deleted. For "lang", the archive of the
  // languages, the digest is the file's name.
  static bool CheckFileExist(std::string_view file, const std::string& md5);
  // Where a download of that file goes. Nothing for a name that leads out of the folder.
  static std::optional<std::string> GetDownloadDataPath(std::string_view file, std::string_view languageFile);
  // Unpacks it when it is an archive of languages, and has the texts read again.
  static void CheckLanguageFile(const std::string& savedPath);

  // These unpack an archive unless the folder that it fills has files already. One that ships with the game
  // and isn't there is no error; damaged ones throw.
  static void UnzipResourceFile(const std::string& resource, bool isLanguage);
  // A mini-game's configuration: the one that ships with the game, over several frames ...
  static Task<> UnzipResourceConfig(std::string resource, std::stop_token stop);
  // ... and the one that was downloaded. Its files' names begin with the folder.
  static void UnzipPlayResourceFile(const std::string& folder, const std::string& archive);
};

}  // namespace game
