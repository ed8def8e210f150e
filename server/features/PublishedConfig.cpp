// The versions of the configurations as a page, for a client that doesn't wait for them to be pushed.
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "game/protocol/game/session.pb.h"
#include "server/ConfigFiles.h"
#include "server/features/Features.h"

namespace server {
namespace {

struct Version {
  int latestVersion = 0;
  std::string downloadUrl;
  FIELDS(latestVersion, downloadUrl)
};
struct Versions {
  std::map<std::string, Version> metaMap;
  FIELDS(metaMap)
};
struct VersionsPage {
  int code = 200;
  Versions data;
  FIELDS(code, data)
};

Reply PublishVersions(Realm& realm, const Request& request) {
  ws::GetGameConfigResp all;
  engine::Run::Get<ConfigFiles>().Announce(request.Header("host"), realm.World(), all);
  VersionsPage page;
  for (const ws::ConfigItem& model : all.configlist())
    page.data.metaMap[model.module()] = {int(model.configversion()), model.url()};
  return {200, engine::ToJson(page)};
}

FEATURE(PublishedConfig) { on.Page("/config/publish", PublishVersions); }

}  // namespace
}  // namespace server
