/*
 * Fills the bubbles that explain an item. Each kind chooses its texts, by source or by usage, and
 * for a buff the first two put its worth in words instead. ShowBubble then lays them out: a home's
 * description goes to the line about people, any other to the plain one, which is hidden when
 * empty.
 */
#include "game/items/CommonItemBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/GoldenPassModule.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {

VIEW(CommonItemBubble, View)
VIEW(PassRewardBubble, View)
VIEW(SourceItemBubble, View)

namespace {

Phrase BuffWords(int buffId, int value) {
  return LanguageHelper::Text(ItemInfo::GetBuffConfById(buffId).key) + " " +
         GoldenPassModule::BuffAmount(buffId, value);
}

}  // namespace

void ItemBubble::ShowBubble(int unitId, const ItemInfo::Texts& texts) {
  // This relies on the order of BuildingType: whatever comes up to and including Community counts
  // as a home. The item type is tested first, so only buildings are looked up as such.
  const bool isHome = TypeOfItem(unitId) == ItemType::Build &&
                      BuildDataManager::GetBuildTypeByUnitId(unitId) <= BuildingType::Community;
  buildInfo->SetActive(isHome);
  desText->object->SetActive(!isHome && !texts.description.empty());
  nameText->Set(texts.title);
  (isHome ? peopleText : desText)->Set(texts.description);
}

void CommonItemBubble::TellWhoHolds(UGMButton& picture, int unitId) {
  // The handler holds a reference to the button it is set on, so it must not be run once that
  // button is gone.
  picture.onLongPress.Set([&picture, unitId] { Open<CommonItemBubble>(*picture.object, unitId); });
}

void CommonItemBubble::SetBubbleData(int unitId) {
  if (!ItemInfo::IsBuffUnitId(unitId))
    return ShowBubble(unitId, ItemInfo::GetItemInfoByUnitId(unitId, ShowItemInfoType::Source));
  const GoldenPassModule& pass = GameManager::GoldenPassModule();
  // A player who doesn't have the buff yet is told how good it can become.
  const int value = pass.CheckBuffIsOwned(unitId) ? pass.GetBuffValue(unitId) : pass.GetBuffMaxValue(unitId);
  ShowBubble(unitId, {LanguageHelper::Text("bp_buff_ui_title"), BuffWords(unitId, value)});
}

void PassRewardBubble::SetBubbleData(ItemConf reward) {
  ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(reward.id, ShowItemInfoType::Usage);
  // For a buff, num is the value that the reward gives and not a count, so it goes into the words.
  if (TypeOfItem(reward.id) == ItemType::Buff) texts.description = BuffWords(reward.id, reward.num);
  ShowBubble(reward.id, texts);
}

void SourceItemBubble::SetBubbleData(int unitId) {
  ShowBubble(unitId, ItemInfo::GetItemInfoByUnitId(unitId, ShowItemInfoType::Source));
  // Worker cards and the two worker currencies get no jump button, and while visiting no item
  // does.
  const bool ofWorkers = unitId == kNpcCardKey || unitId == kNpcCurrency1Key || unitId == kNpcCurrency2Key;
  sourceJumpBtn->object->SetActive(!ofWorkers && !IsVisiting());
  sourceJumpBtn->onClick.Set([this, unitId] { OnClickJumpBtn(unitId); });
}

void SourceItemBubble::OnClickJumpBtn(int unitId) {
  // The bubble goes first, and unitId is a copy, so the jump needs nothing from it.
  CloseBubble();
  ItemJumps::JumpToTar(unitId);
}

}  // namespace game
