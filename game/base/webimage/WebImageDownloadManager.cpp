/*
 * Gives out web pictures by name, from the cache or by a download that all callers for the same
 * address share. Load looks into WebImageCacheManager first, then joins the entry in
 * downloaderDict_ or creates one and starts Fetch. Fetch caches the reply, removes the entry and
 * wakes those who wait.
 */
#include "game/base/webimage/WebImageDownloadManager.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/net/Network.h"
#include "game/base/webimage/WebImageCacheManager.h"

namespace game {

namespace {

constexpr double kTimeout = 10;                 // seconds
constexpr int64_t kLargest = 16 * 1024 * 1024;  // bytes

}  // namespace

Task<std::string> WebImageDownloadManager::Load(std::string url, std::stop_token stop, bool saveCache,
                                                int expired) {
  const std::string atHand = Run::Get<WebImageCacheManager>().LoadCacheSprite(
      url, expired > 0 ? expired : WebImageCacheManager::kWeek);
  // A picture at hand that was fetched without a file is downloaded again for a caller who wants
  // one. Erasing the address makes this happen once.
  if (!atHand.empty() && !(saveCache && unsaved_.erase(url))) co_return atHand;
  Download download = downloaderDict_[url];
  const bool isNew = !download;
  if (isNew) download = downloaderDict_[url] = std::make_shared<Picture>();
  // Fetch reads this only when the reply has come, so a caller who joins in the meantime still
  // gets the file written.
  download->saveCache |= saveCache;
  if (isNew) Forget(Fetch(url, download));
  co_return co_await download->sprite.Get(stop);
}

Task<> WebImageDownloadManager::Fetch(std::string url, Download download) {
  std::stop_source tooLarge;
  // The copy of the stop source shares its state with `tooLarge`, so the request reaches the token
  // given to the download.
  const auto watch = [tooLarge](int64_t done, int64_t) mutable {
    if (done > kLargest) tooLarge.request_stop();
  };
  std::string sprite;
  try {
    const HttpReply reply = co_await Network::Get().Fetch(
        {.url = url, .timeout = kTimeout, .progress = watch}, tooLarge.get_token());
    if (reply.Ok())
      sprite = Run::Get<WebImageCacheManager>().CacheSprite(url, reply.body, download->saveCache);
    else
      LogInfo("Error while Receiving: {} {}", reply.status, reply.errorText);
  } catch (const Cancelled&) {
    if (!tooLarge.stop_requested()) throw;  // the run ends
    LogError("a picture of the web is larger than {} bytes", kLargest);
  }
  if (!download->saveCache) unsaved_.insert(url);
  // The entry goes before the result is set: a waiter who asks again at once then starts a new
  // download instead of joining the finished one.
  downloaderDict_.erase(url);
  download->sprite.SetResult(sprite);
}

}  // namespace game
