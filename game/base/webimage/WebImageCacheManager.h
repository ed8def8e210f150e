// The pictures of the web that are at hand, by their address: the newest ones in memory, and a file for each
// on the disk. What is returned is the name by which Image::sprite shows the picture, or "".
#pragma once
#include <string>
#include <string_view>

#include "engine/render/Pictures.h"
#include "game/base/inst/LruCache.h"

namespace game {

class WebImageCacheManager {
 public:
  static constexpr double kWeek = 604800;

  WebImageCacheManager();

  // From memory, else from a file that hasn't expired.
  std::string LoadCacheSprite(const std::string& url, double expired = kWeek);
  // Keeps a picture as it came: the bytes of a PNG or JPEG file. "", and a line in the log, when it is
  // broken, too large or no picture at all.
  std::string CacheSprite(const std::string& url, std::string_view bytes, bool onDisk = true);

  // Whether the file is older than so many seconds, or missing.
  bool IsCacheExpired(const std::string& url, double seconds = kWeek) const;
  // The file is called by the checksum of the address, so that nothing in an address can lead elsewhere.
  std::string GetCachePath(const std::string& url) const;
  void DeleteCacheDir();
  // At the first start of an installation: what an earlier one has left is not trusted.
  void DeleteCacheDirOnce();

  // 0 or less: without limit.
  void SetMaxCacheCount(int pictures) {
    memory_.SetMaxSize(pictures > 0 ? pictures : std::numeric_limits<int>::max());
  }
  // "file://…", or "" without a file.
  std::string GetLocalCacheUrl(const std::string& url) const;
  bool HasSpriteCache(const std::string& url) const;

 private:
  std::string KeepInMemory(const std::string& url, std::string_view bytes);

  const std::string folder_;
  LruCache<std::string, engine::PictureId> memory_{200};  // by the picture's name, which is its file
};

}  // namespace game
