// The sign that something else needs goods which are about to be taken: a friend to whom they are promised,
// an order or a ship that could be sent now, or a workshop or pen that could begin. Every place where goods
// are used up has one, so that nobody bakes bread of the last wheat that a plane waits for, nor sends off
// what the bakery needs. An order that lacks something else claims nothing: a sign on everything would warn
// of nothing.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

// What goods are taken for: it claims nothing from itself.
struct GoodsTaker {
  int64_t order = 0;  // the player's own, or on a visit the host's
  int workshop = 0;   // the kind of building
};

class OrderClaim : public View {
 public:
  Part<Image> icon, payIcon;
  Part<Text> label, payText;
  Part<Object> pay;  // what the other order is sent for
  FIELDS(icon, label, pay, payIcon, payText)

  static bool IsOn(const std::vector<ItemConf>& taken, const GoodsTaker& taker);
  // Shows the first of them of which too little would be left, and how many to leave. It is hidden when there
  // is none, and while the player can't hand all of it over anyway.
  void Show(const std::vector<ItemConf>& taken, const GoodsTaker& taker = {});
};

}  // namespace game
