/*
 * Keeps one pattern for each asset name and makes it when it is first asked for. Define stores how
 * it is made, LoadNewAsset makes and remembers it, and AddCache puts in a finished object instead.
 * The patterns hang below one inactive object, so they stay out of sight themselves.
 */
#include "game/shell/ResourceModule.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

// "a/b/Tree.v2.prefab" gives "Tree.v2". Without a slash npos + 1 wraps to 0, so the whole path is
// the name. Files of the same name in different folders share one asset.
std::string_view LoadByNameWithoutExtension(std::string_view path) {
  const std::string_view name = path.substr(path.find_last_of('/') + 1);
  return name.substr(0, name.find_last_of('.'));
}

}  // namespace

void ResourceModule::Define(std::string name, Make make) {
  assets_.insert_or_assign(std::move(name), Asset{std::move(make), {}});
}

ResourceModule::Asset* ResourceModule::Find(std::string_view path) {
  return FindValue(assets_, LoadByNameWithoutExtension(path));
}

Object* ResourceModule::Patterns() {
  if (!patterns_) {
    patterns_ = Object::Create("Patterns");
    patterns_->SetActive(false);
    Run::Get<World>().Keep(*patterns_);
  }
  return patterns_;
}

Object* ResourceModule::LoadNewAsset(std::string_view path) {
  game::ResourceModule& module = GameManager::ResourceModule();
  Asset* asset = module.Find(path);
  if (!asset) {
    LogWarning("LoadNewAsset value is null: {}", path);
    return nullptr;
  }
  // An entry that came from AddCache has no maker, so it gives null once its pattern is gone.
  if (!asset->pattern && asset->make) asset->pattern = asset->make(module.Patterns());
  return asset->pattern;
}

bool ResourceModule::AddCache(std::string_view path, Object& pattern) {
  game::ResourceModule& module = GameManager::ResourceModule();
  Asset& asset = module.assets_[std::string(LoadByNameWithoutExtension(path))];
  if (asset.pattern) return false;
  pattern.SetParent(module.Patterns(), false);
  asset.pattern = &pattern;
  return true;
}

void ResourceModule::UnLoadAsset(std::string_view path) {
  Asset* asset = GameManager::ResourceModule().Find(path);
  // The entry keeps its maker, so the next LoadNewAsset builds a new pattern.
  if (asset && asset->pattern) std::exchange(asset->pattern, nullptr)->Destroy();
}

bool ResourceModule::GetResourceIsEx(std::string_view path) {
  return GameManager::ResourceModule().Find(path) != nullptr;
}

}  // namespace game
