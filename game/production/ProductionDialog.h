// What the windows of factories and pens have in common: the building with its neighbours, and the products
// that the player drags to where they are made.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "game/map/BuildRecords.h"
#include "game/production/ProductRecords.h"
#include "game/ui/Dialog.h"

namespace game {

class ProductionDialog;

// Something that can be made: its picture follows the finger.
class ProductChoice : public View, public PressTarget, public DragTarget {
 public:
  Part<Image> back, icon;
  Part<Text> productNum;
  FIELDS(back, icon, productNum)

  void Show(int productId, ProductionDialog& dialog);
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  int productId_ = 0;
  bool isLocked_ = false;
  Ref<ProductionDialog> dialog_;
  Vec2 home_{0};  // of the icon
};

class ProductionDialog : public UI::Dialog {
 public:
  Part<Text> title;
  Part<Button> closeButton, rightButton, leftButton;
  List<ProductChoice> products;
  // About the product that is pressed: what it takes, how long, and how many there are.
  Part<Object> info;
  Part<Text> infoName, infoCosts, infoTime, infoOwned;
  FIELDS(title, closeButton, rightButton, leftButton, products, info, infoName, infoCosts, infoTime,
         infoOwned)

  void Awake() override;
  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;
  void Update() override;

  // --- For the choices ---
  void ShowInfo(int productId, bool show);
  // It has been dragged to there. True when the drag is over with that.
  virtual bool DragProduct(int productId, Vec2 pointer) { return false; }

  // The product that is being dragged; 0: none.
  int dragged = 0;

 protected:
  Uid Building() const { return uid_; }
  int UnitId() const;
  // Null while the server hasn't told what is made there.
  const UserProduct* Product() const;
  // What the building makes has changed, or another one is shown.
  virtual void Draw() {}

  // Takes what the product costs. When something is missing the player is offered to buy it.
  static bool PayFor(int productId);
  // The product goes to the warehouse. False when that is full and the player has been told.
  static bool TakeIn(const ProductSlot& slot);
  // Its time is over as soon as the gems are paid.
  bool FinishNow(const ProductSlot& slot, bool isQueued);

 private:
  void ShowBuilding(Uid uid);

  Uid uid_ = 0;
  Subscriptions subscriptions_;
};

}  // namespace game
