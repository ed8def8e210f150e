/*
 * Shows a worker's pieces by type and lets the player try them on. The outfit is held by
 * NpcSkinModule, in CurNpcFashionDic(); the panel keeps just the worker and the type shown. A tap
 * changes that outfit, then RefreshNpcSkinItem() redraws boxes, description and operation state
 * from it. RefreshNpcSkinShow() has to come first, because while npcId_ is 0 the tabs do nothing.
 */
#include "game/npc/ui/NpcSkinPanel.h"

#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/skin/NpcInfoShowCtrl.h"
#include "game/npc/ui/NpcSkinBuyDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/ui/Const.h"

namespace game {

VIEW(NpcSkinBox, View)
VIEW(NpcSkinPanel, View)

namespace {

NpcSkinModule& Fashions() { return GameManager::NpcSkinModule(); }

std::vector<int> TriedOn(bool (NpcSkinModule::*fits)(int) const) {
  // Starts from the whole outfit and keeps the ids that pass the given check: one check picks what
  // Buy offers, another what Save sends.
  std::vector<int> ids = IdsOf(Fashions().CurNpcFashionDic());
  std::erase_if(ids, [&](int id) { return !(Fashions().*fits)(id); });
  return ids;
}

// 0 for white, and for what is unknown.
int RankOf(NpcRarityType rarity) { return rarity <= NpcRarityType::Gold ? std::max(int(rarity) - 1, 0) : 0; }

}  // namespace

void NpcSkinBox::SetBoxData(const NpcFashionsData& fashion, bool isChosen, bool showsPrice) {
  object->name = fashion.path;
  look->SetCurrentState(isChosen ? "Chosen" : "Plain");
  rarity->SetCurrentState(RankOf(fashion.rarity));
  itemIcon->sprite = NpcSkinModule::GetNpcFashionSprite(fashion.id);
  // An empty price hides the currency and must return before front() is read. The mask is left to
  // the caller.
  currencyNode->SetActive(showsPrice && !fashion.price.empty());
  if (fashion.price.empty()) return;
  currencyType->sprite = ItemArt::GetItemSprite(fashion.price.front().id);
  currencyNum->Set(std::to_string(fashion.price.front().num));
}

void NpcSkinPanel::Awake() {
  for (size_t index = 0; index < typeTab.size(); ++index) {
    typeTab[index]->onChanged.Add([this, type = NpcFashionType(index + 1)](bool isOn) {
      // RefreshContentShow() stores type_ before it switches the toggle, so the change that this
      // causes stops here instead of starting another refresh. Index 0 stands for type 1, which is
      // why that method subtracts 1 again.
      if (isOn && type != type_ && npcId_ != 0) RefreshContentShow(type);
    });
  }
  buy->onClick.Add(
      [this] { NpcSkinBuyDialog::ShowDialog(npcId_, TriedOn(&NpcSkinModule::CheckNpcFashionIsBuy)); });
  save->onClick.Add([this] {
    NpcSkinModule::SendNpcFashionDataReq(npcId_, TriedOn(&NpcSkinModule::CheckNpcFashionUnlock));
  });
}

void NpcSkinPanel::RefreshNpcSkinShow(int npcId) {
  npcId_ = npcId;
  const Outfit& worn = Fashions().CurNpcFashionDic();
  // The outfit is ordered by type, so rbegin() is the highest one worn. With nothing worn the
  // panel stays on the type it showed last, Clothes at first.
  RefreshContentShow(worn.empty() ? type_ : worn.rbegin()->first);
}

void NpcSkinPanel::RefreshContentShow(NpcFashionType type) {
  type_ = std::clamp(type, NpcFashionType::Hat, NpcFashionType::Bag);
  typeTab[size_t(type_) - 1]->Set(true);
  Fashions().ShowCtrl().RotationNpcModel(type_ != NpcFashionType::Bag);
  RefreshNpcSkinItem();
}

int NpcSkinPanel::Chosen() const {
  const Outfit& shown = Fashions().CurNpcFashionDic();
  return shown.contains(type_) ? shown.at(type_) : 0;
}

void NpcSkinPanel::RefreshNpcSkinItem() {
  const std::vector<int> presets = NpcSkinModule::GetLockNpcFashionList(npcId_);
  const bool isHired = GameManager::NpcDevelopmentModule().CheckNpcInit(npcId_);
  boxes.Show(Fashions().GetNpcFashionsDataList(npcId_, type_),
             [=, this](NpcSkinBox& cell, const NpcFashionsData* fashion) {
               // Presets count as theirs only until the worker is hired; from then on a piece must
               // be unlocked. Trying on what isn't theirs lifts the mask but keeps the price.
               const bool isTheirs = Fashions().CheckNpcFashionUnlock(fashion->id) ||
                                     (!isHired && std::ranges::count(presets, fashion->id) > 0);
               cell.SetBoxData(*fashion, fashion->id == Chosen(), !isTheirs);
               cell.mask->object->SetActive(!isTheirs && fashion->id != Chosen());
               cell.box->onClick.Set([this, id = fashion->id] { OnClickSKinBox(id); });
             });

  constexpr std::string_view kColors[] = {Const::NpcShowWhiteColor, Const::NpcShowGreenColor,
                                          Const::NpcShowPurpleColor, Const::NpcShowGoldColor};
  // Without data for the chosen id, which is 0 when nothing of this type is on, the name is empty
  // and the text is npc_skin_try.
  const NpcFashionsData* chosen = NpcSkinModule::GetNpcFashionsData(Chosen());
  selectFashionName->Set(
      chosen ? Phrase::Colored(kColors[RankOf(chosen->rarity)], LanguageHelper::Text(chosen->name)) : "");
  selectFashionDesc->Set(LanguageHelper::Text(chosen ? chosen->name + "_des" : "npc_skin_try"));
  operation->SetCurrentState(Operation());
}

void NpcSkinPanel::OnClickSKinBox(int fashionId) {
  if (fashionId == Chosen())
    Fashions().RemoveShowNpcModelFashion(npcId_, fashionId);
  else
    Fashions().UpdateShowNpcModelFashion(npcId_, fashionId);
  RefreshNpcSkinItem();
}

NpcSkinOperatorBtnState NpcSkinPanel::Operation() const {
  using enum NpcSkinOperatorBtnState;
  // The order matters: an unhired worker is Lock whatever they have on, and an unchanged outfit
  // needs no button. After that, one piece still to be bought is enough for Buy, even when the
  // others could be saved.
  if (!GameManager::NpcDevelopmentModule().CheckNpcInit(npcId_)) return Lock;
  if (Fashions().CurNpcFashionDic() == Fashions().GetNpcFashionData(npcId_)) return None;
  return TriedOn(&NpcSkinModule::CheckNpcFashionIsBuy).empty() ? Save : Buy;
}

}  // namespace game
