/*
 * Runs the rounds in which a prop is put on one plot after another. ShowStart creates a preview
 * over the first plot. Confirming looks up the plot below the preview, checks it and the price,
 * places the prop and starts the next round with a new preview. dialogContext carries the state
 * between rounds: its Soil changes after each one, its BuffList stays. The frame closes by itself
 * when no free plot is left.
 */
#include "game/social/cropsteal/CropStealDefenseFrame.h"

#include "game/config/records/ItemConfig.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/Prices.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/PropItemModule.h"
#include "game/social/SocialViews.h"
#include "game/social/cropsteal/PropItem.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(CropStealDefenseFrame, UIFrame)

void CropStealDefenseFrame::ShowPopup(Soil* plot, const BuffList& prop) {
  if (!plot) return Toast("please_place_farmland");
  Run::Get<CameraPerspective>().KeepInSight(plot->object->Position());
  // The frame keeps the address of prop, so that record has to live until the frame is closed.
  UI::Show<CropStealDefenseFrame>({plot, &prop});
}

int CropStealDefenseFrame::PropId() const { return dialogContext.BuffList->buffId; }

void CropStealDefenseFrame::ShowStart() {
  confirmButton->onClick.Add([this] { OnConfirmBtnClick(); });
  cancelButton->onClick.Add([this] { Close(); });
  // Count and price follow a purchase made while the frame is open.
  Listen<PlayerDataChangeEvent>([this] { InitUi(); });
  GameManager::PropItemModule().ShowPropBubble(true);
  InitUi();
  InitInstantiatePropItem();
}

void CropStealDefenseFrame::CloseStart() {
  GameManager::PropItemModule().ShowPropBubble(false);
  OnDestroyPropItem();
  GameManager::PropItemModule().SendPlaceEvent();
}

void CropStealDefenseFrame::InitUi() {
  const int held = GameManager::PropItemModule().Left(PropId());
  // Props the player already has go first; the price counts only when none is left.
  look->SetCurrentState(held > 0 ? "Held" : "Priced");
  marginText->Set(fmt::format("x{}", held));
  costItems.Show(Prices::GetPropItemCost(PropId()),
                 [](NeedItem& cell, ItemConf cost) { cell.SetData(cost); });
}

// --- The prop that is being placed ---

void CropStealDefenseFrame::InitInstantiatePropItem() {
  if (!dialogContext.Soil) return;
  const Vec3 place = dialogContext.Soil->object->Position();
  preview_ = Construction::CreateBuildMode(PropId(), place);
  // Without a preview PlotBelow finds nothing, so confirming only shows the message about a
  // missing plot.
  if (!preview_) return;
  PropItem::PoseDog(*preview_->object);
  auto* buildable = preview_->object->Get<Buildable>();
  buildable->StartBuild();
  buildable->SetBuildPositionTemporary(place);
}

void CropStealDefenseFrame::OnDestroyPropItem() {
  // There may be none, for example when the last free plot has been used and the frame closes.
  if (!preview_) return;
  preview_->object->Get<Buildable>()->FinishBuild();
  std::exchange(preview_, nullptr)->object->Destroy();
}

// Asks for the cell of the preview at this moment, not for dialogContext.Soil, which is only where
// the preview started.
Soil* CropStealDefenseFrame::PlotBelow() const {
  Object* below =
      preview_ ? GameManager::UserResourceManager().GetConstructionAsset(preview_->Cell()) : nullptr;
  return below ? below->Get<Soil>() : nullptr;
}

void CropStealDefenseFrame::OnConfirmBtnClick() {
  Soil* plot = PlotBelow();
  if (!plot) return Toast("please_place_farmland");
  // Asks whether any plot at all is free. It comes before the check of this plot, so that with all
  // of them guarded the player learns that there is no room anywhere.
  if (!PropItemModule::IsPropItemBuildVerifySoil()) return Toast("Nowhere_to_put_it_soil");
  if (plot->propItem) return Toast("crop_guarded_already");
  PropItemModule& props = GameManager::PropItemModule();
  if (props.IsPropItemBuildVerifyResources(PropId())) return PlacePropItem(*plot);
  props.SendPlaceEvent();  // else the counts that come with a purchase give back what these have cost
  std::vector<OrderMaterialItemData> missing;
  for (const ItemConf& item : MissingResources::Of(Prices::GetPropItemCost(PropId())))
    missing.push_back({item.id, item.num});
  MissingResources::CommonVerifyResources(missing, nullptr);  // then it is theirs to confirm again
}

void CropStealDefenseFrame::PlacePropItem(Soil& plot) {
  PropItemModule& props = GameManager::PropItemModule();
  // Pays only when none is held. If the payment fails, nothing is placed and the preview stays for
  // another try.
  if (props.Left(PropId()) == 0 && !GameManager::PlayerData().SubItems(Prices::GetPropItemCost(PropId())))
    return;
  OnDestroyPropItem();
  // The end is counted from the moment of placing: at 1000 with a duration of 600 the prop lasts
  // until 1600.
  props.AddPropItem(plot, ws::PropsInfo({.propsid = PropId(),
                                         .endtime = DateUtil::NewDate() + dialogContext.BuffList->duration,
                                         .leftdefense = dialogContext.BuffList->value}));
  props.ShowPropBubble(true);

  dialogContext.Soil = NextPlot(plot);
  // Closing also sends what has been placed.
  if (!dialogContext.Soil) return Close();
  InitInstantiatePropItem();
  InitUi();
  Run::Get<CameraPerspective>().KeepInSight(dialogContext.Soil->object->Position());
}

// Beside the last one when that is free.
Soil* CropStealDefenseFrame::NextPlot(const Soil& last) const {
  // Tries the neighboring cell first. If it has no building, one that isn't a plot, or a plot
  // already guarded, the first answer of the general search is taken, which may be null.
  const IVec3 beside = Run::Get<Placement>().GetBuildPositions(last.GetGridPos(), PropId());
  Object* object = GameManager::UserResourceManager().GetConstructionAsset(beside);
  Soil* plot = object ? object->Get<Soil>() : nullptr;
  return plot && !plot->propItem ? plot : PropItemModule::IsPropItemBuildVerifySoil();
}

}  // namespace game
