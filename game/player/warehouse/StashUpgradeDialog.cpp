#include "game/player/warehouse/StashUpgradeDialog.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashFullDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpTipDialog.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StashUpgradeDialog, UI::Dialog, "Stash/UpgradeCapacity")

namespace {

Phrase TitleOf(StashType type, bool goodsWait) {
  if (!goodsWait) return LanguageHelper::Text(GetStashLanguageKeyByStashType(type));
  return LanguageHelper::Text(type == StashType::Crop      ? "barn_bf_title"
                              : type == StashType::Product ? "insufficient_warehouse"
                              : type == StashType::Fish    ? "fish_warehouse"
                                                           : GetStashLanguageKeyByStashType(type));
}

}  // namespace

void StashUpgradeDialog::ShowDialog(StashType type, bool goodsWait) {
  UIModule& ui = GameManager::UIModule();
  if (GameManager::StashModule().IsStashFull(type))
    ui.ShowDialog<StashFullDialog>(StashFullDialogContext{type});
  else
    ui.ShowDialog<StashUpgradeDialog>(StashUpgradeDialogContext{type, goodsWait});
}
void StashUpgradeDialog::ShowForGoods(StashType type) {
  if (!GameManager::PlayerData().CheckItemsIsEnough(GameManager::StashModule().GetUpgradeCost(type)))
    return StashUpTipDialog::ShowDialog(type);
  ShowDialog(type, true);
}

void StashUpgradeDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
  upgrade->onClick.Subscribe([this] { Upgrade(); }).Keep();
}

void StashUpgradeDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const auto* context = Context<StashUpgradeDialogContext>();
  stashType_ = context ? context->stashType : StashType::Crop;
  const StashModule& stash = GameManager::StashModule();
  const int next = GameManager::PlayerData().GetStashLevelByStashType(stashType_) + 1;
  title->Set(TitleOf(stashType_, context && context->goodsWait));
  icon->sprite = GetStashIcon(stashType_);
  capacity->Set(LanguageHelper::Format("barn_button", stash.GetCapacityByLevel(next, stashType_)));
  passTip->SetActive(GameManager::UnlockControlModule().IfModuleOffered(UnlockModuleType::GoldenPassModule,
                                                                        "GoldenPassDialog"));
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this](const auto&) { ShowMaterials(); });
  ShowMaterials();
}

void StashUpgradeDialog::ShowMaterials() {
  materials.Show(GameManager::StashModule().GetUpgradeCost(stashType_),
                 [](MaterialSlot& row, const ItemConf& cost) { row.SetData(cost); });
}

void StashUpgradeDialog::Upgrade() {
  const auto enlarge = [type = stashType_] {
    GameManager::StashModule().UpgradeStore(type);
    GameManager::UIModule().CloseDialog("StashUpgradeDialog");
  };
  MissingResources::Obtain(GameManager::StashModule().GetUpgradeCost(stashType_), enlarge);
}

}  // namespace game
