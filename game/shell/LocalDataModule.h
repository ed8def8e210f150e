// Small values that features keep on this device for the player who is signed in, so that two accounts don't
// share them. What belongs to the device itself stands in the SettingsStore.
#pragma once
#include <string>
#include <string_view>

#include "engine/core/Json.h"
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

  // Lists, maps and records. What was never kept, or can't be read any more, is empty.
  template <class T>
  T Read(std::string_view key) const {
    T value{};
    if (const std::string json = GetUserStringLocalData(key); !json.empty())
      (void)engine::FromJson(json, value);
    return value;
  }
  template <class T>
  void Write(std::string_view key, const T& value) {
    SetUserStringLocalData(key, engine::ToJson(value));
  }
};

}  // namespace game
