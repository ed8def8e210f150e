// One tap spends only a few gems, for the button shows how many. Before more go the player is asked once:
// by the window that has opened for this purchase, or by a question of its own.
#pragma once
#include <functional>
#include <string_view>

#include "engine/ui/Button.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct GemQuestion {
  static constexpr int kFew = 9;

  // A tap on the button takes that price, as it is from now on.
  static void SetPrice(Button& button, ItemConf price);
  // For a button that doesn't outlast the question: its `costs` says whether the tap takes the price unasked.
  static void Ask(ItemConf price, std::function<void()> onYes);
  // Whether the window asks for the price of one thing, and nothing else can be bought there.
  static bool IsAskedBy(std::string_view window);
};

}  // namespace game
