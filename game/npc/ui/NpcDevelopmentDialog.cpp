/*
 * Lists the workers on one tab and the stamina of those hired on the other. ShowStart picks the
 * tab, and Refresh then draws everything from the modules, on opening, on a tab change and on
 * RefreshNpcInfoDialogEvent. shown_ holds the page in view, and the toggles are made to follow it.
 * If the dialog was opened for one worker, an arrow is set on their cell once the list is filled.
 */
#include "game/npc/ui/NpcDevelopmentDialog.h"

#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(NpcDevelopItem, View)
VIEW(NpcDevelopmentDialog, UI::Dialog)

namespace {

// An empty stamina list means there is nothing to show on the second tab.
bool IsShowPowerTab() { return !GameManager::NpcStaminaModule().GetNpcStaminaList().empty(); }

}  // namespace

void NpcDevelopItem::SetItemData(int npcId) {
  const NpcDevelopmentModule& workers = GameManager::NpcDevelopmentModule();
  // Dereferenced at once, so the id must be one the module knows, as those from GetNpcBuffDataList
  // are.
  const NpcInfoAllData& npc = *workers.GetNpcInfoData(npcId);
  const bool isHired = npc.currentLevel > 0, isReady = workers.CheckNpcLevelup(npcId);
  object->name = npc.name;
  // Two questions give four looks: level 0 and ready is "CanUnlock", level 2 and not ready is
  // "UnLock".
  look->SetCurrentState(isHired ? (isReady ? "CanLevelUp" : "UnLock") : (isReady ? "CanUnlock" : "Lock"));
  npcIcon->sprite = NpcDevelopmentInfo::GetNpcIcon(npc.iconPath);
  typeIcon->sprite = NpcDevelopmentInfo::GetTargetIdSprite(NpcDevelopmentInfo::GetTargetId(npc));
  nameText->Set(NpcDevelopmentInfo::GetNpcName(npcId));
  expertText->Set(LanguageHelper::Text(NpcDevelopmentInfo::GetNpcExpertLanguageKey(npc.jobId)));
  levelText->Set(LanguageHelper::Format("friend_level", npc.currentLevel));
  lockLabelText->Set(LanguageHelper::Text(isReady ? "npc_tip_unlocked" : "npc_tip_locked"));
  const NpcHelp help = workers.HelpOf(npcId);
  helps->SetActive(help.itemId != 0 && workers.CheckNpcUnlock(npcId));
  productIcon->sprite = ItemArt::GetItemSprite(help.itemId);
  // The time saved: 60 alone and 45 together shows a duration of 15.
  helpText->Set(LanguageHelper::Format("npc_help", DateUtil::Duration(help.alone - help.together)));
  cultivateBtn->onClick.Set(
      [npcId] { GameManager::NpcDevelopmentModule().JumpNpcInfoPanel(npcId, NpcInfoType::Info); });

  // The pictures of hired workers sway, each at a pace of its own.
  sway_.Kill();
  // The sway runs from -3 to 3 degrees, so it must start at one end. A cell reused for somebody
  // not hired is set upright again. The pace comes from the id: 10 % 7 = 3 gives 1.2 + 0.3 = 1.5
  // seconds a swing.
  npcIcon->object->SetLocalRotation(FromEuler({0, 0, isHired ? -3 : 0}));
  if (isHired)
    sway_ = Tween::Rotate(npcIcon->object, FromEuler({0, 0, 3}), 1.2f + float(npcId % 7) / 10,
                          {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void NpcDevelopmentDialog::ShowStart() {
  for (const NpcDevelopmentType type : {NpcDevelopmentType::Npc, NpcDevelopmentType::Power}) {
    tab[size_t(type)]->onChanged.Add([this, type](bool isOn) {
      // Refresh sets the toggle of the page already shown; without the second check that could
      // lead back into OnTabSelect.
      if (isOn && type != shown_) OnTabSelect(type);
    });
  }
  Listen<RefreshNpcInfoDialogEvent>([this] { Refresh(); });
  RefreshGridLayout();
  // A request for the stamina page falls back to the workers while that page has nothing to list.
  shown_ = IsShowPowerTab() ? dialogContext.type : NpcDevelopmentType::Npc;
  Refresh();
  if (dialogContext.targetNpcId > 0) PointAtTarget();
}

// On a very wide screen the cells of the stamina grow, and the window with them.
void NpcDevelopmentDialog::RefreshGridLayout() {
  constexpr float kAdaptScreenWidth = 2200, kUsualScreenWidth = 1920;
  constexpr Vec2 kStandardItem{740, 164};
  const float screen = Box::Of(object->GetInParent<Canvas>()->object)->Size().x;
  if (screen < kAdaptScreenWidth) return;
  // Only the width beyond 2200 counts: a screen of 2392 gives 740 * 192 / 1920 = 74 more for each
  // cell, and the window grows by 74 for each column.
  const float gain = kStandardItem.x * (screen - kAdaptScreenWidth) / kUsualScreenWidth;
  stamina->cell = kStandardItem + Vec2(gain, 0);
  Box& window = *Box::Of(object);
  window.SetSize(window.Size() + Vec2(gain * float(stamina->columns), 0));
}

void NpcDevelopmentDialog::OnTabSelect(NpcDevelopmentType type) {
  if (type == NpcDevelopmentType::Power && !IsShowPowerTab())
    Toast("Please_unlock_NPC");
  else
    shown_ = type;
  // Needed after a refusal too: shown_ has not changed, so Refresh switches the toggle back to the
  // old page.
  Refresh();
}

void NpcDevelopmentDialog::Refresh() {
  const bool isPower = shown_ == NpcDevelopmentType::Power;
  tab[size_t(shown_)]->Set(true);
  const NpcDevelopmentModule& all = GameManager::NpcDevelopmentModule();
  const int cards = all.CardsForNext();
  whoComesNext->object->SetActive(cards > 0);
  whoComesNext->Set(
      all.PowerIsOpen()
          ? LanguageHelper::Format("npc_next_from", GameManager::PlayerData().GetItemNum(kNpcCardKey), cards)
          : LanguageHelper::Text("npc_who_first"));
  workers->object->SetActive(!isPower);
  stamina->object->SetActive(isPower);
  // Only the list in view is filled; the other waits until its tab is chosen.
  if (isPower)
    return stamina.Show(GameManager::NpcStaminaModule().GetNpcStaminaList(),
                        [](StaminaStateItem& cell, int npcId) { cell.SetData(npcId); });
  workers.Show(GameManager::NpcDevelopmentModule().GetNpcBuffDataList(),
               [](NpcDevelopItem& cell, const NpcInfoAllData* npc) { cell.SetItemData(npc->id); });
}

void NpcDevelopmentDialog::PointAtTarget() {
  const auto list = GameManager::NpcDevelopmentModule().GetNpcBuffDataList();
  const auto target = std::ranges::find(list, dialogContext.targetNpcId, &NpcInfoAllData::id);
  // A worker who is not in the list gets no arrow, and isTask stays as it was.
  if (target == list.end()) return;
  const int index = int(target - list.begin());
  GameManager::TaskModule().isTask = true;
  // Scrolling comes first, since the cell is looked up afterwards and may still be null.
  workers->ScrollTo(index);
  if (const NpcDevelopItem* cell = workers[index]) GameManager::TaskModule().AddArrow(*cell->object);
}

}  // namespace game
