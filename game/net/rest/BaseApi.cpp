/*
 * Sends a request and hands its reply first to the virtual hooks, then to the owner's callbacks. A
 * fresh kept reply is handed over before SendRequest returns, and nothing is fetched; otherwise
 * DoRequest starts the Transfer coroutine, and HandleReply checks the body, reports it and keeps
 * it last. Failures of the network, of parsing and of the server's code all end in Fail.
 */
#include "game/net/rest/BaseApi.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/net/NetworkUtil.h"
#include "game/net/rest/SimpleCache.h"
#include "game/shell/PlatformAPI.h"

namespace game {

void BaseApi::SendRequest(const HttpClientBuilder& request) {
  fullUrl_ = request.Build();
  const std::optional<std::string> kept = ReadCache(request);
  if (!kept || kept->empty()) return DoRequest(request);
  CacheRestore(*kept);
  if (onCacheRestore) onCacheRestore(*kept);
}

std::optional<std::string> BaseApi::GetCache(const HttpClientBuilder& request) const {
  return Run::Get<SimpleCache>().ReadCache(GetCacheFileName(request));
}

std::optional<std::string> BaseApi::ReadCache(const HttpClientBuilder& request) const {
  return isSaveCache_ && !forceRequest_ ? GetCache(request) : std::nullopt;
}

void BaseApi::DoRequest(const HttpClientBuilder& request) {
  fullUrl_ = request.Build();
  Forget(Transfer(request, stop_.Token()));
}

Task<> BaseApi::Transfer(HttpClientBuilder request, std::stop_token stop) {
  // Holds the object through the wait, as the caller may have dropped its own pointer by then. An
  // object that no shared_ptr owns throws std::bad_weak_ptr here.
  const auto self = shared_from_this();
  if (!NetworkUtil::IsInternetConnected()) co_return Fail("no network", -1);
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  // The headers go on a copy. They don't enter the cache key either, which is built from the
  // address and the extra parameters.
  HttpClientBuilder signedRequest = request;
  signedRequest.Header("Basic-Info", Run::Get<PlatformAPI>().GetHttpHeader())
      .Header("X-IDENT-INFO", user ? user->token : "");
  HttpReply reply = co_await Network::Get().Fetch(signedRequest.MakeRequest(), stop);
  if (!reply.Ok()) co_return Fail(fmt::format("{}_{}", reply.status, reply.errorText), -1);
  byteData_ = std::move(reply.body);
  HandleReply(request);
}

void BaseApi::HandleReply(const HttpClientBuilder& request) {
  const std::string data = isEncode_ ? ToBase64(byteData_) : byteData_;
  if (data.empty()) return Fail("Data is empty!", 0);
  // A File reply skips this check, since its bytes needn't be JSON. A refused reply ends here and
  // so isn't kept.
  if (requestContentType_ == RequestContentType::Context && CheckResponseError(request, data)) return;
  RequestSuccess(data);
  if (onSuccess) onSuccess(data);
  HandleCacheFiles(request, data);
}

bool BaseApi::CheckResponseError(const HttpClientBuilder& request, const std::string& data) {
  JsonValue reply;
  if (!FromJson(data, reply).empty()) {
    ClearCache(request);
    Fail("parse error", -1);
    return true;
  }
  const int code = static_cast<int>(reply["code"].Int());
  // Both 0 and 200 mean success; a code of 7, say, goes to RequestFailure and then to onError.
  if (code == 0 || code == 200) return false;
  const std::string message = reply["msg"].Text();
  RequestFailure(code, message);
  Fail(message, code);
  return true;
}

void BaseApi::HandleCacheFiles(const HttpClientBuilder& request, const std::string& data) {
  if (!isSaveCache_) return;
  auto& cache = Run::Get<SimpleCache>();
  const std::string key = GetCacheFileName(request);
  // A fixed end wins over a lifetime. With expiredTime_ 0 and expired_ 300 the reply lasts 300
  // seconds from now; with both at 0, kDefaultCacheTime applies.
  if (expiredTime_ > 0)
    cache.SaveCacheWithExpiredTime(key, data, expiredTime_);
  else
    cache.SaveCache(key, data, expired_ < 1 ? SimpleCache::kDefaultCacheTime : expired_);
}

bool BaseApi::ClearCache(const HttpClientBuilder& request) const {
  Run::Get<SimpleCache>().ClearCache(GetCacheFileName(request));
  return true;
}

std::string BaseApi::GetCacheFileName(const HttpClientBuilder& request) const {
  return request.Build(true) + (extraCacheParam_.empty() ? "" : "&" + extraCacheParam_);
}

void BaseApi::Fail(const std::string& message, int code) {
  if (onError) onError(message, code);
}

void BaseApi::Abort() {
  stop_.Stop();
  onSuccess = onCacheRestore = nullptr;
  onError = nullptr;
}

}  // namespace game
