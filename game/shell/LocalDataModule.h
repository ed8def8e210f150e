// Small values that features keep on this device for the player who is signed in, so that two accounts don't
// share them. What belongs to the device itself stands in the SettingsStore.
#pragma once
#include <string>
#include <string_view>

#include "game/shell/BaseModule.h"

namespace game {

class LocalDataModule : public BaseModule {
 public:
  LocalDataModule() : BaseModule(ModuleType::Farm) {}

  void SetUserIntLocalData(std::string_view key, int value);
  int GetUserIntLocalData(std::string_view key) const;  // 0 when there is none
  void SetUserStringLocalData(std::string_view key, std::string_view value);
  std::string GetUserStringLocalData(std::string_view key) const;  // or ""
  void DeleteUserLocalData(std::string_view key);
};

}  // namespace game
