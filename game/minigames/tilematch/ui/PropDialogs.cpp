/*
 * Tells what a prop does, then uses it in the running match or sells one for gems. Both windows
 * fill themselves in Show() from dialogContext.prop, whose number picks title, text and picture,
 * and leave the rest to a button. UsePropDialog hands the prop to the battle; BuyWindow takes the
 * price from the item config, pays with the player's diamonds and then adds to PropStock.
 */
#include "game/minigames/tilematch/ui/PropDialogs.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConfig.h"
#include "game/minigames/tilematch/config/CommonResources.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"

namespace game::AnimalMatch {

VIEW(UsePropDialog, Dialogs::Dialog)
VIEW(BuyWindow, Dialogs::Dialog)

void UsePropDialog::Show() {
  const int prop = int(dialogContext.prop);
  constexpr std::string_view verbs[] = {"match_useItem_confirm1", "match_useItem_confirm2",
                                        "match_useItem_confirm3"};
  PropsTittle->Set(GuideTextController::GetPropsTitle(prop));
  PropsIntroduction->Set(GuideTextController::GetPropsIntroduction(prop));
  PropsImage->sprite = RewardImgControler::GetPropsImageInfo(prop);
  // The remainder by three picks the verb: a prop with the number 4 gets index 1,
  // match_useItem_confirm2.
  PropsNormalButton->text = LanguageHelper::Text(verbs[prop % 3]);
  PropsNormalButton->onClick.Add([this] {
    // Copied first, so that nothing is read from the dialog after Close().
    const Prop used = dialogContext.prop;
    Close();
    if (GameLauncher* game = GameLauncher::Get()) game->Battle().Use(used);
  });
}

int BuyWindow::Price() const {
  const ItemConfData* goods = ItemInfo::GetItemConfById(PropStock::ItemOf(dialogContext.prop));
  return goods ? goods->diamondCost : 0;
}

void BuyWindow::Show() {
  const int prop = int(dialogContext.prop);
  titleText->Set(GuideTextController::GetPropsTitle(prop));
  propsDescribeText->Set(GuideTextController::GetPropsIntroduction(prop));
  img_icon->sprite = RewardImgControler::GetPropsImageInfo(prop);
  costCoinText->Set(std::to_string(Price()));
  const auto showBalance = [this] {
    playerCoinText->Set(std::to_string(GameManager::PlayerData().GetItemNum(kDiamondKey)));
  };
  showBalance();
  Listen<PlayerDataChangeEvent>(showBalance);
  buyBtn->onClick.Add([this] { Buy(); });
}

void BuyWindow::Buy() {
  NewPlayerData& player = GameManager::PlayerData();
  const int price = Price();
  // Price() is 0 for an item without a config, and such a one isn't given away.
  if (price < 1) return;
  // When the gems don't suffice, the shop opens with the missing number and this window stays
  // open.
  if (!player.SubItem(kDiamondKey, price))
    return JumpStoreDialog::ShowDialog(ShopItemType::Gem, player.DifferNumByIdAndNum(kDiamondKey, price),
                                       true);
  PropStock::AddBought(dialogContext.prop);
  Close();
}

}  // namespace game::AnimalMatch
