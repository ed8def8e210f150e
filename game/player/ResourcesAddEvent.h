// Something that the player gains: what, how it is shown, and what the server is told.
#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"

namespace game {

// Whether showing a gain also adds it to the player's counts. The server's totals replace those counts, and
// may arrive before or after the gain is shown: only what the server hasn't granted yet may be added.
enum class AddData : uint8_t {
  Now,    // added: the request that grants the gain follows, from `webSendCallBack` or from the caller
  Done,   // only shown: the server's totals have it
  Later,  // only shown: the server's totals will bring it
};

struct ResourcesAddEvent {
  std::vector<ItemConf> itemList;
  AddData addData = AddData::Now;
  bool isAnim = true;  // icons fly to the bars, from an object or a point of the screen
  engine::Ref<engine::Object> startObject;
  engine::Vec2 startPos{0};  // 0,0: none
  // The part of a closing window that has shown them. They set off at once, each out of the cell that is
  // about it (Box::about), which goes with it. What a list's row has shown does so, too, but stays there.
  engine::Ref<engine::Object> shownIn;
  bool isAddTmpStashData = false;         // the icons fly to the temporary store, which counts for itself
  std::function<void()> webSendCallBack;  // sends the request that grants the gain; called last
};

}  // namespace game
