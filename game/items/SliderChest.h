// One chest on a track of progress that the server keeps. A tap claims it once it is reached; before and
// after, it shows what is inside.
#pragma once
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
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
  Part<Animator> animator;
  Part<Text> progressValue;
  Part<Object> canGetVFX, canNotGetTag;  // it waits; it is claimed
  OptPart<Object> unClaimableGetTag;
  FIELDS(button, chestImage, animator, progressValue, canGetVFX, canNotGetTag, unClaimableGetTag)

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

  ProgState state_ = ProgState::UnClaimable;
};

// On the tracks of the clans' league and of the league of deliveries.
class SliderChestLeague : public SliderChest {
 protected:
  void ShowBubble() override;
};

}  // namespace game
