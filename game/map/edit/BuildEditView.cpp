// What the edit frame shows and says.
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/art/land/HomeLand.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BeautyTexts.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/store/BuildCosts.h"
#include "game/map/store/BuildOffer.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Buildable.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// The text key of why it can't stand there; none when it can.
std::string_view WhyNot(const Selectable& held) {
  // CheckIfCanBuild gives the verdict and FindObstacle only the reason. An obstacle without a case
  // of its own falls to the default, so a refusal always yields a key; Update relies on that,
  // taking an empty key to mean that the building can stand.
  if (held.object->Get<Buildable>()->CheckIfCanBuild()) return {};
  const Craftable& unit = held.Craft();
  switch (Run::Get<Placement>().FindObstacle(unit.unitId, unit.Cell(), unit.Dir())) {
    case Obstacle::NoLand:
      return "building_never_here";
    case Obstacle::ForeignLand:
      return "building_not_your_land";
    case Obstacle::Terrain:
      return unit.unitId == kBridge ? "building_needs_water" : "building_wrong_ground";
    default:
      return "building_in_the_way";
  }
}

}  // namespace

void BuildEdit::Update() {
  KeepHeldInSight();
  const std::string_view whyNot = selectObject ? WhyNot(*selectObject) : "";
  std::string_view key = whyNot;
  if (!selectObject)
    key = IsTmpBuild() ? "stash_mode_hint" : "building_pick_hint";
  else if (whyNot.empty())
    key = IsTmpBuild() ? "stash_held_hint" : isNext_ ? "building_next_hint" : "building_move_hint";
  const int unitId = selectObject ? selectObject->UnitId() : 0;
  // The hint, the button and the skin are set again only when the key or the unit changes. The
  // keys for a place that is refused differ from the others, so a change from free to blocked
  // always gets past this line. No key is empty, so the first frame does too.
  if (hintFor_ == std::pair(key, unitId)) return;
  hintFor_ = {key, unitId};
  // The materials are named only for a new building that fits where it is held; an empty phrase
  // falls back to the ordinary hint.
  const Phrase materials =
      unitId && whyNot.empty() && IsFirstBuild() ? BuildCosts::ToFinish(unitId) : Phrase();
  if (!materials.Str().empty())
    hint->Set(LanguageHelper::Format("building_finish_needs", materials));
  else
    hint->Set(unitId ? LanguageHelper::Format(key, ItemInfo::GetNameByUnitId(unitId))
                     : LanguageHelper::Text(key));
  confirmButton->grey = !whyNot.empty();
  hint->skin = whyNot.empty() ? "toast" : "toast/alert";
}

void BuildEdit::MultiModeShow() {
  // Nothing calls this each frame, so whoever changes the mode or the hand must call it
  // afterwards, or the old buttons stay.
  const bool isIdle = type_ == BuildEditType::Multi && !selectObject;
  editModeTag->object->SetActive(!IsFirstBuild());
  editModeTag->Set(LanguageHelper::Text(IsTmpBuild() ? "stash_mode_title" : "building_edit_mode"));
  buildEditSingle->SetActive(selectObject || type_ == BuildEditType::Single);
  tmpBuildButton->object->SetActive(isIdle);
  ownButton->object->SetActive(isIdle &&
                               !BuildOffer::Units(BuildingType::Garnish, GarnishType::Owned).empty());
  tmpEnd->SetActive(IsTmpBuild() && !selectObject);
  stashPanel->object->SetActive(IsTmpBuild());
  decorScore->SetActive(!IsTmpBuild());
  returnButton->object->SetActive(isIdle);
  roadButton->object->SetActive(isIdle);
  const int beauty = GameManager::UserResourceManager().GetDecorScore();
  decorScoreText->Set(std::to_string(beauty));
  decorGoal->Set(BeautyTexts::Goal(beauty));
}

void BuildEdit::KeepHeldInSight() {
  constexpr float kRest = 0.3f;  // seconds: a hand that goes on to another place needs no help
  auto& camera = Run::Get<CameraPerspective>();
  // While the camera moves or the hand hasn't rested, the cell isn't noted, so the next frame
  // tries again. Once noted, it is left alone: a building held at one cell is brought into sight
  // once, and a player who then scrolls away isn't pulled back. Moving it by one cell starts this
  // anew.
  if (!selectObject || heldInSightAt_ == selectObject->Craft().Cell() || camera.GetCameraMove() ||
      !GameManager::UIModule().HasRested(kRest))
    return;
  heldInSightAt_ = selectObject->Craft().Cell();
  camera.KeepInSight(selectObject->object->Position());
}

void BuildEdit::SayWhetherItStays(const SelectableBase* tapped) const {
  if (selectObject || GameManager::GuideModule().IsInGuide()) return;
  const auto* building = dynamic_cast<const Selectable*>(tapped);
  const auto* land = Run::Get<World>().FindByType<HomeLand>();
  const auto ray = Run::Get<PlayerControlsMouse>().GetMouseCameraRay();
  // Three cases: a Selectable is judged by its unit, something else by whether its type is Build,
  // and a tap on nothing by whether the pointer's ray meets a wild thing of the land. Without a
  // land or a ray, the last case says nothing.
  const bool stays = building ? BuildManager::CheckIsNotMoveBuild(building->UnitId())
                     : tapped ? tapped->SelectType() == SelectableType::Build
                              : land && ray && land->MeetsWildThing(*ray);
  if (stays) EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text("building_immobile_toast"));
}

}  // namespace game
