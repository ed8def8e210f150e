#include "game/guild/bridge/ClanHeadFrame.h"

namespace game {

VIEW(ClanHeadFrame, View, "Social/ClanHeadFrame")

}  // namespace game
