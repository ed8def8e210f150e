// Shows a fish that was caught, how rare it is, what it is good for, and the coins that came with it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Celebration.h"

namespace game {

struct HookedFish;

struct FishDialogContext {
  std::vector<ItemConf> commonItems;
};

class FishDialog : public UI::DialogWith<FishDialogContext> {
 public:
  static void ShowDialog(std::vector<ItemConf> commonItems) {
    UI::Show<FishDialog>({std::move(commonItems)});
  }

  Part<Text> fishName, fishInfo, fishWorth, fishSize, fishKinds, grade;
  Part<Image> icon;
  Part<PrizeRays> rays;
  Part<Button> confirmBtn;
  FIELDS(fishName, fishInfo, fishWorth, fishSize, fishKinds, grade, icon, rays, confirmBtn)

  void ShowStart() override;
  void CloseStart() override;
  // Who has just fought goes on pressing the rod's button beside it for a while, which doesn't count.
  bool IsCanCloseByClickMask() const override;

 private:
  void ShowSize(const HookedFish& fish);
  void TakeFish();
  void Wriggle(float degrees);
};

}  // namespace game
