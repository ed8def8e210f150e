// What downloaded assets add to the start.
#include <benchmark/benchmark.h>

#include "engine/core/AssetPatches.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "game/config/update/AssetVersionManager.h"

namespace game {
namespace {

// Limit: 20 ms.
void Checking500Bundles(benchmark::State& state) {
  engine::Run run;
  // Stores the bytes in a file named after their MD5 and returns that hash, so the manifest's
  // entry and the file's name can't differ.
  const auto keep = [](const std::string& bytes) {
    engine::Files::Write(AssetVersionManager::Folder() + "/" + engine::Md5(bytes), bytes);
    return engine::Md5(bytes);
  };
  AssetManifest manifest;
  for (int i = 0; i < 500; ++i) {
    const std::string name = "Sound/" + std::to_string(i) + ".mp3";
    // A bundle's content is simply its own name, which gives 500 different files whose sizes and
    // hashes are true.
    manifest.bundles.push_back({name, keep(name), std::ssize(name)});
  }
  const std::string text = engine::ToJson(manifest);
  auto& assets = engine::Run::Get<AssetVersionManager>();
  // The manifest goes the same way as the bundles: stored under its hash, then announced with its
  // size. This must come before LoadVersions(), which is all that is timed.
  assets.ApplyChanges(
      {.assetVersion = 1, .entries = {{"Halcyra", "manifest", std::ssize(text), keep(text)}}});
  for (auto _ : state) assets.LoadVersions();
  if (engine::Run::Get<engine::AssetPatches>().paths.size() != 500) state.SkipWithError("not all are in use");
}
BENCHMARK(Checking500Bundles)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
