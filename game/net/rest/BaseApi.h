// A kind of request whose replies may be kept on disk. Make it with std::make_shared: it lives until the
// answer is there.
//
//   auto api = std::make_shared<BattleLogRequest>();
//   api->onSuccess = [](const std::string& json) { … };
//   api->SendRequest(HttpClientBuilder(url).Path("battles"));
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/net/rest/HttpClientBuilder.h"

namespace game {

// What a reply is: JSON, which may tell of an error, or just bytes.
enum class RequestContentType { Context, File };

class BaseApi : public std::enable_shared_from_this<BaseApi> {
 public:
  virtual ~BaseApi() = default;

  std::function<void(const std::string& data)> onSuccess;
  std::function<void(const std::string& data)> onCacheRestore;  // in place of onSuccess, for a kept reply
  // The server's code, -1 when there was no proper reply, 0 for an empty one.
  std::function<void(const std::string& message, int code)> onError;

  // From the cache when a fresh reply is there, else from the network.
  virtual void SendRequest(const HttpClientBuilder& request);
  // From the network in any case.
  void DoRequest(const HttpClientBuilder& request);
  // Nobody is called any more.
  void Abort();

  // The reply that is kept, if it is fresh; ReadCache only where this kind of request would look for it.
  std::optional<std::string> GetCache(const HttpClientBuilder& request) const;
  std::optional<std::string> ReadCache(const HttpClientBuilder& request) const;
  bool ClearCache(const HttpClientBuilder& request) const;
  // Sets replies apart that belong to different players, say.
  void AddExtraCacheParams(std::string text) { extraCacheParam_ = std::move(text); }
  const std::string& GetExtraCacheParams() const { return extraCacheParam_; }

 protected:
  // Called before the callbacks.
  virtual void RequestSuccess(const std::string& data) {}
  virtual void CacheRestore(const std::string& data) {}
  virtual void RequestFailure(int code, const std::string& message) {}

  bool isSaveCache_ = false;   // keeps replies, and looks for a kept one first
  int expired_ = 0;            // seconds that a reply is kept; below 1: six hours
  int expiredTime_ = 0;        // or until that second of Unix time, when it's above 0
  bool forceRequest_ = false;  // doesn't look for a kept one
  bool isEncode_ = false;      // hands the reply on as Base64
  RequestContentType requestContentType_ = RequestContentType::Context;

  std::string fullUrl_;   // of the latest request
  std::string byteData_;  // the latest reply as it came

 private:
  Task<> Transfer(HttpClientBuilder request, std::stop_token stop);
  void HandleReply(const HttpClientBuilder& request);
  bool CheckResponseError(const HttpClientBuilder& request, const std::string& data);
  void HandleCacheFiles(const HttpClientBuilder& request, const std::string& data);
  std::string GetCacheFileName(const HttpClientBuilder& request) const;
  void Fail(const std::string& message, int code);

  std::string extraCacheParam_;
  StopScope stop_;
};

}  // namespace game
