/*
 * Stores tiles by cell, and beside them the objects that show them. Set changes only the data and
 * Show only the scene, so a lasting change needs both calls, while Show alone can display a tile
 * that isn't stored.
 */
#include "game/map/TileLayer.h"

#include "game/art/ModelView.h"
#include "game/map/GridUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/InitGameModule.h"

namespace game {

const Tile* TileLayer::Get(IVec3 cell) const {
  const auto found = tiles_.find(cell);
  return found == tiles_.end() ? nullptr : &found->second;
}

void TileLayer::Set(IVec3 cell, std::optional<Tile> tile) {
  if (tile)
    tiles_[cell] = *tile;
  else
    tiles_.erase(cell);
}

void TileLayer::Clear() {
  for (const auto& [cell, object] : objects_) {
    if (object) object->Destroy();
  }
  objects_.clear();
  tiles_.clear();
}

void TileLayer::Show(IVec3 cell, std::optional<Tile> tile, Color tint) {
  Ref<Object>& object = objects_[cell];
  if (object) object->Destroy();
  object = nullptr;
  const std::string model = tile ? Tile::Model(tile->type) : "";
  // No tile, or a type without a model, leaves the cell without an object or an entry.
  if (model.empty()) {
    objects_.erase(cell);
    return;
  }
  // The last argument depends on the cell alone, so a tile that is shown again there gets the same
  // number: cell (2, 0, 3) gives 62 + 51 = 113.
  object = ModelView::Make(model, GameManager::InitGameModule().spawnTransform, cell.x * 31 + cell.z * 17);
  object->SetPosition(GridUtil::GetCellPositionFromGridCellIndex(cell));
  object->SetLocalRotation(FromEuler({0, 90.f * float(tile->dir), 0}));
  if (tint == Color{1, 1, 1, 1}) return;
  auto* view = object->Get<ModelView>();
  Look look = view->GetLook();
  look.tint = tint;
  view->SetLook(look);
}

}  // namespace game
