// A reward as a card: it is dealt face down, and shows what it is once it is turned over.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/ItemConf.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class CardItem : public View {
 public:
  static constexpr float kBetweenDeals = 0.08f, kSparkles = 0.834f;  // seconds; the second from its turn on

  Part<Button> drawButton;
  Part<Animator> turnOverCardAnim;
  Part<Object> back, content;
  Part<Image> cardIcon, cardItemIcon;  // on the back, and on the face
  Part<Text> cardItemName, cardItemCount;
  Part<Sparkles> cardItemVFX;
  FIELDS(drawButton, turnOverCardAnim, back, content, cardIcon, cardItemIcon, cardItemName, cardItemCount,
         cardItemVFX)

  void RefreshData(ItemConf reward);
  // It flies onto the table.
  void Deal(float delay);
  void TurnOverCard();
};

}  // namespace game
