// The files of static data that clients fetch: they are told each file's checksum or version, and ask only
// for what they don't have.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "server/Realm.h"

namespace server {

class ConfigFiles {
 public:
  // Opens the encrypted tables.
  std::string secret;

  // A file of the game, or of the mini-game of that number.
  void Add(std::string key, std::string bytes, int gameplayId = 0);
  // The texts in all languages, as an archive.
  void AddLanguages(std::string zip);
  // The configuration of one module, as JSON.
  void AddModule(std::string module, std::string json) {
    modules_[std::move(module)] = Keep(std::move(json));
  }

  void AddPages(Routes& routes) const;
  // What there is, with addresses at that host. Whoever has other bytes than these has an older version.
  void Announce(const std::string& host, Records& world, ws::GetGameConfigResp& resp) const;

 private:
  struct File {
    std::string key, md5, path;
    int gameplayId;
  };
  // The path at which the bytes can be had.
  std::string Keep(std::string bytes);

  KeptFiles bytes_;
  std::vector<File> files_;
  std::map<std::string, std::string> modules_;  // paths
};

}  // namespace server
