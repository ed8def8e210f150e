/*
 * Shows one item, how many the player holds, and a row for each place it can come from. SourcesOf
 * turns the item's type and the temporary store into a list of sources, and SetSourceItem gives
 * each its picture, text and jump. The buy button runs whatever action the caller passed in.
 */
#include "game/items/ProductSourceDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(SourceItem, View)
VIEW(ProductSourceDialog, UI::Dialog)

namespace {

int InTemporaryStore(int itemId) { return GameManager::StashModule().GetTemporarilyItemNum(itemId); }

// The order of the checks is the order of the rows. One item can have several sources, such as the
// temporary store and production, or none at all, which leaves the list empty.
std::vector<ItemSourceType> SourcesOf(int itemId) {
  using enum ItemUseingType;
  const ItemUseingType use = ItemInfo::GetItemTypeById(itemId);
  std::vector<ItemSourceType> sources;
  if (InTemporaryStore(itemId) > 0) sources.push_back(ItemSourceType::TemporarilyStash);
  // Both range checks include their ends and rely on the order of the values in ItemUseingType. A
  // value inserted between these ends gets the same source without any change here.
  if (use >= AgriculturalPdt && use <= FactoryPdt) sources.push_back(ItemSourceType::Product);
  if (use >= BuildingPdt && use <= GraphicLockMaterial) sources.push_back(ItemSourceType::Harbor);
  if (use == NpcDevelopMaterial) sources.push_back(ItemSourceType::Activity);
  return sources;
}

}  // namespace

void SourceItem::SetSourceItem(ItemSourceType type, int itemId) {
  const std::vector<int>& makers = Run::Get<ItemSources>().GetItemSourceIds(itemId);
  switch (type) {
    case ItemSourceType::TemporarilyStash:
      return Show(ItemArt::GetItemSprite(kTemporaryStash),
                  LanguageHelper::Format("product_source_temporary", InTemporaryStore(itemId)),
                  [] { StashDialog::ShowDialog(StashType::TemporarilyStash); });
    case ItemSourceType::Product:
      // The picture is that of the first maker, or of the item itself if no maker is known, since
      // front() must not be called on an empty list.
      return Show(ItemArt::GetItemSprite(makers.empty() ? itemId : makers.front()),
                  LanguageHelper::Text(ItemJumps::JumpLabel(itemId)),
                  [itemId] { ItemJumps::JumpToTar(itemId); });
    case ItemSourceType::Activity:
      return Show("calendar", LanguageHelper::Text("product_source_activity"),
                  [] { UI::Show<ActivityDialog>(); });
    case ItemSourceType::Harbor:
      return Show(ItemArt::GetItemSprite(kHarbor), LanguageHelper::Text("product_source_harbor"),
                  [] { HarborDialog::ShowDialog(HarborPanelType::Self); });
  }
}

void SourceItem::Show(std::string sprite, Phrase description, std::function<void()> jump) {
  sourceImage->sprite = std::move(sprite);
  sourceDescText->Set(std::move(description));
  jumpButton->onClick.Set(std::move(jump));
}

void ProductSourceDialog::ShowStart() {
  const int id = dialogContext.itemConf.id;
  itemIcon->sprite = ItemArt::GetItemSprite(id);
  itemName->Set(ItemInfo::GetNameByUnitId(id));
  // Called once below to fill the text and again on each PlayerDataChangeEvent, so the number
  // follows a purchase made while the window stays open.
  const auto showHeld = [this, id] {
    stashNumber->Set(
        LanguageHelper::Format("product_source_stash", GameManager::PlayerData().GetItemNum(id)));
  };
  Listen<PlayerDataChangeEvent>(showHeld);
  showHeld();
  sourceParent.Show(SourcesOf(id),
                    [id](SourceItem& row, ItemSourceType type) { row.SetSourceItem(type, id); });
  // Without an action the button is greyed out and gets no handler, so an empty function is never
  // called.
  buyBtn->interactable = bool(dialogContext.buyAction);
  if (dialogContext.buyAction) buyBtn->onClick.Add(dialogContext.buyAction);
}

}  // namespace game
