#include "game/guild/bridge/ClanHeadFrame.h"

#include "game/ui/general/Shine.h"

namespace game {

VIEW(ClanHeadFrame, View, "Social/ClanHeadFrame")

void ClanHeadFrame::Setup(std::string address) {
  constexpr std::string_view kLocal = "local://";
  if (address.starts_with(kLocal)) address.insert(kLocal.size(), "Country/");
  ImageUtil::SetWebSpriteAuto(*headImg, address);
}

}  // namespace game
