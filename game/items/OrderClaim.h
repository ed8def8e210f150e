// The sign that the player's own orders, ships and animals wait for goods that something else is about to
// take. Every place where goods are used up has one, so that nobody bakes bread of the last wheat that a
// plane waits for.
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

  // What the goods are taken for: it takes nothing from itself.
  struct Purpose {
    int64_t order = 0;
    bool isFeed = false;
  };
  // Shows the first of them of which too little would be left, and how many there are to spare. It is hidden
  // when there is none, and while the player can't hand all of it over anyway.
  void Show(const std::vector<ItemConf>& taken, Purpose purpose);
  void Show(const std::vector<ItemConf>& taken) { Show(taken, {}); }
};

}  // namespace game
