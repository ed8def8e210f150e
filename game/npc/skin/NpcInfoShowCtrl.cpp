/*
 * Builds a small stage far from the island and puts one worker on it, whom windows see through the
 * stage's own camera. InitNpcModelShow sets up the figure; until then poses and celebrations do
 * nothing. Clothes go through SoldierRunBase. The tween and the player's drag turn the same parent
 * object, so a drag is ignored while the tween runs.
 */
#include "game/npc/skin/NpcInfoShowCtrl.h"

#include "engine/core/Scheduler.h"
#include "engine/stage/SceneImage.h"
#include "game/art/ModelView.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/fsm/NpcEffects.h"
#include "game/npc/fsm/NpcPose.h"
#include "game/npc/skin/SoldierRunBase.h"
#include "game/shell/GameManager.h"

namespace game {

WIDGET(NpcShowPanelModelCtrl)

namespace {

constexpr int kLayer = 7;
constexpr Vec3 kBeyondTheSea(1000, 0, 1000);  // where the island's camera never looks
constexpr float kCameraYaw = -35;             // the sun shines from the upper left

Object* AddFigure(std::string_view model, Object* parent) {
  Object* figure = Object::Create(model, parent);
  figure->layer = kLayer;
  figure->Add<ModelView>()->Show(model);
  return figure;
}

}  // namespace

Object* NpcInfoShowCtrl::Create() {
  Object* root = Object::Create("NpcInfoShow");
  root->SetActive(false);
  root->SetLocalPosition(kBeyondTheSea);
  // The eye below has a half turn of its own, which cancels this one, so the camera looks along
  // kCameraYaw: 145 + 180 = 325, the same as -35.
  root->SetLocalRotation(FromEuler({0, kCameraYaw + 180, 0}));
  auto* stage = root->Add<NpcInfoShowCtrl>();
  stage->npcModelParent_ = Object::Create("npcModelParent", root);
  AddFigure("turntable", stage->npcModelParent_)->SetLocalPosition({0, -0.2f, 0});

  Object* eye = Object::Create("Camera", root);
  eye->SetLocalPosition({0, 2.1f, 6.4f});
  eye->SetLocalRotation(FromEuler({10, 180, 0}));
  stage->camera = eye->Add<Camera>();
  stage->camera->SetEnabled(false);
  stage->camera->fieldOfView = 26;  // a jump for joy with a tall hat
  stage->camera->layers = 1u << kLayer;
  // Fully transparent, so that the picture has no backdrop of its own.
  stage->camera->background = Color{0, 0, 0, 0};
  stage->camera->light = Ambience::Noon();
  return root;
}

void NpcInfoShowCtrl::InitNpcModelShow(int npcId, const std::vector<int>& fashionIds) {
  // Stores the new id and compares the old one in one step. Celebrate uses model_ again after its
  // wait, so it is stopped before the figure is destroyed.
  if (std::exchange(npcId_, npcId) != npcId) {
    celebration_.Stop();
    if (model_) model_->DestroyNow();
    model_ = AddFigure(NpcDevelopmentInfo::GetNpcModel(npcId), npcModelParent_);
    model_->Add<SoldierRunBase>();
  }
  UpdateNpcModel(fashionIds);
}

void NpcInfoShowCtrl::UpdateNpcModel(const std::vector<int>& fashionIds) {
  if (model_) model_->Get<SoldierRunBase>()->RefreshNpcData(fashionIds);
}

void NpcInfoShowCtrl::RotationNpcModel(bool isFront) {
  const Quat wanted = FromEuler({0, isFront ? 0 : 180, 0});
  // Being at the wanted angle counts only at rest, as a running tween may still lead away from it.
  if (npcModelParent_->LocalRotation() == wanted && !rotation_.Running()) return;
  StopRotation();
  rotation_ = Tween::Rotate(npcModelParent_, wanted, 0.5f);
}

void NpcInfoShowCtrl::SetNpcRotation(float degrees) {
  if (!rotation_.Running())
    npcModelParent_->SetLocalRotation(npcModelParent_->LocalRotation() * FromEuler({0, degrees, 0}));
}

void NpcInfoShowCtrl::PlayNpcModelImpactAction() {
  if (model_) PlayPose(*model_, NpcPose::Impact);
}

void NpcInfoShowCtrl::PlayLevelUpState() {
  // Otherwise the earlier celebration would set Idle when its three seconds ran out, in the midst
  // of the new one.
  celebration_.Stop();
  if (model_) Forget(Celebrate(celebration_.Token()));
}

Task<> NpcInfoShowCtrl::Celebrate(std::stop_token stop) {
  RotationNpcModel(true);
  PlayPose(*model_, NpcPose::Festivities);
  NpcEffects::LevelUp(*model_);
  co_await Delay(3, stop);
  PlayPose(*model_, NpcPose::Idle);
}

void NpcShowPanelModelCtrl::Start() {
  object->GetOrAdd<SceneImage>()->camera = GameManager::NpcSkinModule().ShowCtrl().camera;
}

void NpcShowPanelModelCtrl::OnPointerClick(const PointerEvent& event) {
  // The release at the end of a drag is no tap.
  if (!event.dragging) GameManager::NpcSkinModule().ShowCtrl().PlayNpcModelImpactAction();
}

void NpcShowPanelModelCtrl::OnDrag(const PointerEvent& event) {
  // With the preset sensitivity, a delta.x of 100 turns the figure by -60 degrees.
  GameManager::NpcSkinModule().ShowCtrl().SetNpcRotation(-event.delta.x * sensitivity);
}

}  // namespace game
