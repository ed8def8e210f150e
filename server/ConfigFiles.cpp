#include "server/ConfigFiles.h"

#include "engine/core/Hash.h"
#include "game/protocol/game/session.pb.h"

namespace server {

namespace {

constexpr const char* kFolder = "/files/";

// Clients compare version numbers, so a module's number has to grow when its content changes, also when that
// was between two runs of the server.
struct PublishedModules {
  struct Module {
    std::string path;
    int version = 0;
    FIELDS(path, version)
  };
  std::map<std::string, Module> modules;
  FIELDS(modules)
};

}  // namespace

std::string ConfigFiles::Keep(std::string bytes) {
  std::string path = kFolder + engine::Md5(bytes);
  bytes_[path] = std::make_shared<std::string>(std::move(bytes));
  return path;
}

void ConfigFiles::Add(std::string key, std::string bytes, int gameplayId) {
  const std::string path = Keep(std::move(bytes));
  files_.push_back({std::move(key), path.substr(std::string_view(kFolder).size()), path, gameplayId});
}

// Clients keep this one under its "checksum", and unpack what has such a name.
void ConfigFiles::AddLanguages(std::string zip) {
  Add("lang", std::move(zip));
  files_.back().md5 = "lang_" + files_.back().md5 + ".zip";
}

void ConfigFiles::AddPages(Routes& routes) const {
  routes.pages[kFolder] = [this](const Request& request) { return bytes_.Answer(request); };
}

void ConfigFiles::Announce(const std::string& host, Records& world, ws::GetGameConfigResp& resp) const {
  const auto address = [&](const std::string& path) { return "http://" + host + path; };
  resp.set_configsecret(secret);
  for (const File& file : files_) {
    *resp.add_baseconfiglist() = ws::BaseConfig(
        {.key = file.key, .md5 = file.md5, .url = address(file.path), .gameplayid = file.gameplayId});
  }
  for (const auto& [module, path] : modules_) {
    const auto& known = world.Get<PublishedModules>().modules;
    if (const auto old = known.find(module); old == known.end() || old->second.path != path) {
      auto& published = world.Edit<PublishedModules>().modules[module];
      published = {path, published.version + 1};
    }
    *resp.add_configlist() =
        ws::ConfigItem({.module = module, .url = address(path), .configversion = known.at(module).version});
  }
}

}  // namespace server
