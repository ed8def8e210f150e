/*
 * Keeps the tiles of a layer and the scene objects drawn for them in two maps with the same cell
 * keys. Setting a tile changes only the data; the object follows when Show is called for that
 * cell. Show draws the tile it is given and never looks at the stored one, so a planned tile can
 * be seen without being in the layer.
 */
#include "game/map/roads/TileLayer.h"

#include "engine/core/Lookup.h"
#include "game/art/CellVariant.h"
#include "game/art/ModelView.h"
#include "game/art/land/Trails.h"
#include "game/rules/GridUtil.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/GameManager.h"

namespace game {

const Tile* TileLayer::Get(IVec3 cell) const { return FindValue(tiles_, cell); }

void TileLayer::Set(IVec3 cell, std::optional<Tile> tile) {
  if (tile)
    tiles_[cell] = *tile;
  else
    tiles_.erase(cell);
}

void TileLayer::Assign(Map tiles) {
  for (const auto& [cell, object] : objects_) {
    if (object) object->Destroy();
  }
  objects_.clear();
  tiles_ = std::move(tiles);
}

Object* TileLayer::Make(IVec3 cell, Tile tile, Object* parent) {
  const std::string model = Tile::Model(tile.type);
  if (model.empty()) return nullptr;
  Object* object = ModelView::Make(model, parent, VariantAt(cell));
  object->SetPosition(GridUtil::GetCellPositionFromGridCellIndex(cell));
  // The direction counts quarter turns: 3 turns the model by 270 degrees.
  object->SetLocalRotation(FromEuler({0, 90.f * float(tile.dir), 0}));
  if (Tile::GetInitFloorType(tile.type) == Tile::kEarthRoad) {
    // The ground itself shows it. The model is only seen while the editor tints it.
    object->Get<ModelView>()->SetVisible(false);
    object->Add<Trail>(tile.OpenSides());
  }
  return object;
}

void TileLayer::Show(IVec3 cell, std::optional<Tile> tile, Color tint) {
  // The lookup adds an empty entry for a new cell, so it has to be erased again below when no
  // object is made.
  Ref<Object>& object = objects_[cell];
  if (object) object->Destroy();
  object = tile ? Make(cell, *tile, GameManager::InitGameModule().spawnTransform) : nullptr;
  if (!object) {
    objects_.erase(cell);
    return;
  }
  if (tint == Color{1, 1, 1, 1}) return;
  auto* view = object->Get<ModelView>();
  Look look = view->GetLook();
  look.tint = tint;
  view->SetLook(look);
  view->SetVisible(true);
}

}  // namespace game
