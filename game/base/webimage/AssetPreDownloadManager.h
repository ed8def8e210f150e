// Fetches pictures or files of the web ahead, so that a later screen finds them at hand.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "engine/core/TaskSource.h"
#include "game/base/inst/LruCache.h"

namespace game {

// The newest files in memory, and those that were saved on the disk.
class DownloadCacheManager {
 public:
  static constexpr int MaxCacheCount = 50;
  static constexpr int DEFAULT_CACHE_TIME = 604800;  // seconds

  void CacheFile(const std::string& url, std::string_view bytes);
  // As Base64.
  std::optional<std::string> GetMemoryCacheFile(const std::string& url);
  bool HasFileCache(const std::string& url) const;

  static std::string GetCachePath(const std::string& url);
  static std::string GetLocalCacheUrl(const std::string& url);  // "" without a file
  static void SaveToLocal(const std::string& url, std::string_view bytes);
  // Also when there is no file.
  static bool IsCacheExpired(const std::string& url, int seconds = DEFAULT_CACHE_TIME);
  static void DeleteCacheDir();

 private:
  LruCache<std::string, std::string> memory_{MaxCacheCount};
};

enum class PreDownloadAssetType { Image = 1, File };

class AssetPreDownloadManager {
 public:
  // Whether all have come. Each address is fetched once, however many ask for it; again only for the next who
  // asks after it has failed, or who wants what wasn't saved. Pictures go to WebImageCacheManager, files to
  // DownloadCacheManager: with `save` onto the disk, too.
  engine::Task<bool> DownloadAssets(std::vector<std::string> urls, PreDownloadAssetType type, bool save,
                                    std::stop_token stop);

 private:
  using Outcome = std::shared_ptr<engine::TaskSource<bool>>;
  engine::Task<> Fetch(std::string url, PreDownloadAssetType type, bool save, Outcome outcome);

  struct Asset {
    Outcome outcome;
    bool isSaved = false;
  };
  std::map<std::string, Asset> totalAssetsDic_;
};

}  // namespace game
