/*
 * Fills in what the fish farm and the otters' pool add to a pen's window: a live count of one
 * item, a help button, more places, and a list of fish with what they give.
 */
#include "game/production/factories/PoolDialogs.h"

#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/ProductModule.h"
#include "game/shell/GameManager.h"

namespace game {

WIDGET(ItemCount)
WIDGET(FishDescItem)
VIEW(FishProductlDialog, UI::Dialog)
VIEW(AnimalOtterDialog, UI::Dialog)
VIEW(FishProductDescDialog, UI::Dialog)

void ItemCount::Start() {
  UpdateText();
  // The count is drawn once at the start, and again at each change of the player's data.
  Listen<PlayerDataChangeEvent>([this] { UpdateText(); });
}

void ItemCount::UpdateText() { countText->Set(std::to_string(GameManager::PlayerData().GetItemNum(itemId))); }

void FishProductlDialog::Awake() {
  AnimalDialog::Awake();
  helpButton->onClick.Add(FishProductDescDialog::ShowDialog);
}

int AnimalOtterDialog::CountPlaces() const {
  // If the pen would show 4 places and the pool can have 9, 9 are shown.
  return std::max(AnimalDialog::CountPlaces(), ProductModule::GetSlotMaxCount(Building()));
}

void FishDescItem::SetData(const ItemConfData& fish) {
  fishIcon->sprite = ItemArt::GetItemSprite(fish.id);
  fishName->Set(ItemInfo::GetNameByUnitId(fish.id));
  // Counts the first reward alone. A fish without rewards gets an empty text.
  fishMeatCount->Set(fish.collectRewards.empty() ? "" : std::to_string(fish.collectRewards.front().num));
}

void FishProductDescDialog::ShowStart() {
  // Holds pointers into the catalogue, so its items must outlive this call.
  std::vector<const ItemConfData*> all;
  for (const ItemConfData& item : ItemInfo::GetCommonItems()) {
    if (ItemInfo::GetItemTypeById(item.id) == ItemUseingType::FisheryPdt) all.push_back(&item);
  }
  fishes.Show(std::move(all), [](FishDescItem& cell, const ItemConfData* fish) { cell.SetData(*fish); });
}

}  // namespace game
