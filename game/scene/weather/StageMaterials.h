// Values by which a stage of the day changes single surfaces, beyond its light. Each is known by its
// material, without folder and ending, and a name, and whoever draws that surface asks for it.
#pragma once
#include <map>
#include <string>

#include "engine/animation/Tween.h"

namespace game {

struct MapValue;

enum class MatValueType { Int, Float, Color, TextureScale, TextureOffset, Texture };

class StageMaterials {
 public:
  static constexpr std::string_view kGrass = "MapGrass_V2_Mat", kSea = "MapSea_Mat";

  ~StageMaterials();

  // Numbers and colours get there within `seconds`, all else at once. With `isStepped` they go through the
  // change's values in between, each for the same time.
  void SwitchShader(const std::string& material, const MapValue& change, float seconds, bool isStepped);

  // As many numbers as it has, then ones; `fallback` until a stage has set it.
  Vec4 Get(std::string_view material, std::string_view name, Vec4 fallback) const;

 private:
  struct Value {
    Vec4 numbers{1};
    Tween blend;
  };
  std::map<std::pair<std::string, std::string>, Value> values_;
};

}  // namespace game
