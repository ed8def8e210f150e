// Small values that the game keeps on this device between runs, by key:
//   auto& settings = Run::Get<SettingsStore>();
//   settings.SetInt("Volume", settings.GetInt("Volume", 10) - 1);
#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/core/JsonValue.h"
#include "engine/core/StopScope.h"

namespace engine {

class SettingsStore {
 public:
  SettingsStore() : SettingsStore("settings.json") {}
  ~SettingsStore() { Save(); }

  // The other value when the key is missing or holds a value of another kind.
  int GetInt(std::string_view key, int otherwise = 0) const;
  double GetFloat(std::string_view key, double otherwise = 0) const;
  std::string GetString(std::string_view key, std::string_view otherwise = "") const;
  bool Has(std::string_view key) const { return values_.contains(key); }

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, double value) { Set(key, value); }
  void SetString(std::string_view key, std::string_view value) { Set(key, value); }
  void Delete(std::string_view key);
  void DeleteAll();

  // Changes are written a moment later, and at the end of the run. This writes them at once.
  void Save();

 protected:
  explicit SettingsStore(std::string_view file);

 private:
  void Set(std::string_view key, JsonValue value);
  void Changed();

  const std::string path_;
  std::map<std::string, JsonValue, std::less<>> values_;
  bool changed_ = false;
  StopScope stop_;
};

// The same for tokens and passwords, which stay when the settings are cleared. Other users can't read either
// file.
class ProtectedStore : public SettingsStore {
 public:
  ProtectedStore() : SettingsStore("protected.json") {}
};

}  // namespace engine
