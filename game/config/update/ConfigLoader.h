// The Configurator's files as records, each read once until it is updated. The game's own are in
// NewConfigTable.
#pragma once
#include <any>
#include <map>
#include <memory>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/update/Configurator.h"

namespace game {

class ConfigLoader {
 public:
  ConfigLoader() {
    onUpdated_ = Run::Get<Configurator>().onConfigUpdated.Subscribe(
        [this](const std::string& modelName) { cache_.erase(modelName); });
  }

  // Null when there is no such file, when it is no T, and when it was read as something else before.
  template <class T>
  std::shared_ptr<const T> LoadConfig(const std::string& modelName) {
    if (!cache_.contains(modelName)) Keep<T>(modelName, Run::Get<Configurator>().LoadFileContent(modelName));
    return Cached<T>(modelName);
  }
  template <class T>
  Task<std::shared_ptr<const T>> LoadConfigAsync(std::string modelName, std::stop_token stop) {
    if (!cache_.contains(modelName))
      Keep<T>(modelName, co_await Run::Get<Configurator>().LoadFileContentAsync(modelName, stop));
    co_return Cached<T>(modelName);
  }
  template <class T>
  Task<> PreloadConfig(std::string modelName, std::stop_token stop) {
    co_await LoadConfigAsync<T>(modelName, stop);
  }
  void ClearCache() { cache_.clear(); }

 private:
  template <class T>
  void Keep(const std::string& modelName, const std::optional<std::string>& text) {
    if (!text) return;
    T record;
    if (const std::string error = FromJson(*text, record, modelName); !error.empty())
      return LogInfo("{}", error);
    cache_[modelName] = std::make_shared<const T>(std::move(record));
  }
  template <class T>
  std::shared_ptr<const T> Cached(const std::string& modelName) const {
    const auto kept = cache_.find(modelName);
    const auto* record =
        kept == cache_.end() ? nullptr : std::any_cast<std::shared_ptr<const T>>(&kept->second);
    return record ? *record : nullptr;
  }

  std::map<std::string, std::any> cache_;
  Subscription onUpdated_;
};

}  // namespace game
