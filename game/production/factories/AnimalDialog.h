// The window of a pen: each animal is fed by itself, and gives something for it.
#pragma once
#include "engine/animation/Tween.h"
#include "game/production/factories/ProductionDialog.h"
#include "game/production/factories/SlideDetector.h"

namespace game {

// An animal. A stroke over it takes in what it gives, and feeds it if the finger brings feed.
class WaitSlot : public View, public SlideTarget {
 public:
  Part<StateRoot> look;
  Part<Image> ground, animal, feedImage, productImage;
  Part<Text> hungryText;
  Part<ProductTimer> timer;
  Part<ExpandSlotPrefab> expand;
  FIELDS(look, ground, animal, feedImage, productImage, hungryText, timer, expand)

  void Show(const ProductSlot& slot, int unitId);
  void ShowForSale(Uid uid);
  // The place will be for sale once those before it are bought.
  void ShowLocked();
  void OnSlide() override;

 private:
  void PlayState(std::optional<SlotStatus> before);
  Quat Bowed(float degrees) const;  // down before it
  void HangHead();
  void Peck();
  void Love();

  std::optional<ProductSlot> slot_;
  bool looksLeft_ = true;  // as its picture has it
  Tween motion_;
};

class AnimalDialog : public ProductionDialog {
 public:
  // The window that fits the building.
  static void ShowDialog(Uid uid);
  // For one that stands on another island: its name is a text's key.
  static void ShowDialog(Uid uid, int unitId, std::string buildingName, std::vector<int> productList);

  List<WaitSlot> slots;
  Part<Text> howTo;  // makes room while all of them eat: the fairy may stand there
  FIELDS_OF(ProductionDialog, slots, howTo)

  void Awake() override;
  void ShowStart() override;
  void CloseStart() override;
  // A finger passes the animal, with feed or without.
  void OnProduct(const ProductSlot& slot, Object& from);

  // The hungry animal gets what it ate last since the pen was shown.
  void AutoProduct(int slotId);

  // For the tutorial: three animals have been fed since the pen was shown; don't eat; are hungry.
  bool CheckGuideSuccess2_2() const { return fedCount_ >= kTaught; }
  bool CheckGuideSuccess2_3() const {
    return Count(SlotStatus::Empty) + Count(SlotStatus::Complete) >= kTaught;
  }
  bool CheckGuideSuccess2_4() const { return Count(SlotStatus::Empty) >= kTaught; }

 protected:
  void Reset() override;
  void Draw() override;
  void MakeNext(int productId) override;
  void OnFinished(const ProductSlot& slot) override;
  // That are shown: the animals, and the next one that is for sale.
  virtual int CountPlaces() const;

 private:
  static constexpr int kTaught = 3;

  int Count(SlotStatus state) const;
  // Takes in what the animal has ready, and then feeds it, unless `feed` is 0.
  void Serve(ProductSlot slot, int feed, Object& from);
  void Feed(int productId, int slotId);

  Vec2 room_{0}, cell_{0};  // of the row and of an animal in it, as the template has them
  float around_ = 0;        // how much wider the window is than the row
  int fedCount_ = 0;
  std::map<int, int> lastFed_;  // the product, by the slot
};

}  // namespace game
