// Opens a user's store and brings its tables up to date. One that can't be read is begun anew: the server
// fills it again.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

struct DBUpgradeConfig {
  using AlterTable = void (*)();
  int newVersion = 0;
  std::map<int, std::vector<AlterTable>> upgradeConfig;  // what each version has added or changed
};

// A row for each version that the file has had.
struct DBVerifyTable {
  int ver = 0;
  FIELDS(ver)
};

struct DBUpgrade {
  static void CheckAndUpgrade(const std::string& userId, const DBUpgradeConfig& config);
  // When a table fails, the others are still done, and the next start tries again.
  static void UpgradeDb(const std::string& userId, const DBUpgradeConfig& config);
  static void NewDb(const std::string& userId, const DBUpgradeConfig& config);
  static void SaveDbVer(const std::string& userId, int version);
  static std::vector<DBUpgradeConfig::AlterTable> AddUpgradeTables(int version,
                                                                   const DBUpgradeConfig& config);
};

struct DefaultSocialDbImpl {
  static constexpr int kNewDbVersion = 1200;
  static DBUpgradeConfig DbUpgradeConfig();
};

}  // namespace game
