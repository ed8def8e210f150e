// For developers only, behind their panel: where an item comes from, with a way to each of these places.
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/Dialog.h"

namespace game {

enum class ItemSourceType { TemporarilyStash, Product, Activity, Harbor };

class SourceItem : public View {
 public:
  Part<Image> sourceImage;
  Part<Text> sourceDescText;
  Part<Button> jumpButton;
  FIELDS(sourceImage, sourceDescText, jumpButton)

  void SetSourceItem(ItemSourceType type, int itemId);

 private:
  void Show(std::string sprite, Phrase description, std::function<void()> jump);
};

struct ProductSourceDialogContext {
  ItemConf itemConf;
  std::function<void()> buyAction;
};

class ProductSourceDialog : public UI::DialogWith<ProductSourceDialogContext> {
 public:
  // The window stays open after `buyAction`.
  static void ShowDialog(ItemConf item, std::function<void()> buyAction) {
    UI::Show<ProductSourceDialog>({item, std::move(buyAction)});
  }

  Part<Image> itemIcon;
  Part<Text> itemName, stashNumber;
  List<SourceItem> sourceParent;
  Part<Button> buyBtn;
  FIELDS(itemIcon, itemName, stashNumber, sourceParent, buyBtn)

  void ShowStart() override;
};

}  // namespace game
