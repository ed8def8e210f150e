#include "game/items/GetResourceDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(GetResourceDialog, UI::Dialog, "Build/GetResourceDialog")

void GetResourceDialog::ShowDialog(int itemId, int currentNum, int needNumber) {
  GameManager::UIModule().ShowDialog<GetResourceDialog>(
      GetResourceDialogContext{itemId, currentNum, needNumber});
}

void GetResourceDialog::Awake() {
  close->onClick.Subscribe([this] { Close(); }).Keep();
  jump->onClick.Subscribe([this] { ItemJumps::JumpToTar(request_.itemId); }).Keep();
  buyButton->onClick
      .Subscribe([this] {
        OrderMaterialPopup::SendExchange({{request_.itemId, request_.currentNum}}, ExchangeType::AnimCallback,
                                         buyButton->object);
        Close();
      })
      .Keep();
}

void GetResourceDialog::ShowStart() {
  UI::Dialog::ShowStart();
  if (const auto* context = Context<GetResourceDialogContext>()) request_ = *context;
  const ItemConfData* item = ItemInfo::GetItemConfById(request_.itemId);
  nameText->Set(LanguageHelper::Text(ItemInfo::GetItemNameById(request_.itemId)));
  numText->Set(LanguageHelper::Text("get_lack_material") +
               fmt::format("<color=red>{}</color>/{}", GameManager::PlayerData().GetItemNum(request_.itemId),
                           request_.needNumber));
  materialIcon->sprite = ItemArt::GetItemSprite(request_.itemId);
  cost->SetBtnCostLabel(item ? item->diamondCost * request_.currentNum : 0);
}

}  // namespace game
