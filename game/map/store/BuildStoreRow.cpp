/*
 * Fills one row of the build store from a BuildOffer and turns taps into the start of placing.
 * UpdateView stores the unit id, works out the offer once and hands it to ShowCondition and
 * ShowGain, so that both parts of the row go by the same state. The order counts: ShowCondition
 * writes the unlock text that UpdateView then gives to the back button. The click handlers start
 * again from the unit id, and a tap that leads to placing closes the dialogs first.
 */
#include "game/map/store/BuildStoreRow.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/rules/BuildRules.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/StealInfoDialog.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTitles.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(BuildStoreRow)

namespace {

using State = BuildOffer::State;

// The tutorial leaves the player only the building that it speaks of.
bool CanBeTapped(const BuildOffer& offer) {
  const GuideModule& guide = GameManager::GuideModule();
  // Outside the tutorial, and in the GuideTypeForOther guide, the offer's state decides alone. In
  // other guides the unit id and the guide decide, and the state isn't asked: a farmhouse passes
  // in its guide even if its offer isn't Open.
  if (!guide.IsInGuide() || guide.IsInGuide(GuideTypeForOther, 1)) return offer.state == State::Open;
  return (offer.unitId == kFarmhouse && guide.IsInGuide(GuideTypeForResidence, 2)) ||
         (offer.unitId == kPlowland && guide.IsInGuide(GuideTypeForAgriculture, 1)) ||
         (offer.unitId == kBakery && guide.IsInGuide(GuideTypeForBuild, 2));
}

// What else there is would be sold for little more than it takes: a building pays by the orders that it
// fills.
Phrase ForOrders(int unitId) {
  if (GameManager::AreaModule().OpenableAreaOf(unitId)) return LanguageHelper::Text("building_in_ruins");
  const std::vector<int>& goods = BuildingInfo::GetProductIdList(unitId);
  // An empty list of goods ends here too, since none_of holds for an empty range. Such a unit gets
  // no phrase.
  if (std::ranges::none_of(goods, LevelInfo::IsUnLock)) return {};
  if (GameManager::UserResourceManager().GetOwnBuildNum(unitId) == 0)
    return LanguageHelper::Text("building_new_orders");
  // Reached only by units that the player already owns and that make something unlocked. One
  // lacking product is enough for the phrase.
  const NeededItems needed = NeededItems::OfAll();
  const bool isLacking = std::ranges::any_of(goods, [&](int item) { return needed.IsLacking(item); });
  return isLacking ? LanguageHelper::Text("order_lacks_it") : Phrase();
}

}  // namespace

void BuildStoreRow::Awake() {
  // The handlers read unitId_ when the tap comes, so a row that is filled again for another unit
  // needs no new binding.
  back->onClick.Add([this] { OnClickButton(); });
  infoButton->onClick.Add([this] { OnClickInfoButton(); });
}

void BuildStoreRow::UpdateView(int unitId) {
  unitId_ = unitId;
  const BuildOffer offer(unitId);
  const bool isOpen = CanBeTapped(offer);
  object->name = BuildingInfo::GetBuildNameById(unitId);
  look->SetCurrentState(isOpen ? "Usable" : "Dimmed");
  icon->sprite = ItemArt::GetItemSprite(unitId);
  name->Set(ItemInfo::GetNameByUnitId(unitId));
  // Has to come before SetInteractable below, which reads the unlock text that this call writes.
  ShowCondition(offer);
  ShowGain(offer);
  // Level 0 stands for no further level to name: level 12 gives the next-level text with 12 in it,
  // 0 gives the text of the limit.
  const Phrase enough = offer.level ? LanguageHelper::Format("building_next_level", offer.level)
                                    : LanguageHelper::Text("building_toast_bdlimit");
  // The second argument is the reason that goes with the button's state. A row that is Open but
  // held back by the tutorial gets an empty one.
  back->SetInteractable(isOpen, offer.state == State::Full   ? enough
                                : offer.state != State::Open ? unlock->text
                                                             : Phrase());

  scoreContent->SetActive(offer.type == BuildingType::Garnish);
  score->Set(ItemInfo::GetItemCount(UserResourceManager::ScoreOf(unitId)));
  npcRestrict->SetActive(GameManager::UserResourceManager().MissingNpcs(unitId).has_value());
  infoButton->object->SetActive(offer.type == BuildingType::Special);
  // What can't be had is no news.
  if (offer.state != State::Open) NewBuildings().SetBuildNotNewLock(unitId);
  redPoint->SetActive(NewBuildings().GetUnitIsNewLock(unitId));
  TaskModule& tasks = GameManager::TaskModule();
  if (tasks.IsTask(0) && tasks.arrowInfo == unitId) tasks.AddArrow(*object);
}

void BuildStoreRow::ShowCondition(const BuildOffer& offer) {
  const int allowed = BuildingInfo::GetBuildNumberForLevel(unitId_);
  facts->SetActive(offer.type != BuildingType::Garnish);
  // With none allowed the count is hidden. Otherwise two owned out of five reads "2/5".
  number->object->SetActive(allowed > 0);
  number->Set(fmt::format("{}/{}", GameManager::UserResourceManager().GetOwnBuildNum(unitId_), allowed));

  // Locked and OffSeason share one look here; the unlock text below tells them apart.
  const bool isLocked = offer.state == State::Locked || offer.state == State::OffSeason;
  condition->SetCurrentState(isLocked ? "Locked" : offer.state == State::Full ? "Full" : "Open");
  nextLevel->object->SetActive(offer.state == State::Full && offer.level > 0);
  nextLevel->Set(LanguageHelper::Format("building_more_at", offer.level));
  // A stored building is put back without building time: the 0 hides the time below.
  const int seconds = offer.stored > 0 ? 0 : GameManager::BuffModule().GetBuffBuildTime(unitId_);
  timeContent->SetActive(offer.state == State::Open && seconds > 0);
  time->Set(DateUtil::Duration(seconds));
  unlock->Set(offer.state == State::Locked ? LanguageHelper::Format("building_unlocklevel", offer.level)
                                           : LanguageHelper::Text("festival_special"));
  // Stored copies take the place of the price. OnClickButton makes the same distinction when it
  // chooses TakeIn.
  if (offer.stored > 0)
    costContent->ShowStored(offer.stored);
  else
    costContent->Show(BuildingInfo::GetBuildCostById(unitId_, offer.copy), offer.state != State::Full);
  const std::vector<ItemConf>& toFinish = BuildingInfo::GetBuildCostAfterById(unitId_, offer.copy);
  // What is due at the end is shown just for a new building that can be started now, not for one
  // taken from storage.
  finishContent->SetActive(!toFinish.empty() && offer.stored == 0 && offer.state == State::Open);
  finishCosts->Show(toFinish);
}

void BuildStoreRow::ShowGain(const BuildOffer& offer) {
  const Phrase use = offer.state == State::Open ? ForOrders(unitId_) : Phrase();
  forOrders->object->SetActive(!use.empty());
  forOrders->Set(use);
  const bool isHome = offer.type == BuildingType::Tenement || offer.type == BuildingType::Community;
  const bool works = offer.type == BuildingType::Factory || offer.type == BuildingType::Till;
  const int needed = BuildingInfo::GetBuildConditionPopulationById(unitId_, offer.copy);
  // The comparison is strict: with 40 needed, a population of 39 shows the people part of a
  // workplace and 40 hides it.
  const bool areMissing = GameManager::PlayerData().Population() < needed;
  peopleContent->SetActive(isHome ? offer.state != State::Locked
                                  : works && areMissing && offer.state == State::Open);
  // Reads what the line above has just set, so the two can't change places. The gain gives way
  // whenever the people part is shown.
  gain->Set(offer.type == BuildingType::Garnish || peopleContent->ActiveSelf() ? Phrase()
                                                                               : TaskTitles::GainOf(unitId_));
  if (isHome) {
    const int people = BuildingInfo::GetBuildPopulation(unitId_, offer.copy);
    return description->Set(LanguageHelper::Format("number", "+" + ItemInfo::GetItemCount(people)));
  }
  // Written even when peopleContent is hidden; the text is then simply not seen.
  description->Set(LanguageHelper::Format("need1", BuildCosts::Short(std::to_string(needed))));
}

void BuildStoreRow::OnClickButton() const {
  const BuildOffer offer(unitId_);  // the row goes with the store
  NewBuildings().SetBuildNotNewLock(offer.unitId);
  redPoint->SetActive(false);
  if (!BuildDataManager::CheckByUnitId(offer.unitId)) return;
  // The row may be gone after this call. What needs its parts, such as the red point, is done
  // before, and the steps below read the local offer instead of unitId_.
  GameManager::UIModule().CloseAllDialogs();
  // A unit that belongs to an area to jump to ends here: the player is led there and no placing
  // begins.
  if (GameManager::AreaModule().JumpToAreaOf(offer.unitId)) return;
  if (BuildRules::IsDrawn(offer.unitId))
    RoadEdit::StartDrawing(offer.unitId);
  else
    Run::Get<BuildManager>().StartBuilding(offer.unitId,
                                           offer.stored > 0 ? BuildUseType::TakeIn : BuildUseType::Normal);
}

void BuildStoreRow::OnClickInfoButton() const {
  Phrase text = LanguageHelper::Text(fmt::format("SpecialBuildInfoDesc{}", unitId_));
  // When people are missing, a line is added with the demand and the present count, such as
  // "(1/3)" for one of three.
  if (const auto npcs = GameManager::UserResourceManager().MissingNpcs(unitId_)) {
    const Phrase job =
        LanguageHelper::Text(NpcDevelopmentInfo::GetNpcExpertLanguageKey(NpcType(npcs->npcType)));
    const int count = GameManager::NpcDevelopmentModule().CountNpcs(npcs->npcType, npcs->npcLevel);
    text += "\n" + LanguageHelper::Format("building_npc_content1", npcs->npcNum, npcs->npcLevel, job) +
            fmt::format("({}/{})", count, npcs->npcNum);
  }
  StealInfoDialog::ShowDialog({ItemInfo::GetNameByUnitId(unitId_), text, LanguageHelper::Text("confirm")});
}

}  // namespace game
