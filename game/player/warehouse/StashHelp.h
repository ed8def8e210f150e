// The card of chosen goods in a warehouse: how many of them to sell, and for how much. For the temporary
// store: where they can go.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/items/OrderClaim.h"
#include "game/player/warehouse/LongPressButton.h"
#include "game/rules/StashType.h"
#include "game/scene/bubbles/BubbleBase.h"

namespace game {

class StashHelp : public BubbleBase {
 public:
  Part<Image> icon;
  Part<Text> itemName, source, count;
  Part<OrderClaim> claim;
  Part<Object> income;
  Part<Text> price;
  Part<LongPressButton> decButton, addButton;
  Part<Button> sellButton;  // out of a warehouse, or what has rotted
  Part<Button> backButton;  // into its warehouse
  Part<Object> room;        // in that warehouse
  Part<Image> stashIcon;
  Part<Text> capacity;
  Part<Button> sellTmpButton;  // on the market
  FIELDS_OF(BubbleBase, icon, itemName, source, count, claim, income, price, decButton, addButton, sellButton,
            backButton, room, stashIcon, capacity, sellTmpButton)

  // So many are chosen at first; 0: half of what there is.
  void Show(int itemId, StashType type, int num);
  // The counts have changed: no more stays chosen than there is.
  void RefreshView();
  // Goes over the cell that it belongs to, or under it where there is no room. With null it stays where it
  // is.
  void StandBy(const Object* cell);
  void Hidden() { object->SetActive(false); }
  void CloseBubble() override;

  void Awake() override;
  void Update() override;

  // Something was sold or moved, or the player has turned to something else.
  Signal<> onDone;
  Signal<int> onMoved;  // that item, to its warehouse

 private:
  int Held() const;
  bool InTemporaryStore() const { return type_ == StashType::TemporarilyStash; }
  void Choose(int num);
  void ShowTimeLeft();
  void Sell();
  void MoveToWarehouse();
  void GoToMarket();

  int itemId_ = 0;
  StashType type_ = StashType::Crop;
  int chosen_ = 0;
};

}  // namespace game
