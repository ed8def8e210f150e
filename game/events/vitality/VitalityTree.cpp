/*
 * Keeps the tree's model and the button's picture in step with the vitality. The tree looks at the
 * value in each frame, since it may switch between the player and a visited friend, while the
 * button is updated by PlayerDataChangeEvent. Both find the stage with StageAt and its looks with
 * TreeOf.
 */
#include "game/events/vitality/VitalityTree.h"

#include "game/art/ModelView.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/events/VitalityModule.h"
#include "game/events/vitality/LineChartDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/rules/ItemIds.h"
#include "game/rules/LifeStages.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"

namespace game {

VIEW(VitalityBut, View)

void VitalityTree::Update() {
  const VisitHomeModule& visit = GameManager::VisitHomeModule();
  const int vitality = visit.IsVisitingFriend() ? visit.GetFriendResourceCount(kVitalityKey)
                                                : GameManager::PlayerData().Vitality();
  // Remembers the new value and stops when it is the old one. The start value of -1 lets any real
  // vitality through the first time.
  if (std::exchange(shownVitality_, vitality) == vitality) return;
  const LifeStageItem* stage = StageAt(VitalityModule::Config(), vitality);
  auto* tree = object->Get<ModelView>();
  // The vitality often changes within one stage; the model is then left alone.
  if (stage && tree && tree->Model() != VitalityModule::TreeOf(*stage))
    tree->Show(VitalityModule::TreeOf(*stage));
}

void VitalityBut::Start() {
  button->onClick.Add([] { UI::Show<LineChartDialog>(); });
  Listen<PlayerDataChangeEvent>([this] { UpdateUserResourceChange(); });
  // Fills the button before the first event comes.
  UpdateUserResourceChange();
}

void VitalityBut::UpdateUserResourceChange() {
  const int vitality = GameManager::PlayerData().Vitality();
  slider->max = float(VitalityModule::Config().lifeMax);
  slider->value = float(vitality);
  slider->text = std::to_string(vitality);
  // Without a matching stage the button keeps its picture.
  if (const LifeStageItem* stage = StageAt(VitalityModule::Config(), vitality))
    button->sprite = VitalityModule::TreeOf(*stage);
}

}  // namespace game
