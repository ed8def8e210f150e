// A counter of the player's life, as a row.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"

namespace game {

enum class ExperienceType { None, CompletedHarborOrderNum = 2, CompletedTradeOrderNum, HelpFriendNum = 23 };

class ExperienceItem : public View {
 public:
  Part<Image> icon;
  Part<Text> label, number;
  Part<Button> medalBtn;
  FIELDS(icon, label, number, medalBtn)

  void Awake() override;
  void Init(const ws::ExperienceInfo& counter);
};

}  // namespace game
