// A clan's emblem: a ring, a ground and a sign, each chosen by two digits of its id.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

struct GuildAvatar {
  int circle = 0, background = 0, icon = 0;

  // "110608" is 11, 6 and 8. A badge's address has layers too; any other text counts as "0".
  static GuildAvatar GetGuildAvatarIdAnalyze(std::string_view avatarId);
  // The emblems that a clan may choose.
  static constexpr std::array kAvatarList = {0,     110608, 81200, 60704, 100803,
                                             71007, 51106,  80005, 90702, 31401};
  bool operator==(const GuildAvatar&) const = default;
};

class GuildAvatarBox : public View {
 public:
  Part<Image> circleImage, backgroundImage, iconImage;
  FIELDS(circleImage, backgroundImage, iconImage)

  void SetGuildAvatar(std::string_view avatarId);
};

}  // namespace game
