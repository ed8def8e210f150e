/*
 * Animates a building while it is carried, set down, constructed and left without work. Outline,
 * height, scale and the wait for the idle mark each have a tween of their own, killed before its
 * successor starts, so that no two drive the same property. A set scaffold_ means that
 * construction is on show: putting it up hides the model, and taking it down brings the model back
 * after a short delay.
 */
#include "game/scene/world/BuildPerformance.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "game/art/HalfBuilt.h"
#include "game/art/ModelView.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/npc/fsm/NpcPose.h"
#include "game/npc/skin/SoldierRunBase.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Attention.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Effects.h"
#include "game/scene/world/Fading.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

constexpr float kLiftSeconds = 0.5f;
constexpr float kLift = 1;
constexpr double kAdmired = 10;  // seconds

int UnitId(const Object& object) { return object.Get<Craftable>()->unitId; }

bool IsCrop(const Object& object) {
  return BuildDataManager::GetBuildTypeByUnitId(UnitId(object)) == BuildingType::Plant;
}

// Somebody hammers at the front, and dust flies, as long as the scaffold stands.
void AddBuilder(const Object& house, Object& scaffold) {
  constexpr float kAway = 0.5f, kDust = 0.4f, kBetween = 2.4f;  // each third blow
  const Bounds size = house.Get<ModelView>()->Size();
  Object* builder = ModelView::Make("builder");
  // In the house's own space: a quarter of the way to its right edge and half a unit before its
  // front. With max.x 2 and min.z -1 that is (0.5, 0, -1.5).
  builder->SetPosition(house.ToWorld({size.max.x / 4, 0, size.min.z - kAway}));
  builder->SetRotation(house.Rotation());
  // As a child of the scaffold the builder disappears together with it.
  builder->SetParent(&scaffold);
  DressUpUtil::Attach(*builder, FashionPartType::RightHand, "tool_hammer");
  PlayPose(*builder, NpcPose::Hammer);
  Tween::Chain(builder, {Tween::Pause(kBetween), Tween::Call([builder] { Effects::Dust(*builder, kDust); })},
               {.loops = Tween::kForever});
}

}  // namespace

void BuildPerformance::SetOutline(Color color) {
  auto* view = object->Get<ModelView>();
  if (!view) return;
  Look look = view->GetLook();
  look.outline = color;
  view->SetLook(look);
}

void BuildPerformance::EaseOutline(Color color) {
  constexpr float kSeconds = 0.15f;
  // Killed before the comparison, because a pulsing outline may have the wanted colour just now
  // and would pulse on after the early return.
  glow_.Kill();
  const auto* view = object->Get<ModelView>();
  if (!view || view->GetLook().outline == color) return;
  const auto show = [this](const Color& now) { SetOutline(now); };
  glow_ = Tween::Value<Color>(this, view->GetLook().outline, color, kSeconds, show);
}

void BuildPerformance::SetGhostly(bool on) {
  if (auto* view = object->Get<ModelView>())
    FadeTo(*view, on ? 0.3f : 1, palette::Alert.WithAlpha(on ? 0.6f : 0));
}

// --- Placing ---

void BuildPerformance::IsStartBuild(bool start) {
  // Crops are neither lifted nor outlined here.
  if (IsCrop(*object)) return;
  IsStartChangerColor(start);
  const float rest =
      Construction::IfHighBuilding(UnitId(*object)) ? Placement::kHighMapHeight : Placement::kMapHeight;
  // Only its height: the finger may take it elsewhere meanwhile.
  const auto setHeight = [this](const float& y) {
    object->SetLocalPosition({object->LocalPosition().x, y, object->LocalPosition().z});
  };
  lift_.Kill();
  // Starts from the present height, so reversing halfway causes no jump. Only the way down ends in
  // a thud.
  lift_ = Tween::Value<float>(this, object->LocalPosition().y, start ? kLift : rest, kLiftSeconds, setHeight,
                              {.ease = start ? Ease::OutBack : Ease::InBack,
                               .onComplete = start ? std::function<void()>() : [this] { Thud(); }});
}

void BuildPerformance::Thud() {
  // The building may have been switched off while it was sinking.
  if (!object->Active()) return;
  Squeeze(0.08f);
  const IVec3 cells = Placement::GetBuildBoundsById(UnitId(*object));
  // The longer side sets the size of the cloud: 2 by 3 cells give 3.
  Effects::Dust(*object, float(std::max(cells.x, cells.z)));
  GameManager::SoundModule().PlayClickBuildSound();
}

void BuildPerformance::ChangeColor(bool fits) {
  EaseOutline(fits ? Color{1, 1, 1, 0.8f} : Color{1, 0.15f, 0.1f, 0.9f});
  SetGhostly(!fits);
}

void BuildPerformance::SetInTheWay(bool on) { EaseOutline(palette::Gold.WithAlpha(on ? 1 : 0)); }

void BuildPerformance::IsStartChangerColor(bool on) {
  SetGhostly(false);
  // EaseOutline also kills the endless pulse started below, which would otherwise never stop.
  if (!on) return EaseOutline({1, 1, 1, 0});
  glow_.Kill();
  const auto breathe = [this](const float& alpha) { SetOutline({1, 1, 1, alpha}); };
  glow_ = Tween::Value<float>(this, 0.25f, 0.75f, 1, breathe,
                              {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  Squeeze();
}

void BuildPerformance::Squeeze(float part) {
  squeeze_.Kill();
  const auto to = [this](float height, float seconds) {
    // Height times width squared stays 1. A part of 0.08 first gives height 0.92 and width 1.043,
    // then 1.04 and 0.981, then 1. The part has to stay below 1, or the root is taken of zero or
    // less.
    const float wide = 1 / std::sqrt(height);  // it neither gains nor loses anything
    return Tween::Scale(object, {wide, height, wide}, seconds);
  };
  squeeze_ = Tween::Chain(object, {to(1 - part, 0.08f), to(1 + part / 2, 0.12f), to(1, 0.1f)});
}

// --- Construction ---

void BuildPerformance::CreateTempObjectForBuilding() {
  if (scaffold_) return;
  scaffold_ = PutUpScaffold(Placement::GetBuildBoundsById(UnitId(*object)), *object);
  // Without a scaffold the model stays visible.
  if (!scaffold_) return;
  object->Get<ModelView>()->SetVisible(false);
  AddBuilder(*object, *scaffold_);
}

void BuildPerformance::DestroyTempObjectForBuilding() {
  if (!scaffold_) return;
  // Once a cloud of dust hides the scaffold, the building springs up out of it.
  constexpr float kHides = 0.3f, kRises = 0.4f;
  static constexpr Vec3 kLow(1.15f, 0.35f, 1.15f);
  const IVec3 cells = Placement::GetBuildBoundsById(UnitId(*object));
  Effects::Dust(*object, float(std::max(cells.x, cells.z)));
  Run::Get<Attention>().AwaitChange(kHides + kRises);
  // The scaffold is taken out of the field at once, not after the delay. A second call then
  // returns early, and construction that restarts within these 0.3 s puts up its own scaffold,
  // which the callback leaves standing with the model still hidden.
  Invoke(kHides, [this, hidden = std::exchange(scaffold_, nullptr)] {
    if (hidden) hidden->Destroy();
    if (scaffold_) return;  // it is being built again
    object->Get<ModelView>()->SetVisible(true);
    // An older tween would overwrite the flattened scale set next.
    squeeze_.Kill();
    object->SetLocalScale(kLow);
    squeeze_ = Tween::Scale(object, 1, kRises, {.ease = Ease::OutBack});
  });
}

void BuildPerformance::PlayBuildFinishState() {
  const IVec3 cells = Placement::GetBuildBoundsById(UnitId(*object));
  Effects::BuildingFinish(*object, float(std::max(cells.x, cells.z)));
  squeeze_.Kill();
  squeeze_ = Tween::Chain(object, {Tween::Scale(object, 1.1f, 0.2f, {.ease = Ease::OutQuad}),
                                   Tween::Scale(object, 1, 0.2f, {.ease = Ease::InQuad})});
  // AddFactorFreeState holds the idle mark back until then.
  awakeUntil_ = Run::Get<Clock>().Time() + kAdmired;
}

// --- A workshop without work ---

void BuildPerformance::AddFactorFreeState() {
  // Clears the old mark and wait first, so repeated calls don't pile up marks.
  RemoveFactorFreeState();
  if (const double awake = awakeUntil_ - Run::Get<Clock>().Time(); awake > 0) {
    // Calls itself again once the rest has passed: 4 s after the finish it waits another 6, then
    // decides anew.
    sleep_ = Tween::Chain(this, {Tween::Pause(float(awake)), Tween::Call([this] { AddFactorFreeState(); })});
    return;
  }
  if (UnitId(*object) == kDecorationFactory && !GameManager::DecorationFactoryModule().HasActivityProducts())
    return;
  freeMark_ = Effects::IdleMark(*object);
}

void BuildPerformance::RemoveFactorFreeState() {
  // Cancels a pending wait too, or a workshop that has found work meanwhile would still get its
  // mark.
  sleep_.Kill();
  if (freeMark_) freeMark_->Destroy();
  freeMark_ = nullptr;
}

}  // namespace game
