/*
 * Paints pictures into the corner colours of meshes. Each setter of MeshPicture stores its value
 * and calls Paint, which starts again from the untouched mesh_, so the setters may come in any
 * order and colours don't darken from call to call. PrefabLMData adds its template's maps to the
 * shared LightMaps and tells each of its MeshPictures which one to use.
 */
#include "game/base/components/MeshPicture.h"

#include "engine/core/Run.h"
#include "engine/render/Pictures.h"
#include "engine/render/Sticker.h"

namespace game {
namespace {

constexpr int kFineness = 64;  // corners along the longer side of a picture that stands by itself

// No finer than a mesh can show.
Bitmap PictureOf(const std::string& sprite) {
  Pictures& pictures = Run::Get<Pictures>();
  const Bitmap& image = pictures.Get(pictures.Find(sprite)).image;
  const float longer = float(std::max(image.size.x, image.size.y));
  // Brings the longer side to about 64, also from less: 256 by 32 becomes 64 by 8. A thin picture
  // of 1000 by 10 would end up with 0 rows, hence the 1.
  return Resize(image, glm::max(IVec2(Vec2(image.size) * (kFineness / longer)), IVec2(1)));
}

// `at` goes from 0 to 1 in both directions.
const uint8_t* PixelAt(const Bitmap& image, Vec2 at) {
  // A place of 1 would fall just past the end: in a row of 64 pixels it is held at 63.
  const IVec2 pixel = glm::clamp(IVec2(at * Vec2(image.size)), IVec2(0), image.size - 1);
  return &image.pixels[size_t(pixel.y * image.size.x + pixel.x) * 4];
}

// A sheet with a corner for each pixel.
MeshData Sheet(IVec2 pixels) {
  MeshData sheet;
  // Two at least, or a picture one pixel wide or high would divide by 0 at `corners - 1`.
  const IVec2 corners = glm::max(pixels, IVec2(2));
  const float width = float(pixels.x) / float(pixels.y);
  for (int y = 0; y < corners.y; ++y)
    for (int x = 0; x < corners.x; ++x) {
      const Vec2 at = Vec2(x, y) / Vec2(corners - 1);
      sheet.vertices.push_back({{(at.x - 0.5f) * width, at.y, 0}, {0, 0, -1}, {255, 255, 255, 255}});
      if (x == 0 || y == 0) continue;
      const auto here = uint32_t(y * corners.x + x), below = here - uint32_t(corners.x);
      for (const uint32_t corner : {here, below, below - 1, here, below - 1, here - 1})
        sheet.indices.push_back(corner);
    }
  return sheet;
}

void Multiply(Vertex& corner, const uint8_t* pixel) {
  for (int i = 0; i < 4; ++i) corner.color[i] = uint8_t(corner.color[i] * pixel[i] / 255);
}

}  // namespace

void MeshPicture::SetMesh(MeshData mesh) {
  mesh_ = std::move(mesh);
  Paint();
}

void MeshPicture::SetSprite(const std::string& sprite) {
  sprite_ = sprite;
  Paint();
}

void MeshPicture::SetLightMap(int index, Vec4 sizeAndCorner) {
  lightMap_ = index;
  lightPart_ = sizeAndCorner;
  Paint();
}

void MeshPicture::Paint() {
  Drawable* shown = object->GetOrAdd<Drawable>();
  if (sprite_.empty()) return shown->SetMesh(nullptr);
  const Bitmap picture = PictureOf(sprite_);
  const std::vector<LightMaps::Map>& maps = Run::Get<LightMaps>().maps;
  // An index outside the list, or a map without a colour picture, leaves the mesh unlit.
  const bool isLit = lightMap_ >= 0 && lightMap_ < std::ssize(maps) && !maps[size_t(lightMap_)].color.empty();
  const Bitmap light = isLit ? PictureOf(maps[size_t(lightMap_)].color) : Bitmap();

  MeshData painted = mesh_.vertices.empty() ? Sheet(picture.size) : mesh_;
  const Bounds box = painted.GetBounds();
  // A mesh without any width or height would have a size of 0 here and be divided by it below.
  const Vec2 low(box.min), size = glm::max(Vec2(box.max) - low, Vec2(1e-6f));
  for (Vertex& corner : painted.vertices) {
    Vec2 at = (Vec2(corner.position) - low) / size;
    at.x = 1 - at.x;  // who looks at its front has x on their left
    Multiply(corner, PixelAt(picture, at));
    // A lightPart_ of {0.5, 0.5, 0.5, 0} takes the place (0.5, 1) to (0.75, 0.5) on the map.
    if (isLit) Multiply(corner, PixelAt(light, at * Vec2(lightPart_) + Vec2(lightPart_.z, lightPart_.w)));
  }
  shown->SetMesh(std::make_shared<Mesh>(std::move(painted)));
}

// Without this the copy's entries would still name the template's pictures, and Awake would light
// those.
void PrefabLMData::OnCopied(const Copies& copies) {
  for (RendererInfo& info : rendererInfo) info.renderer = copies.Of(info.renderer.Get());
}

void PrefabLMData::Awake() {
  if (rendererInfo.empty()) return;
  std::vector<LightMaps::Map>& maps = Run::Get<LightMaps>().maps;
  // The maps go in before SetLightMap is called, since that paints at once and takes an index past
  // the end as no light. With 3 maps there already, the template's own map 1 becomes number 4.
  const int before = int(maps.size());
  maps.insert(maps.end(), lightmaps.begin(), lightmaps.end());
  for (const RendererInfo& info : rendererInfo)
    if (info.renderer) info.renderer->SetLightMap(before + info.lightmapIndex, info.lightmapOffsetScale);
}

}  // namespace game
