#include "game/guild/bridge/ClanHeadFrame.h"

namespace game {

VIEW(ClanHeadFrame, View)

}  // namespace game
