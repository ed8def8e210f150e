/*
 * Writes a count of crystals into its text as plain digits.
 */
#include "game/items/CrystalItemAnimSlot.h"

namespace game {

VIEW(CrystalItemAnimSlot, View)

void CrystalItemAnimSlot::SetSlotInfo(int count) { crystalAmount->Set(std::to_string(count)); }

}  // namespace game
