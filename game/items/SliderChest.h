// One chest on a track of progress that the server keeps. Once it is reached, a tap claims it and all others
// of the track that wait; before and after, it shows what is inside.
#pragma once
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/events/ProgDataModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

struct ChestListItemModel {
  ProgKey progKey = ProgKey::dragon;
  int prog = 0;  // that it takes, and by which its track knows it
  std::vector<ItemConf> rewards;
  std::string Sprite;
  std::string LockSprite, AnimSprite;  // before it is reached, and while it opens; empty: Sprite
};

class SliderChest : public View {
 public:
  Part<Button> button;
  Part<Image> chestImage;
  Part<Text> progressValue;
  Part<StateRoot> look;    // as ProgState
  Part<Object> canGetVFX;  // shines while it waits
  FIELDS(button, chestImage, progressValue, look, canGetVFX)

  CommonBaseBubble::Side directionype = CommonBaseBubble::Side::Down;  // where its bubble opens

  void InitChest(ChestListItemModel model);

  void Awake() override;
  void Update() override;

 protected:
  virtual void ShowBubble();

  ChestListItemModel model_;

 private:
  void RefreshChest();
  void OnClickChest();
  void ClaimAll() const;

  ProgState state_ = ProgState::UnClaimable;
};

// On the tracks of the clans' league and of the league of deliveries.
class SliderChestLeague : public SliderChest {
 protected:
  void ShowBubble() override;
};

}  // namespace game
