#include "game/items/GemQuestion.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/ui/Question.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {

namespace {

constexpr std::string_view kQuestions[] = {"BuyWindow",
                                           "ConfirmBuyDialog",
                                           "ConfirmCostDialog",
                                           "CreateCommunityDialog",
                                           "FactoryAcDialog",
                                           "GetResourceDialog",
                                           "NpcLevelUpTipDialog",
                                           "NpcSkinBuyDialog",
                                           "OnSureBuyAssetDialog",
                                           "OnSureChestDialog",
                                           "OnSureGemStoreDialog",
                                           "OrderMaterialPopup",
                                           "SlotExpansionDialog",
                                           "VioletDiamondBuyDialog"};

}  // namespace

bool GemQuestion::IsAskedBy(std::string_view window) { return std::ranges::count(kQuestions, window) > 0; }

void GemQuestion::Ask(ItemConf price, std::function<void()> onYes) {
  const bool takesGems = price.id == kDiamondKey && price.num > 0;
  // Who has too few is led to the shop.
  if (!takesGems || Run::Get<Situation>().IsInGuide() ||
      !GameManager::PlayerData().IfDiamondEnough(price.num))
    return onYes();
  SlotExpansionDialog::ShowDialog({.price = price,
                                   .onConfirm = std::move(onYes),
                                   .descText = LanguageHelper::Format("spend_gems", price.num),
                                   .icon = "gem"});
}

void GemQuestion::SetPrice(Button& button, ItemConf price) {
  const auto* window = price.id == kDiamondKey ? button.object->GetInParent<UI::Dialog>() : nullptr;
  const bool asksFirst = price.id == kDiamondKey && !(window && IsAskedBy(window->Name()));
  button.costs = price.num > 0 && !asksFirst;
  auto& ask = button.object->GetOrAdd<Question>()->ask;
  ask = nullptr;
  if (asksFirst) ask = [price](std::function<void()> goOn) { Ask(price, std::move(goOn)); };
}

}  // namespace game
