// A group of assets that the server offers in place of the built-in ones. A bundle is one template, one file
// of clips or one sound: never code, and no setting. It is fetched and kept under its checksum.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

struct AssetBundle {
  std::string name;  // as in engine/core/AssetPatches.h
  std::string hash;  // MD5
  int64_t size = 0;
  FIELDS(name, hash, size)
};

struct AssetManifest {
  std::vector<AssetBundle> bundles;
  FIELDS(bundles)
};

// When a manifest's bundles are fetched: after asking at the start, in the background, or with their
// mini-game.
struct UpdateType {
  static constexpr int Required = 0, Optional = 1, OnDemand = 2;
};

}  // namespace game
