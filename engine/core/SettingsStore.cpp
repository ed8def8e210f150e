/*
 * Holds settings in a map that is filled from a JSON file once and written back whole after
 * changes. Getters and setters touch only the map. The first change starts a one-second wait, and
 * Save ends that wait if it is called earlier, by the destructor for instance.
 */
#include "engine/core/SettingsStore.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Task.h"

namespace engine {

namespace {

Task<> SaveSoon(SettingsStore& store, std::stop_token stop) {
  co_await DelayUnscaled(1, stop);
  store.Save();
}

}  // namespace

SettingsStore::SettingsStore(std::string_view file) : path_(fmt::format("{}/{}", Files::DataFolder(), file)) {
  const std::optional<std::string> text = Files::Read(path_);
  // Without a file the map stays empty, and the getters return their defaults.
  if (!text) return;
  JsonValue document;
  const std::string error = FromJson(*text, document, path_);
  // Without the quotation from the file, which may hold tokens.
  if (!error.empty())
    LogError("all settings are back at their defaults: {}", error.substr(0, error.find("; last read")));
  for (const auto& [key, value] : document.Members()) values_[key] = value;
}

int SettingsStore::GetInt(std::string_view key, int otherwise) const {
  auto found = values_.find(key);
  const int64_t value = found != values_.end() && found->second.IsWhole() ? found->second.Int() : otherwise;
  // A whole number beyond int counts as missing: 3000000000 changes when cut to int, so the
  // default is returned.
  return int(value) == value ? int(value) : otherwise;
}

double SettingsStore::GetFloat(std::string_view key, double otherwise) const {
  auto found = values_.find(key);
  return found == values_.end() ? otherwise : found->second.Number(otherwise);
}

std::string SettingsStore::GetString(std::string_view key, std::string_view otherwise) const {
  auto found = values_.find(key);
  return found != values_.end() && found->second.IsText() ? found->second.Text() : std::string(otherwise);
}

void SettingsStore::Set(std::string_view key, JsonValue value) {
  auto [entry, isNew] = values_.try_emplace(std::string(key));
  // A new key counts as a change even if its value equals the empty entry just made; setting an
  // old value again writes nothing.
  if (!isNew && entry->second == value) return;
  entry->second = std::move(value);
  Changed();
}

void SettingsStore::Delete(std::string_view key) {
  auto found = values_.find(key);
  if (found == values_.end()) return;
  values_.erase(found);
  Changed();
}

void SettingsStore::DeleteAll() {
  values_.clear();
  Changed();
}

void SettingsStore::Changed() {
  // Later changes find the flag up and share the write that is already on its way.
  if (!std::exchange(changed_, true)) Forget(SaveSoon(*this, stop_.Token()));
}

void SettingsStore::Save() {
  if (!changed_) return;
  changed_ = false;
  // Ends a SaveSoon that still waits, as this write makes it needless.
  stop_.Stop();
  Files::WritePrivate(path_, ToJson(JsonValue(JsonValue::Object(values_.begin(), values_.end())), true));
}

}  // namespace engine
