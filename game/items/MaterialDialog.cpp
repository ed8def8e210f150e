/*
 * Shows what a work costs and leads to its payment. ShowStart sets the fixed texts once, while the
 * materials and the button are redone at each change of the player's data. Confirm checks the
 * stock at the tap: with enough it goes straight to Pay, else the missing things are obtained
 * first and Pay follows. Pay itself takes nothing, it closes the window and leaves the rest to
 * `onSure`.
 */
#include "game/items/MaterialDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIUtil.h"

namespace game {

VIEW(MaterialDialog, UI::Dialog)

namespace {

// The shop may have an offer for who lacks material coins.
void TellShopWhatIsMissing(const std::vector<ItemConf>& costs) {
  const auto coins = std::ranges::find(costs, kMaterialCoinKey, &ItemConf::id);
  // Costs without material coins, or with enough of them in stock, are no matter for the shop.
  if (coins == costs.end() || GameManager::PlayerData().CheckItemsIsEnough({*coins})) return;
  // While IsGuideUnDo holds, the guide and the gift bag take the place of the usual offer; the two
  // never come together.
  if (!GameManager::GuideModule().IsGuideUnDo(GuideTypeComBuildMat))
    return MissingResources::AskForOffer({*coins}, ws::ReportActionTypeBuild);
  GameManager::GuideModule().PlayGuide(GuideTypeComBuildMat, false);
  GameManager::RechargeStoreModule().IsSendAndSendGiftBag({}, ws::ReportActionTypeBuild);
}

}  // namespace

void MaterialDialog::ShowDialog(MaterialDialogContext context) {
  // Must read the costs before the next line moves the context away.
  TellShopWhatIsMissing(context.costs);
  UI::Show<MaterialDialog>(std::move(context));
}

void MaterialDialog::Awake() {
  confirm->onClick.Add([this] { Confirm(); });
}

void MaterialDialog::ShowStart() {
  InitData();
  UIUtil::WidenFor(*this, *materials, static_cast<int>(dialogContext.costs.size()));
  Listen<PlayerDataChangeEvent>([this] { ShowMaterials(); });
  ShowMaterials();
}

void MaterialDialog::InitData() {
  const int unitId = dialogContext.unitId;
  title->Set(dialogContext.title.empty() ? LanguageHelper::Text(BuildingInfo::GetBuildNameById(unitId))
                                         : dialogContext.title);
  // May be null, as `unitId` can be 0, so the test for a community building checks it first.
  const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
  picture->sprite = ItemArt::GetItemSprite(unitId);
  // Else the note says what the building brings.
  people->SetActive(building && building->buildingType == BuildingType::Community &&
                    dialogContext.note.empty());
  peopleCount->Set(fmt::format("+{}", BuildingInfo::GetBuildPopulation(unitId, 1)));
  timeText->object->SetActive(dialogContext.seconds > 0);
  timeText->Set(DateUtil::Duration(dialogContext.seconds));
  note->object->SetActive(!dialogContext.note.empty());
  note->Set(dialogContext.note);
}

void MaterialDialog::ShowMaterials() {
  MissingResources::ShowOn(*confirm, dialogContext.costs);
  materials.Show(dialogContext.costs, [](MaterialSlot& slot, const ItemConf& cost) { slot.SetData(cost); });
}

void MaterialDialog::Confirm() {
  if (GameManager::PlayerData().CheckItemsIsEnough(dialogContext.costs))
    Pay();
  else
    JumpLackAllMaterial();
}

void MaterialDialog::JumpLackAllMaterial() {
  // The window may be gone by the time the materials are obtained; then nothing is paid and
  // `onSure` isn't called.
  MissingResources::Obtain(dialogContext.costs, [self = Ref(this)] {
    if (self) self->Pay();
  });
}

void MaterialDialog::Pay() {
  // Taken out before Close, after which the context can't be relied on. The action runs with this
  // window already closing, so it may open another.
  const auto onSure = std::move(dialogContext.onSure);
  Close();
  if (onSure) onSure();
}

}  // namespace game
