/*
 * Downloads a batch of web addresses side by side and tells whether all of them came.
 * DownloadAssets keeps one shared outcome for each address in totalAssetsDic_, starts Fetch where
 * there is no usable one, and then waits. Fetch hands pictures to WebImageDownloadManager and puts
 * other files into DownloadCacheManager, which holds them as Base64 in memory and as plain bytes
 * on the disk.
 */
#include "game/base/webimage/AssetPreDownloadManager.h"

#include <sys/stat.h>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Run.h"
#include "engine/net/Network.h"
#include "game/base/webimage/WebImageDownloadManager.h"

namespace game {
namespace {

std::string Folder() { return Files::DataFolder() + "/HttpFileCache"; }

}  // namespace

void DownloadCacheManager::CacheFile(const std::string& url, std::string_view bytes) {
  memory_.Put(url, ToBase64(bytes));
}

std::optional<std::string> DownloadCacheManager::GetMemoryCacheFile(const std::string& url) {
  const std::string* text = memory_.Get(url);
  return text ? std::optional(*text) : std::nullopt;
}

bool DownloadCacheManager::HasFileCache(const std::string& url) const {
  return memory_.ContainsKey(url) || Files::Exists(GetCachePath(url));
}

std::string DownloadCacheManager::GetCachePath(const std::string& url) { return Folder() + "/" + Md5(url); }

std::string DownloadCacheManager::GetLocalCacheUrl(const std::string& url) {
  return Files::Exists(GetCachePath(url)) ? "file://" + GetCachePath(url) : "";
}

void DownloadCacheManager::SaveToLocal(const std::string& url, std::string_view bytes) {
  Files::Write(GetCachePath(url), bytes);
}

// Anything below 1 second means the default time. A file written at 1000 and asked about with 60
// expires once the clock has passed 1060.
bool DownloadCacheManager::IsCacheExpired(const std::string& url, int seconds) {
  struct stat file;
  return stat(GetCachePath(url).c_str(), &file) != 0 ||
         double(file.st_mtime + (seconds < 1 ? DEFAULT_CACHE_TIME : seconds)) < Run::Get<Clock>().Utc();
}

void DownloadCacheManager::DeleteCacheDir() { Files::Delete(Folder()); }

Task<bool> AssetPreDownloadManager::DownloadAssets(std::vector<std::string> urls, PreDownloadAssetType type,
                                                   bool save, std::stop_token stop) {
  std::vector<Outcome> outcomes;
  for (const std::string& url : urls) {
    Asset& asset = totalAssetsDic_[url];
    // An address that was fetched without saving doesn't serve a caller who wants the file, so its
    // entry is replaced. Those who wait for the earlier outcome still hold it through their own
    // pointer.
    const bool isKnown = asset.outcome && (asset.isSaved || !save);
    if (!isKnown) asset = {std::make_shared<TaskSource<bool>>(), save};
    outcomes.push_back(asset.outcome);
    // Fetch gets the outcome from the vector, since a failure may erase the map entry to which
    // `asset` refers.
    if (!isKnown) Forget(Fetch(url, type, save, outcomes.back()));
  }
  // The waiting starts only after every download has been started. The first failure ends it,
  // while the other downloads go on.
  for (const Outcome& outcome : outcomes) {
    if (!co_await outcome->Get(stop)) co_return false;
  }
  co_return true;
}

Task<> AssetPreDownloadManager::Fetch(std::string url, PreDownloadAssetType type, bool save,
                                      Outcome outcome) {
  constexpr double kTimeOut = 10;
  bool hasCome = false;
  if (type == PreDownloadAssetType::Image) {
    const std::string sprite = co_await Run::Get<WebImageDownloadManager>().Load(url, {}, save);
    hasCome = !sprite.empty();
  } else {
    const HttpRequest request{.url = url, .timeout = kTimeOut};
    const HttpReply reply = co_await Network::Get().Fetch(request, {});
    hasCome = reply.Ok();
    if (hasCome) Run::Get<DownloadCacheManager>().CacheFile(url, reply.body);
    if (hasCome && save) DownloadCacheManager::SaveToLocal(url, reply.body);
  }
  // A failed entry goes, so that the next caller tries again. The outcome is compared because a
  // later request that saves may have replaced the entry, and that one must stay. This comes
  // before SetResult, so that a waiter who asks again at once doesn't meet the old failure.
  if (const auto own = totalAssetsDic_.find(url);
      !hasCome && own != totalAssetsDic_.end() && own->second.outcome == outcome)
    totalAssetsDic_.erase(own);
  outcome->SetResult(hasCome);
}

}  // namespace game
