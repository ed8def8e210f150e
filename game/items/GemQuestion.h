// No single tap spends gems that the player would miss: before they go they are asked once, by the window
// that has opened for this purchase, or by a question of its own. Up to a hundredth of what they have goes
// at once, for the button has shown it. Lessons show how to spend one, and don't ask.
#pragma once
#include <functional>
#include <string_view>

#include "engine/ui/Button.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct GemQuestion {
  // The button takes that price from now on. Where it asks first, its tap costs nothing yet: the answer does.
  // The question shows the picture of what it `buys`, or else the largest one beside the button. `note` tells
  // what else the player should know, and so is asked about however few gems it are.
  static void SetPrice(Button& button, ItemConf price, std::string_view buys = {},
                       std::function<Phrase()> note = {});
  // For a button that doesn't outlast the question. With a picture of what the gems are for.
  static void Ask(ItemConf price, std::string_view picture, std::function<void()> onYes,
                  const Phrase& note = {});
  // Whether the window asks for the price of one thing, and nothing else can be bought there.
  static bool IsAskedBy(std::string_view window);
};

}  // namespace game
