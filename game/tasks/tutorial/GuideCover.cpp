// What GuideModule lays over the screen and the island: its layers, the veil, arrows.
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideMask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"

namespace game {

Object& GuideModule::GuideParent() {
  if (!canvas_) {
    canvas_ = Canvas::Create("GuideCanvas", UILayerConst::GuideLayerLowestDown);
    Run::Get<World>().Keep(*canvas_->object);  // there is a tutorial on another island, too
  }
  // Layers whose template has gone.
  for (Object* layer : canvas_->object->Children())
    if (layer->Children().Empty()) layer->Destroy();
  // A layer without children counts as abandoned, so the caller has to put something into this one
  // before the next call, which would destroy it otherwise.
  Box* layer = Box::Create("GuideModule", canvas_->object);
  layer->Stretch();
  return *layer->object;
}

void GuideModule::ShowMask() {
  if (!mask_) {
    Box* box = Box::Create("GuideMask", &GuideParent());
    box->Stretch();
    auto* veil = box->object->Add<Image>();
    veil->catchesTaps = true;
    veil->color = {0, 0, 0, 0.6f};
    box->object->Add<GuideMask>();
    mask_ = box->object;
  }
  mask_->SetActive(true);
  Run::Get<OpenThings>().Add(*mask_, {});
}

void GuideModule::CloseMask() {
  // Hidden and kept: the veil stays a child of its layer, so GuideParent doesn't clear that away
  // and ShowMask can bring the same one back.
  if (mask_) mask_->SetActive(false);
}

// Brings the arrows in line with the player's level; one that already stands is left alone. Both
// limits count: with minLevel 3 and maxLevel 5, level 5 is still due and level 6 is not.
void GuideModule::PlayGuide3DArrow() {
  for (PlayGuide3DArrowConditions& wanted : arrowConditions) {
    const int level = GameManager::PlayerData().Level();
    const bool isDue = level >= wanted.minLevel && level <= wanted.maxLevel && !IsGuideUnDo(wanted.guideType);
    const auto buildings = GameManager::UserResourceManager().GetConstructionAssets(wanted.buildId);
    if (!isDue || buildings.empty()) {
      if (wanted.arrow) wanted.arrow->Destroy();
    } else if (!wanted.arrow) {
      // Raised by the height of the collider; without one the arrow sits at the building's origin.
      const auto* collider = buildings.front()->Get<Collider>();
      wanted.arrow = Add3DArrow(*buildings.front(), {0, collider ? collider->GetBounds().Size().y : 0, 0});
    }
  }
}

}  // namespace game
