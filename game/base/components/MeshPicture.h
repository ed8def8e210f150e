// Shows a picture on a thing of the scene:
//   object->Add<MeshPicture>()->SetSprite("golden_ticket");
// Meshes have colours at their corners and no textures, so a mesh shows as much of a picture as it has
// corners.
#pragma once
#include "engine/render/MeshData.h"
#include "engine/stage/Drawable.h"

namespace game {

// Pictures of light and shade that were reckoned beforehand, for the things of the scene.
struct LightMaps {
  struct Map {
    std::string color, direction;
  };
  std::vector<Map> maps;
};

class MeshPicture : public Component {
 public:
  // The mesh to paint, from its front. Without one the picture stands upright by itself, one unit high.
  void SetMesh(MeshData mesh);
  // A name as Image::sprite takes it; "" shows nothing.
  void SetSprite(const std::string& sprite);
  const std::string& Sprite() const { return sprite_; }
  // Lays a part of one of the LightMaps over it: the part's size in x and y, its corner in z and w, all from
  // 0 to 1. -1: none.
  void SetLightMap(int index, Vec4 sizeAndCorner = {1, 1, 0, 0});
  int LightMap() const { return lightMap_; }

 private:
  void Paint();

  MeshData mesh_;
  std::string sprite_;
  int lightMap_ = -1;
  Vec4 lightPart_{1, 1, 0, 0};
};

// The light maps that a template brings along, and which part of them belongs to which of its things.
class PrefabLMData : public Component {
 public:
  struct RendererInfo {
    Ref<MeshPicture> renderer;
    int lightmapIndex = 0;  // among the template's own
    Vec4 lightmapOffsetScale{1, 1, 0, 0};
  };
  std::vector<RendererInfo> rendererInfo;
  std::vector<LightMaps::Map> lightmaps;

  void Awake() override;
  void OnCopied(const Copies& copies) override;
};

}  // namespace game
