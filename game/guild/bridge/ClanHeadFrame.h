// A clan's badge, by its address.
#pragma once
#include "game/guild/clan/GuildAvatarBox.h"

namespace game {

class ClanHeadFrame : public GuildAvatarBox {
 public:
  FIELDS_OF(GuildAvatarBox)

  // An empty address leaves it as it is.
  void Setup(std::string_view address) {
    if (!address.empty()) SetGuildAvatar(address);
  }
};

}  // namespace game
