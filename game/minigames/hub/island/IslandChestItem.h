// The chest at the end of an album, of a season, or of a stretch of spent power: shows what is in it, and is
// opened once it may be.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/ProgDataModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class IslandChestItem : public View {
 public:
  Part<StateRoot> look;  // as ProgState
  Part<Image> chestIcon;
  Part<Object> chestVfx;
  Part<Button> button;
  FIELDS(look, chestIcon, chestVfx, button)

  // `claim` sends the request. Bubbles open on that side.
  void SetChestState(ProgState state, std::vector<ItemConf> rewards, std::function<void()> claim,
                     CommonBaseBubble::Side side);
  // In a list: shines only while it lies wholly inside.
  void RefreshVfx(const Object& list);
  bool IsClaimable() const { return state_ == ProgState::Claimable; }
  // Opens it, or says what is in it.
  void OnClickChest();

  void Awake() override;

 private:
  ProgState state_ = ProgState::UnClaimable;
  std::vector<ItemConf> rewards_;
  std::function<void()> claim_;
  CommonBaseBubble::Side side_ = CommonBaseBubble::Side::Up;
  int chestId_ = 0;  // the treasure chest among its rewards, if there is one
};

}  // namespace game
