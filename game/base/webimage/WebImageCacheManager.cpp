/*
 * Keeps decoded web pictures in memory and their original bytes in files. One string, the path
 * made from the MD5 of the address, serves as file name, as key in memory_ and as the picture's
 * name in Pictures. LoadCacheSprite and CacheSprite both go through KeepInMemory, which decodes
 * and registers the picture.
 */
#include "game/base/webimage/WebImageCacheManager.h"

#include <chrono>
#include <filesystem>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"

namespace game {

WebImageCacheManager::WebImageCacheManager() : folder_(Files::DataFolder() + "/HttpCache") {
  memory_.entryEvicted = [](const std::string& file, PictureId& picture) {
    // An Image that still shows the picture loads it again from the file. Without a file, on a full disk, it
    // has to stay.
    if (Files::Exists(file)) Run::Get<Pictures>().Forget(picture);
  };
}

std::string WebImageCacheManager::LoadCacheSprite(const std::string& url, double expired) {
  const std::string file = GetCachePath(url);
  // A picture in memory is returned whatever its age; `expired` counts only for the file.
  if (memory_.Get(file)) return file;
  const auto bytes = IsCacheExpired(url, expired) ? std::nullopt : Files::Read(file);
  return bytes ? KeepInMemory(url, *bytes) : "";
}

std::string WebImageCacheManager::CacheSprite(const std::string& url, std::string_view bytes, bool onDisk) {
  const std::string sprite = KeepInMemory(url, bytes);
  // The sprite's name is the file's path. Bytes that can't be decoded gave "" above and so never
  // reach the disk.
  if (onDisk && !sprite.empty()) Files::Write(sprite, bytes);
  return sprite;
}

std::string WebImageCacheManager::KeepInMemory(const std::string& url, std::string_view bytes) {
  const std::string file = GetCachePath(url);
  Bitmap picture = Bitmap::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, file);
  if (picture.IsEmpty()) return "";
  memory_.Put(file, Run::Get<Pictures>().Add(file, std::move(picture)));
  return file;
}

bool WebImageCacheManager::IsCacheExpired(const std::string& url, double seconds) const {
  using namespace std::chrono;
  // With an error code, a missing file is an answer and not an exception.
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(GetCachePath(url), missing);
  if (missing) return true;
  // The file clock may count from another epoch than the system clock, so the time is converted
  // before it is compared with Utc(). A file written at 1000 with 60 seconds to live is still good
  // at 1060 and expired at 1061.
  const duration<double> at = file_clock::to_sys(written).time_since_epoch();
  return Run::Get<Clock>().Utc() > at.count() + seconds;
}

std::string WebImageCacheManager::GetCachePath(const std::string& url) const {
  return folder_ + "/" + Md5(url);
}

std::string WebImageCacheManager::GetLocalCacheUrl(const std::string& url) const {
  return Files::Exists(GetCachePath(url)) ? "file://" + GetCachePath(url) : "";
}

bool WebImageCacheManager::HasSpriteCache(const std::string& url) const {
  return memory_.ContainsKey(GetCachePath(url)) || Files::Exists(GetCachePath(url));
}

// Pictures in memory stay, and LoadCacheSprite still finds them.
void WebImageCacheManager::DeleteCacheDir() { Files::Delete(folder_); }

void WebImageCacheManager::DeleteCacheDirOnce() {
  constexpr std::string_view kDone = "DeleteCacheDir";
  auto& settings = Run::Get<SettingsStore>();
  if (settings.GetInt(kDone) != 0) return;
  // The mark is set after the deletion, so a start that is broken off in between deletes again.
  DeleteCacheDir();
  settings.SetInt(kDone, 1);
  settings.Save();
}

}  // namespace game
