// The sign that an order or a ship which the player could send now needs goods that something else is about
// to take. Every place where goods are used up has one, so that nobody bakes bread of the last wheat that a
// plane waits for. Orders that lack something else claim nothing: a sign on everything would warn of nothing.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

class OrderClaim : public View {
 public:
  Part<Image> icon;
  Part<Text> label;
  FIELDS(icon, label)

  // Shows the first of them of which too little would be left, and how many to leave for the order. It is
  // hidden when there is none, and while the player can't hand all of it over anyway. An order that they are
  // taken for takes nothing from itself.
  void Show(const std::vector<ItemConf>& taken, int64_t forOrder = 0);
};

}  // namespace game
