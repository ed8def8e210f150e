/*
 * Decides what happens when goods don't fit into a store, and opens the window only for a store
 * that has reached its highest level. ShowDialog() first plays a guide or offers the missing
 * materials, then settles the answer for the caller; ShowStart() fills the window from the type in
 * its context.
 */
#include "game/player/warehouse/StashFullDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashFullDialog, UI::Dialog)

bool StashFullDialog::ShowDialog(StashType type) {
  const GuideModule& guide = GameManager::GuideModule();
  // A running guide isn't interrupted by an offer or a window.
  if (guide.IsInGuide()) return false;
  // Until the guide about a full store has been done, it takes the place of the offer.
  if (guide.IsGuideUnDo(GuideTypeStashFull))
    GameManager::NewGuideModule().AutoPlayGuide();
  else
    MissingResources::AskForOffer(GameManager::StashModule().GetUpgradeCost(type),
                                  ws::ReportActionTypeStoreLevelUp);
  UIModule& ui = GameManager::UIModule();
  // A window that is already open keeps the answer at true, and no second one is laid over it.
  if (ui.FindDialog<StashFullDialog>()) return true;
  // A store at level 4 of 6 can still grow, so the caller goes on. At 6 of 6 the window opens.
  if (GameManager::PlayerData().GetStashLevelByStashType(type) < StashModule::GetStageMaxLevel(type))
    return false;
  UI::Show<StashFullDialog>({type});
  return true;
}

void StashFullDialog::ShowStart() {
  const StashType type = dialogContext.stashType;
  icon->sprite = GetStashIcon(type);
  confirm->onClick.Add([type] { StashDialog::ShowDialog(type); });
  title->Set(LanguageHelper::Format("all_insufficient_warehouse",
                                    LanguageHelper::Text(GetStashLanguageKeyByStashType(type))));
}

}  // namespace game
