/*
 * Shows both pieces of equipment side by side, each with its level, its effect now and next, and
 * its price. ShowStart wires the buttons and fills both places; a click lets EquipmentManager try
 * the purchase and then draws both again. A place is an index into kEquipmentTypes and into each
 * of the arrays, so their order must agree.
 */
#include "game/minigames/merge/mushroom/EquipDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"

namespace game {

VIEW(EquipDialog, UI::Dialog)

namespace {

// What the player reads of that level, or of the next: how many of ten seedlings take after a neighbour, and
// in about how many mushrooms one is precious.
int EffectOf(EquipmentType type, int higher) {
  // For the humidifier the second number is in hundredths and is shown as tenths, rounded down: 75
  // gives 7.
  const std::pair<int, int> effect = Run::Get<EquipmentManager>().EffectAt(type, higher);
  return type == EquipmentType::Light ? Run::Get<GameLogicController>().PreciousOneIn(effect)
                                      : effect.second / 10;
}

}  // namespace

void EquipDialog::ShowStart() {
  for (size_t place = 0; place < std::size(kEquipmentTypes); ++place) {
    // This mark is only the pattern that Show copies, so it stays hidden itself.
    levelObj[place]->SetActive(false);
    btn_upgrade[place]->onClick.Add([this, place] { OnClickUpgrade(place); });
    Show(place);
  }
}

void EquipDialog::Show(size_t place) {
  const EquipmentType type = kEquipmentTypes[place];
  const auto& equipment = Run::Get<EquipmentManager>();
  const EquipmentConf& conf = *Run::Get<MushRoomConfDataManager>().FindEquipment(type);
  const int level = equipment.GetEquipmentLevelByEquipmentType(type);
  const bool isBest = level >= equipment.GetMaxLevel(type);
  text_title[place]->Set(LanguageHelper::Text(conf.Name));
  text_des[place]->Set(LanguageHelper::Format(conf.Desc, EffectOf(type, 0)));
  text_next[place]->object->SetActive(!isBest);
  // The next level's effect is read only below the best, as there are no numbers beyond it.
  if (!isBest) text_next[place]->Set(LanguageHelper::Format(conf.Desc + "_next", EffectOf(type, 1)));
  needResNum[place]->Set(isBest ? LanguageHelper::Text("mushroom_best")
                                : Phrase(std::to_string(MushroomValues::CoinsOf(
                                      equipment.GetEquipmentUpgradeCostByEquipmentType(type)))));
  goldIcon[place]->SetActive(!isBest);
  // The second argument gives the reason for a button that can't be used: the best level is
  // reached, or the gold is short.
  btn_upgrade[place]->SetInteractable(
      equipment.CanUpgradeEquipment(type),
      LanguageHelper::Text(isBest ? "mushroom_best" : "mushroom_equipment_price"));

  Object* marks = content[place]->object;
  // The old marks go before new ones are made, or each refresh would add to them. The pattern is
  // spared because the copies come from it: level 3 makes three.
  for (Object* mark : marks->Children())
    if (mark != levelObj[place].Get()) mark->DestroyNow();
  for (int mark = 0; mark < level; ++mark) Object::Instantiate(*levelObj[place], marks)->SetActive(true);
}

void EquipDialog::OnClickUpgrade(size_t place) {
  Run::Get<EquipmentManager>().UpgradeEquipment(kEquipmentTypes[place]);
  // The gold that one of them has cost may be missing for the other.
  for (size_t each = 0; each < std::size(kEquipmentTypes); ++each) Show(each);
}

}  // namespace game
