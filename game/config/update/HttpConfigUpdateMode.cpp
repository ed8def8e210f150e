/*
 * Fetches a published page, reads its JSON into a PublishConfigResult and passes the versions on
 * to the Configurator in its own form. A failed request or unreadable JSON throws before the
 * Configurator is touched.
 */
#include "game/config/update/HttpConfigUpdateMode.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/net/Network.h"

namespace game {

ConfigVersions PublishConfigResult::ConvertToLocalConfigVersions() const {
  ConfigVersions versions{.controllerVersion = std::to_string(data.controllerVersion)};
  // The key of the map becomes the modelName of the copy, whatever the entry itself held.
  for (const auto& [name, version] : data.metaMap) versions.data.emplace_back(version).modelName = name;
  return versions;
}

Task<> HttpConfigUpdateMode::Initialize(std::string configVersionUrl,
                                        Configurator::HttpRequestHandler handler, std::stop_token stop) {
  // Unlike the failures below, a missing handler is only logged, and nothing is requested.
  if (!handler) co_return LogError("HTTP request handler is not provided.");
  LogInfo("RequestNewestConfig Start");
  const HttpRequest request{.url = configVersionUrl};
  const HttpReply reply = co_await Network::Get().Fetch(request, stop);
  if (!reply.Ok())
    throw std::runtime_error(fmt::format("Request failed: {} {}", reply.status, reply.errorText));
  LogInfo("RequestNewestConfig Get Publish Config Success");
  PublishConfigResult published;
  if (const std::string error = FromJson(reply.body, published); !error.empty())
    throw std::runtime_error(error);
  auto& configurator = Run::Get<Configurator>();
  // Has to be in place before the versions are handed over, because the Configurator fetches by
  // it.
  configurator.onHttpRequestContent = std::move(handler);
  configurator.HandleConfigVersions(published.ConvertToLocalConfigVersions());
}

}  // namespace game
