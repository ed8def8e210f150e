// A kind of request with a result of its own type. Each kind also keeps its latest result in memory:
//
//   struct Weather : HttpRequestBase<Weather, Forecast> {
//     Forecast ParseResponse(const std::string& json) override { … }  // throws when it can't
//   };
#pragma once
#include <climits>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Zip.h"
#include "game/net/rest/BaseApi.h"
#include "game/net/rest/StatusCode.h"

namespace game {

enum class HttpResultType { Failed, Requested, CacheRestored };
enum class MemoryCacheType {
  WaitExpire,      // the result in memory does until it expires
  KeepNewestCache  // it comes at once, and a fresh one after it
};

// All kinds share one address, so only one of them has a result in memory that counts.
struct RequestBase {
  std::string memoryCacheKey;
  int64_t cacheTimestamp = INT_MIN;
};

template <class TRequest, class TResult>
class HttpRequestBase : public BaseApi {
 public:
  std::function<void(const TResult&)> onRequestSuccess;
  std::function<void(StatusCode, const std::string& message)> onRequestFailure;  // the server's refusals

  const TResult& ResponseResult() const { return responseResult_; }
  HttpResultType ResultType() const { return resultType_; }

  void SendRequest(const HttpClientBuilder& request) override {
    fullUrl_ = request.Build();
    if (isSaveMemoryCache_ && !forceRequest_ && MemoryCacheValid()) return HandleMemoryCache(request);
    if (isSaveMemoryCache_) ReleaseMemoryCacheData();
    BaseApi::SendRequest(request);
  }
  static void ReleaseMemoryCacheData() { MemoryCacheData().reset(); }

 protected:
  virtual TResult ParseResponse(const std::string& data) = 0;
  // Come before the callbacks.
  virtual void HandleSuccessResponseResult(const TResult& result) {}
  virtual void HandleFailureResponseResult(StatusCode code, const std::string& message) {}

  bool isSaveMemoryCache_ = false;
  MemoryCacheType memoryCacheType_ = MemoryCacheType::WaitExpire;

 private:
  struct Memory {
    std::optional<TResult> data;
  };
  static std::optional<TResult>& MemoryCacheData() { return Run::Get<Memory>().data; }
  static int64_t Now() { return static_cast<int64_t>(Run::Get<Clock>().Utc()); }

  bool MemoryCacheValid() const {
    const auto& shared = Run::Get<RequestBase>();
    const int64_t expiry = expiredTime_ < 1 ? expired_ + shared.cacheTimestamp : expiredTime_;
    return MemoryCacheData() && Now() < expiry && fullUrl_ == shared.memoryCacheKey;
  }
  void HandleMemoryCache(const HttpClientBuilder& request) {
    resultType_ = HttpResultType::CacheRestored;
    Tell(*MemoryCacheData());
    if (memoryCacheType_ == MemoryCacheType::KeepNewestCache) DoRequest(request);
  }

  void RequestSuccess(const std::string& data) final {
    resultType_ = HttpResultType::Requested;
    if (isSaveMemoryCache_) Run::Get<RequestBase>().cacheTimestamp = Now();
    HandleSuccess(data);
  }
  void CacheRestore(const std::string& data) final {
    resultType_ = HttpResultType::CacheRestored;
    HandleSuccess(data);
  }
  void RequestFailure(int code, const std::string& message) final {
    resultType_ = HttpResultType::Failed;
    HandleFailureResponseResult(StatusCode(code), message);
    if (onRequestFailure) onRequestFailure(StatusCode(code), message);
  }

  // A text that makes no sense ends the request without a word.
  void HandleSuccess(const std::string& data) {
    std::optional<TResult> result;
    Guard([&] { result = ParseResponse(data); }, [](const Failure&) {});
    if (!result) return;
    if (isSaveMemoryCache_) {
      MemoryCacheData() = *result;
      Run::Get<RequestBase>().memoryCacheKey = fullUrl_;
    }
    Tell(*std::move(result));
  }
  void Tell(TResult result) {
    responseResult_ = std::move(result);
    HandleSuccessResponseResult(responseResult_);
    if (onRequestSuccess) onRequestSuccess(responseResult_);
  }

  TResult responseResult_{};
  HttpResultType resultType_ = HttpResultType::Failed;
};

// Downloads an archive.
class ZipRequestApi : public HttpRequestBase<ZipRequestApi, std::string> {
 public:
  ZipRequestApi() { requestContentType_ = RequestContentType::File; }
  void DoRequest(std::string address) { SendRequest(HttpClientBuilder(std::move(address))); }

 protected:
  // Gets the files by name. What it throws ends the request without a word, as a damaged archive does.
  virtual void HandleArchive(const std::map<std::string, std::string>& files) = 0;

 private:
  std::string ParseResponse(const std::string& data) final {
    std::map<std::string, std::string> files;
    if (const std::string error = ReadZip(byteData_, files); !error.empty()) throw std::runtime_error(error);
    HandleArchive(files);
    return data;
  }
};

enum class BattleLogType {
  None,
  PvpAttack = 11,
  PvpDefense,
  PointRaceEliteAttack = 21,
  PointRaceEliteDefense,
  PointRaceMasterAttack = 31,
  PointRaceMasterDefense
};

// Replies are good for five minutes.
class BattleLogRequest : public BaseApi {
 public:
  BattleLogRequest() {
    isSaveCache_ = true;
    expired_ = 300;
  }
};

}  // namespace game
