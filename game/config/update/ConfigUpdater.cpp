/*
 * Translates the server's list of configuration versions into the Configurator's records and gives
 * it plain HTTP requests as the means to fetch files.
 */
#include "game/config/update/ConfigUpdater.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/net/Network.h"
#include "game/config/update/Configurator.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/PlatformAPI.h"

namespace game {

namespace {

void ReqConfigByHttp(const std::string& url, const std::function<void(const std::string& body)>& onSuccess) {
  HttpRequest request;
  request.url = url;
  request.headers = Run::Get<PlatformAPI>().RequestHeaders();
  Network::Get().Send(std::move(request), [onSuccess](const HttpReply& reply) {
    // A failure is only logged. onSuccess isn't called, so the configuration stays among those the
    // Configurator waits for.
    if (reply.Ok()) return onSuccess(reply.body);
    LogError("a configuration wasn't downloaded: {}",
             reply.error == HttpError::None ? fmt::format("status {}", reply.status) : reply.errorText);
  });
}

}  // namespace

void ConfigUpdater::HandleConfigSync(const Repeated<ws::ConfigItem>& list) {
  ConfigVersions pushed;
  for (const ws::ConfigItem& item : list) {
    // The priority stays 0 for each, so the Configurator's stable sort keeps the server's order.
    ConfigVersion& version = pushed.data.emplace_back();
    version.modelName = item.module();
    version.latestVersion = item.configversion();
    version.downloadUrl = item.url();
  }
  auto& configurator = Run::Get<Configurator>();
  // Has to be set first, as HandleConfigVersions asks for the stale files right away.
  configurator.onHttpRequestContent = ReqConfigByHttp;
  configurator.HandleConfigVersions(std::move(pushed));
}

}  // namespace game
