// Messages of the event bus that views may tell each other. None of the game's own does.
#pragma once
#include <any>
#include <string>
#include <string_view>

#include "game/config/records/ItemConf.h"

namespace game {

// Plain values for the event bus, without behaviour: the type says what happened and the fields
// say to what. Where a field is a std::any, sender and receiver must agree on the type inside,
// since the declaration doesn't tell it.
struct BackEvent {};
struct HiddenCurShowPanelEvent {};

struct AddItemEvent {
  ItemConf item;
};
struct DecorateItemEvent {
  ItemConf item;
};
struct SelectItemEvent {
  ItemConf item;
};

// std::any_cast has to name exactly the type that was put in; a base class or a similar type
// fails.
struct SelectFiendEvent {
  std::any friendInfo;
};
struct RemoveFriendRequestItemEvent {
  std::string fromUserId;
};
struct SelectIconEvent {
  std::string iconUrl;
  int index = 0;
};
struct UpdateUserInfoEvent {
  std::string username, icon;
};

struct AddUserResourceEvent {
  std::any userResource;
};
struct PlayVideoEvent {
  std::any userResource;
};
// Both numbers start at 0, so a sender that leaves them out can't be told from one that means 0.
struct UpdateVideoUrl {
  int pos = 0;
  std::string url;
  float time = 0;
};

struct VantorMessageEvent {
  static constexpr std::string_view clickVideoEvent = "ClickVideoEvent", clickTextInput = "ClickTextInput",
                                    clickUploadVideoIcon = "ClickUploadVideoIcon";
};

}  // namespace game
