/*
 * Opens a user's store and runs the table updates that were added since the version noted in the
 * settings. CheckAndUpgrade is the way in: it goes on to UpgradeDb, or deletes the file and calls
 * NewDb on a DatabaseError.
 */
#include "game/socialsdk/store/DBUpgrade.h"

#include "engine/core/Files.h"
#include "engine/core/SettingsStore.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {
namespace {

std::string VersionKey(const std::string& userId) { return "DBTV_" + userId; }

template <class T>
void AlterTable() {
  LogInfo("===[SQLite]=== AlterTable {}", TypeName<T>());
  SocialSdk::Db().EnsureTableExists<T>();
}

}  // namespace

void DBUpgrade::CheckAndUpgrade(const std::string& userId, const DBUpgradeConfig& config) {
  DB& db = SocialSdk::Db();
  try {
    db.New(userId);
    // The result isn't needed. The lookup makes the file be read inside the try, so that an
    // unreadable one is noticed here.
    db.IsTableExist<DBVerifyTable>();
    UpgradeDb(userId, config);
  } catch (const DatabaseError& error) {
    LogError("===[SQLite]=== {}", error.what());
    // The file is closed before it is deleted. SQLite's -wal and -shm files go too, since a
    // leftover log doesn't belong to the new file.
    db.Close();
    for (const char* ending : {"", "-wal", "-shm"}) Files::Delete(DB::FileOf(userId) + ending);
    NewDb(userId, config);
  }
}

void DBUpgrade::UpgradeDb(const std::string& userId, const DBUpgradeConfig& config) {
  const int version = Run::Get<SettingsStore>().GetInt(VersionKey(userId));
  if (version >= config.newVersion) return;
  // The &= below runs every update even after a failure, where && would skip the rest.
  bool isComplete = true;
  for (const auto alter : AddUpgradeTables(version, config))
    isComplete &= Guard(alter, [](const Failure& failure) { LogError("Upgrade db error: {}", failure); });
  if (!isComplete) return;
  SaveDbVer(userId, config.newVersion);
  LogInfo("Update db from {} to {} complete!", version, config.newVersion);
}

// No updates are needed, as each table is created in its present form with its first row.
void DBUpgrade::NewDb(const std::string& userId, const DBUpgradeConfig& config) {
  SocialSdk::Db().New(userId);
  SaveDbVer(userId, config.newVersion);
}

void DBUpgrade::SaveDbVer(const std::string& userId, int version) {
  SocialSdk::Db().InsertOrReplace(DBVerifyTable{version});
  auto& settings = Run::Get<SettingsStore>();
  settings.SetInt(VersionKey(userId), version);
  settings.Save();
}

// From version 1030, step 1040 gives conversations and messages, 1042 adds nothing new, and 1200
// adds self, users and groups: five updates, each once.
std::vector<DBUpgradeConfig::AlterTable> DBUpgrade::AddUpgradeTables(int version,
                                                                     const DBUpgradeConfig& config) {
  std::vector<DBUpgradeConfig::AlterTable> tables;
  for (const auto& [since, changed] : config.upgradeConfig)
    for (const auto table : changed)
      if (since > version && std::ranges::count(tables, table) == 0) tables.push_back(table);
  return tables;
}

// A new step also needs a higher kNewDbVersion, or UpgradeDb returns early for users who are
// already at the current one.
DBUpgradeConfig DefaultSocialDbImpl::DbUpgradeConfig() {
  const DBUpgradeConfig::AlterTable self = AlterTable<SelfLocalUser>, users = AlterTable<LocalUser>,
                                    groups = AlterTable<LocalGroup>, conversations = AlterTable<LocalConv>,
                                    messages = AlterTable<LocalChatLog>;
  return {kNewDbVersion,
          {{1010, {self, users}},
           {1020, {self, users, groups}},
           {1030, {self, users}},
           {1040, {conversations, messages}},
           {1042, {messages}},
           {1200, {self, users, groups, conversations, messages}}}};
}

}  // namespace game
