// What the windows of factories and pens have in common: the building with its neighbours, and the products
// that the player drags to where they are made. They keep no records: they draw those of BuildTimeManager.
// Costs are taken from the player's counts, and from the copy in CheckStashModule that these windows show.
#pragma once
#include "game/production/factories/ProductUIBubble.h"
#include "game/production/factories/ProductWidgets.h"
#include "game/ui/Dialog.h"

namespace game {

// A building, and what it makes.
struct ProductDialogContext {
  Uid uid = 0;
  int unitId = 0;
  std::string buildingName;  // a text's key
  std::vector<int> productList;
};

class ProductionDialog : public UI::DialogWith<ProductDialogContext> {
 public:
  Part<Text> title;
  Part<Button> rightButton, leftButton;
  List<ProductChoice> products;
  Part<ProductUIBubble> info;
  Part<Image> draggedIcon;
  FIELDS(title, rightButton, leftButton, products, info, draggedIcon)

  void Awake() override;
  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;
  void LateUpdate() override;

  // --- A finger on a choice ---
  void Press(const ProductChoice& choice, double time);
  // Makes it in the first free place, or feeds all animals, as a drag does where it leads.
  void Tap(const ProductChoice& choice);
  void BeginDrag(const ProductChoice& choice);
  void Drag(Vec2 pointer);
  void EndDrag();

  // The product is done as soon as the gems are paid.
  void FinishNow(ProductSlot slot);
  // That product's time is for sale. While the fairy has a first one for free, only that one is.
  bool MayHurry(const ProductSlot& slot) const;
  int PriceOf(float seconds) const;  // in gems
  // How many of that item lie finished in all buildings of this kind.
  int Ready(int itemId) const;
  // Whoever wants that item should begin it: there is room, and the workshop isn't at it already.
  bool CanBegin(int itemId) const;

 protected:
  Uid Building() const { return dialogContext.uid; }
  int UnitId() const { return dialogContext.unitId; }
  // From here to EndDrag that product is brought to one place after the other.
  void BeginStroke(int productId);
  // That product; 0: none.
  int Dragged() const { return dragged_; }
  // Empty while the server hasn't told what is made there.
  const UserProduct& Product() const;
  // Another place can be bought.
  bool CanGrow() const;
  // As it stands on the home island.
  static ProductDialogContext AtHome(Uid uid);
  // Nothing happens for a building of the home island that isn't finished.
  void ShowBuilding(Uid uid);

  // Another building is about to be drawn, or the same as the server has it.
  virtual void Reset() {}
  virtual void Draw() {}
  virtual void OnDrag(Vec2 pointer) {}
  virtual void MakeNext(int productId) = 0;
  // The time that the product still needed is bought.
  virtual void CountFinished(const ProductSlot& slot) {}
  virtual void OnFinished(const ProductSlot& slot) {}

  // Takes what the product costs and calls `make`: at once, or when the player has bought what was missing.
  // That is offered when the finger that drags the product has come up, unless the stroke has made something:
  // who has fed all that there was knows that it is gone.
  void PayFor(int productId, std::function<void()> make);
  bool hasMade_ = false;  // or taken in, or found no room for, since the drag has begun

 private:
  void ShowBuilding();
  // With its number, where the arrows lead to others of its kind.
  Phrase NameAmong(std::vector<Uid> neighbours) const;
  void ShowChoices();
  void Send() const;

  bool isAtHome_ = true;
  int dragged_ = 0;
  std::vector<int> choices_;
  std::map<int, Vec2> scrolledTo_;  // by kind of building: who comes back taps where they have read
  std::function<void()> unpaid_;  // asks again for the first one of a stroke that something was missing for
};

}  // namespace game
