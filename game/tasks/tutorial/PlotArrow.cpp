/*
 * Leads the player over up to six farm plots, marking the current one with a bouncing arrow or
 * with a glow and a hand. GetSoilAll sorts the plots as they are walked and starts from nextSoil_;
 * GetSoilList keeps those that fit the task, and UpdateArrow marks the first of them. SetNextSoil
 * stores the marked plot in nextSoil_, so each mark also decides where the next search begins.
 */
#include "game/tasks/tutorial/PlotArrow.h"

#include "engine/animation/Tween.h"
#include "game/art/ModelView.h"
#include "game/map/BuildDataManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Attention.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {

// --- The way over the fields ---

constexpr size_t kPlotsInRow = 3, kRowsToWalk = 2;

// Six plots at x 0 and 1 with z 0 to 2 come out as (0,0), (0,1), (0,2), (1,2), (1,1), (1,0). A row
// is three neighbours in the order of x, whether or not their x is equal.
void PlotArrow::SortAsWalked(std::vector<Soil*>& soils) {
  const auto x = [](const Soil* soil) { return soil->GetGridPos().x; };
  const auto z = [](const Soil* soil) { return soil->GetGridPos().z; };
  std::ranges::stable_sort(soils, {}, x);
  for (size_t from = 0; from < soils.size(); from += kPlotsInRow) {
    // The last row may be short: with seven plots the third span starts at 6 and holds one.
    const std::span row = std::span(soils).subspan(from, std::min(kPlotsInRow, soils.size() - from));
    const bool isWayBack = from / kPlotsInRow % 2 == 1;
    std::ranges::stable_sort(row, {}, [&](const Soil* soil) { return isWayBack ? -z(soil) : z(soil); });
  }
}

std::vector<Soil*> PlotArrow::GetSoilAll() const {
  std::vector<Soil*> soils;
  const BuildDataManager& map = Run::Get<BuildDataManager>();
  for (const BuiltConstructionData* plot : map.GetUnits(kPlowland)) {
    const Construction* construction = map.GetConstruction(plot->uid);
    // A plot that has no construction in the scene, or one without Soil, is left out, so the list
    // holds no null.
    if (Soil* soil = construction ? construction->object->Get<Soil>() : nullptr) soils.push_back(soil);
  }
  SortAsWalked(soils);
  // Cut after sorting, so the six with the lowest x remain, and before rotating, so they are the
  // same six wherever the walk stands.
  soils.resize(std::min(soils.size(), kPlotsInRow * kRowsToWalk));
  // From the fourth of six plots the order becomes 4, 5, 6, 1, 2, 3. If nextSoil_ is null or not
  // among them, the walk starts at the first.
  if (const auto next = std::ranges::find(soils, nextSoil_.Get()); next != soils.end())
    std::ranges::rotate(soils, next);
  return soils;
}

std::vector<Soil*> PlotArrow::GetSoilList(bool isCollect) const {
  std::vector<Soil*> soils = GetSoilAll();
  // Erasing keeps the order, so the front of the result is the next fitting plot of the walk,
  // counting the current one.
  std::erase_if(soils, [&](const Soil* soil) {
    return isCollect ? !soil->plant || !soil->plant->CanHarvest(true) : bool(soil->plant);
  });
  return soils;
}

// --- The arrow ---

void PlotArrow::UpdateArrow(bool isCollect, Soil* soil, bool isFlash) {
  // Without a flash this only ends an earlier glow and remembers the plot; the next call without a
  // plot searches from there.
  if (soil) return SetNextSoil(*soil, isFlash, false);
  const std::vector<Soil*> left = GetSoilList(isCollect);
  if (left.empty()) return RemoveArrow();
  SetNextSoil(*left.front(), isFlash, true);
}

void PlotArrow::UpdateSoilArrow(bool isCollect, Soil* soil, bool isFlash) {
  const GuideModule& guide = GameManager::GuideModule();
  if (guide.IsInGuide(GuideTypeForSeed, 1) || guide.IsInGuide(GuideTypeForSeed, 2) ||
      guide.IsInGuide(GuideTypeForHarvest, 2))
    UpdateArrow(isCollect, soil, isFlash);
}

void PlotArrow::NewGuideUpdateArrow(bool isCollect, Soil* soil, bool isFlash) {
  const int guide = GameManager::NewGuideModule().GetCurrentGuideType();
  if (guide == GuideTypeForHarvestNew || guide == GuideTypeForSeedNew) UpdateArrow(isCollect, soil, isFlash);
}

void PlotArrow::SetNextSoil(Soil& soil, bool isFlash, bool addArrow) {
  // Ends the old glow before flashing_ is overwritten; otherwise that plot would go on glowing
  // with nothing left to stop it.
  EndFlash();
  nextSoil_ = &soil;
  if (isFlash) {
    if (arrow_) arrow_->Destroy();
    flashing_ = &soil;
    soil.object->GetOrAdd<BuildPerformance>()->IsStartChangerColor(true);
    if (BubblePrefabBase* hand = GameManager::BubbleModule().CreateGuideBubble(*soil.object))
      bubble_ = hand->object;
  } else if (addArrow) {
    // Higher, it would seem to point at what is behind the plot.
    constexpr float kAboveCrop = 2.2f, kAboveGround = 0.2f;
    // An arrow that is already on this plot stays, so repeated calls don't restart its bounce.
    if (arrow_ && arrow_->Parent() == soil.object) return;
    if (arrow_) arrow_->Destroy();
    arrow_ = Add3DArrow(*soil.object, {0, soil.plant ? kAboveCrop : kAboveGround, 0});
  }
}

void PlotArrow::EndFlash() {
  if (flashing_) flashing_->object->Get<BuildPerformance>()->IsStartChangerColor(false);
  flashing_ = nullptr;
  if (bubble_) bubble_->Destroy();
}

// Leaves nextSoil_ alone, so a later search goes on from the same place; ResetNextSoil is what
// starts the walk anew.
void PlotArrow::RemoveArrow() {
  EndFlash();
  if (arrow_) arrow_->Destroy();
  arrow_ = nullptr;  // it lasts to the end of the frame
}

namespace {

// Until then its arrow is unseen: beside gains that fly, or right before a new level's star, it would seem to
// be left over.
class ComesOnceCalm : public Component {
 public:
  explicit ComesOnceCalm(Object& arrow) : arrow_(&arrow) {}
  void Update() override {
    if (!Run::Get<Attention>().IsCalm()) return;
    arrow_->SetActive(true);
    // Comes last because it takes this very component off. The arrow then stays visible even if
    // the calm ends.
    object->Remove(this);
  }

 private:
  Object* arrow_;
};

}  // namespace

// Builds two objects: the outer one holds the offset and is returned, the inner one carries the
// model, the turn and the bounce.
Object* PlotArrow::Add3DArrow(Object& parent, Vec3 offset) {
  Object* arrow = Object::Create("3DArrow(Clone)", &parent);
  arrow->SetLocalPosition(offset);
  // The inner one moves, so that nobody has to know about that who places the arrow.
  Object* moving = Object::Create("anim", arrow);
  moving->Add<ModelView>()->Show("angle_model");
  // Hidden until ComesOnceCalm, which sits on the outer object, switches it on.
  moving->SetActive(false);
  arrow->Add<ComesOnceCalm>(*moving);
  // The arrow turns its broad side to the camera, and leans back into the light.
  moving->SetRotation(Run::Get<TheCamera>().GetFacingRotation() *
                      glm::angleAxis(glm::radians(35.f), Vec3(1, 0, 0)));
  // Half a second one way and half a second back make one bounce a second.
  Tween::Move(moving, {0, 0.6f, 0}, 0.5f,
              {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  return arrow;
}

}  // namespace game
