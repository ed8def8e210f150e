// The handbook of the mushrooms: every kind of the bed, those that were found first.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/minigames/merge/mushroom/MushRoomConfDataManager.h"
#include "game/ui/Dialog.h"

namespace game {

class MushroomSlot : public View {
 public:
  Part<Text> text_name, text_collect, text_value, text_des, text_need;
  Part<Image> image_mushroom, image_unknown, shadowImage, bgImage;
  Part<Object> mask_lock, red_point;
  FIELDS(text_name, text_collect, text_value, text_des, text_need, image_mushroom, image_unknown, shadowImage,
         bgImage, mask_lock, red_point)

  void SetSlotInfo(const MushroomConf& kind);

 private:
  void UpdateColorByRarity(int rarity);
};

class MushBookDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<MushBookDialog>(); }

  List<MushroomSlot> content;
  Part<Text> collectNum;
  FIELDS(content, collectNum)

  void ShowStart() override;
  // The player has seen what is new.
  void CloseStart() override;

  static std::vector<MushroomConf> KindsInOrder();
  // So many kinds, and how many there are.
  static std::pair<int, int> Found();
};

}  // namespace game
