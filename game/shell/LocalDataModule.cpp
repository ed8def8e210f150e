/*
 * Keeps the small values of all accounts in the device's one SettingsStore, apart from each other
 * by the user id in the key.
 */
#include "game/shell/LocalDataModule.h"

#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

// The id follows the key directly: "seen" becomes "seen42" for user "42". It is read at each call,
// so the same key leads elsewhere once another account is signed in.
std::string OfUser(std::string_view key) { return std::string(key) + Run::Get<GameManager>().MyUserId(); }

}  // namespace

void LocalDataModule::SetUserIntLocalData(std::string_view key, int value) {
  Run::Get<SettingsStore>().SetInt(OfUser(key), value);
}
int LocalDataModule::GetUserIntLocalData(std::string_view key) const {
  return Run::Get<SettingsStore>().GetInt(OfUser(key));
}
void LocalDataModule::SetUserStringLocalData(std::string_view key, std::string_view value) {
  Run::Get<SettingsStore>().SetString(OfUser(key), value);
}
std::string LocalDataModule::GetUserStringLocalData(std::string_view key) const {
  return Run::Get<SettingsStore>().GetString(OfUser(key));
}
void LocalDataModule::DeleteUserLocalData(std::string_view key) {
  Run::Get<SettingsStore>().Delete(OfUser(key));
}

}  // namespace game
