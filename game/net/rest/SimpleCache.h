// Texts that were fetched, on disk until they expire. There are two folders of them, one index for both, and
// not many more than a thousand in all.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/StopScope.h"
#include "engine/core/Task.h"

namespace game {

class SimpleCache {
 public:
  static constexpr int kDefaultCacheTime = 21'600;  // seconds

  SimpleCache();

  void SaveCache(const std::string& key, std::string_view data, int lifetime = kDefaultCacheTime,
                 bool chat = false);
  // Until that second of Unix time.
  void SaveCacheWithExpiredTime(const std::string& key, std::string_view data, int expiry, bool chat = false);
  std::optional<std::string> ReadCache(const std::string& key, bool chat = false) const;
  bool IsCacheExpiredOrNotExit(const std::string& key) const;
  void ClearCache(const std::string& key, bool chat = false);

  static std::string GetDicFile();
  static std::string GetCacheFile(std::string_view key, bool chat = false);

 private:
  void LoadDic();
  void SaveDic() const;
  void LruClear(bool chat);
  Task<> CheckCacheExpired(std::stop_token stop);

  std::map<std::string, int> cacheFileDic_;  // Unix seconds
  int loadCount_ = 0;
  StopScope stop_;
};

}  // namespace game
